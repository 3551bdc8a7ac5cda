/*
 * Checks the table of signals that is built from a model's variables: looking up names, start
 * values, and the calls by which a host walks through signals and reads or sets them. Each test
 * sets a model up through ModelUnderTest, which fills the signals of the shared instance, and then
 * asks that store. Aliases run through most of it: they lead to a target with a sign and have no
 * start value of their own.
 */
#include "dsblock/model_under_test.h"
#include "signals/initial_variables.h"
#include "text_memory.h"
#include <gtest/gtest.h>

namespace {

// As many variables as a whole car has, a third of them aliases.
std::vector<ModelVariableRecord> carSizedTable() {
    // Static, because the records refer to these texts after the function has returned.
    static TextMemory names;
    std::vector<ModelVariableRecord> records;
    for (int i = 0; i < 149'362; i++) {
        const std::string name = "vehicle.part[" + std::to_string(i / 7) + ", " + std::to_string(i % 7) + "]";
        const bool isAlias = i % 3 == 0;
        records.push_back({isAlias ? 7 | 5 << 3 : 6 | 0x100 << 6, names.keep(name), "", isAlias ? -1.0 : i, 0,
                           0, 0, i / 3});
    }
    return records;
}

struct Found {
    int group, index, sign;
    bool operator==(const Found&) const = default;
};
void PrintTo(const Found& f, std::ostream* out) { *out << f.group << ' ' << f.index << ' ' << f.sign; }
Found find(const std::string& name) {
    // Starts from 9, which no test expects, so a lookup that leaves group and index untouched is
    // noticed. An unknown name must set both to -1.
    Found f{9, 9, 1};
    sigFindByName(name, f.group, f.index, f.sign);
    return f;
}

}    // namespace

TEST(SignalTable, FindsEveryNameOfACar) {
    static const std::vector<ModelVariableRecord> records = carSizedTable();
    ModelUnderTest car({.variables = [] { return std::span(records); }, .equations = ballModel.equations});
    ASSERT_EQ(car.setUp(), 0);
    // Records 0, 3, 6 and so on up to 149361 are aliases, 49788 in all, which leaves 99574
    // auxiliaries.
    ASSERT_EQ(car.setup.NW, 99'574);
    for (int i = int(records.size()) - 1; i >= 0; i--) {
        // Takes off the aliases up to i, which number i / 3 + 1. Record 4 follows the auxiliaries
        // 1 and 2 and so has index 4 - 1 - 1 = 2; the alias in record 6 also leads to index 2,
        // with sign -1.
        const int auxiliary = i - i / 3 - 1;
        const Found expected = i % 3 ? Found{Group::W, auxiliary, 1} : Found{Group::W, i / 3, -1};
        ASSERT_EQ(find(std::string(records[i].name)), expected) << records[i].name;
        if (i % 3) {
            ASSERT_EQ(simInstance().signals.initialValues[sigFindInitial(records[i].name)].value, i);
        } else {
            ASSERT_EQ(sigFindInitial(records[i].name), -1);
        }
    }
    // The beginning of a name is not enough for a match.
    EXPECT_EQ(find("vehicle.part[0]"), (Found{-1, -1, 1}));
}

TEST(SignalTable, Names) {
    ModelUnderTest ball(ballModel);
    ASSERT_EQ(ball.setUp(), 0);
    EXPECT_EQ(find("Time"), (Found{Group::X, -1, 1}));
    // Blanks do not matter to this lookup, but they do to sigFindExact() below, where "der (v)" is
    // unknown. Case matters, so "H" does not find h.
    EXPECT_EQ(find(" der( h )"), (Found{Group::D, 0, 1}));
    EXPECT_EQ(find("Z(2)"), (Found{Group::Z, 1, 1}));
    EXPECT_EQ(find("bounces"), (Found{Group::P, 2, 1}));
    for (const char* unknown : {"", "H", "heigh", "heightt"}) EXPECT_EQ(find(unknown), (Found{-1, -1, 1}));

    int group, index;
    sigFindExact("der(v)", group, index);
    EXPECT_EQ((std::array{group, index}), (std::array<int, 2>{Group::D, 1}));
    sigFindExact("der (v)", group, index);
    EXPECT_EQ(group, Group::none);

    // The ball has no input, so the last of the three names is empty.
    EXPECT_EQ(sigStateName(1) + sigOutputName(0) + sigInputName(0), "vheight");
    EXPECT_EQ(sigInputCount(), 0);
    EXPECT_EQ(sigParameterNames(), (std::vector<std::string>{"g", "e", "bounces"}));
    EXPECT_EQ(sigXuyNames(), (std::vector<std::string>{"h", "v", "height"}));
    EXPECT_EQ(sigXuyNames(true), (std::vector<std::string>{"v", "height"}));
}

TEST(SignalTable, TheFirstOfEqualNamesWins) {
    EXPECT_TRUE(sigNamesEqual("x( 1,2) ", " x(1, 2)"));
    EXPECT_FALSE(sigNamesEqual("x", "x1"));
    NameIndex index;
    const std::vector<std::string> names{"a", "x(1,2)", "b", "x(1, 2)", "x(1,2)"};
    // Makes 500 entries, where entry i stands for names[i % 5] with 0 to 9 blanks added at the
    // end. Equal names thus pile up in the index, and the lookup has to return the lowest one that
    // the predicate accepts.
    for (int round = 0; round < 100; round++)
        for (const std::string& name : names) index.add(name + std::string(round / 10, ' '));
    const auto first = [&](const std::string& wanted, size_t from) {
        return index.find(wanted,
                          [&](int i) { return i >= int(from) && sigNamesEqual(names[i % 5], wanted); });
    };
    EXPECT_EQ(first("x(1,2)", 0), 1);
    EXPECT_EQ(first("x(1,2)", 2), 3);
    // The last "b" is entry 497, so nothing is left from 498 on.
    EXPECT_EQ(first("b", 498), -1);
}

TEST(SignalTable, StartValues) {
    // Bits 3 to 5 give the kind of start value, but in an alias they give the type of its target.
    // So 2 | 3 << 3 is a free state, while 7 | 1 << 3 is an alias of a state.
    static const ModelVariableRecord records[] = {
        {1 | 1 << 3 | 0x11a << 6, "count", "", 3, 1, 9, 2, 0},    // fixed
        {2 | 3 << 3, "x", "", 4, 0, 0, 0.1, 0},                   // free
        {3 | 2 << 3, "der(x)", "", 5, 0, 0, 0, 0},                // desired
        {0, "file", "a.txt", 0, 0, 0, 0, 0},
        {7 | 1 << 3, "alias", "", 1, 0, 0, 0, 0},
        {4, "y", "", 6, 0, 0, 0, 0},
        {5, "u", "", 7, 0, 0, 0, 0},
    };
    ModelUnderTest model({.variables = [] { return std::span<const ModelVariableRecord>(records); },
                          .equations = ballModel.equations});
    ASSERT_EQ(model.setUp(), 0);
    EXPECT_EQ(model.XD, std::vector<double>{5});

    struct {
        const char* name;
        int category, kind;
        double value, weight, min, max, nominal;
        int flags;
    } const expected[] = {{"count", 1, InitialKind::fixed, 3, 0, 1, 9, 2, 0x11a},
                          {"x", 2, InitialKind::free, 4, 0, 0, 0, 0.1, 0},
                          {"der(x)", 3, InitialKind::desired, 5, 1, 0, 0, 0, 0},
                          {"file", 8, InitialKind::fixed, 0, 0, 0, 0, 0, 0x21b},
                          {"y", 4, InitialKind::free, 6, 0, 0, 0, 0, 0},
                          {"u", 5, InitialKind::fixed, 7, 0, 0, 0, 0, 0}};
    const SignalStore& t = simInstance().signals;
    // Seven records give six start values, as the alias gets none. The entries after it therefore
    // move up by one.
    ASSERT_EQ(t.initialValues.size(), std::size(expected));
    for (size_t i = 0; i < std::size(expected); i++) {
        const auto& e = expected[i];
        const InitialVariable& v = t.initialValues[i];
        EXPECT_EQ(t.initialNames[i], e.name);
        EXPECT_EQ(sigFindInitial(e.name), int(i));
        EXPECT_EQ((std::array{v.value, v.weight, v.min, v.max, v.nominal}),
                  (std::array{e.value, e.weight, e.min, e.max, e.nominal}))
            << e.name;
        EXPECT_EQ((std::array<int, 3>{v.category, v.kind, v.flags}),
                  (std::array{e.category, e.kind, e.flags}))
            << e.name;
    }
    EXPECT_EQ(t.initialDescriptions[3], "a.txt");
}

TEST(SignalTable, ForAHost) {
    static const std::vector<ModelVariableRecord> records = [] {
        const auto ball = ballModel.variables();
        std::vector<ModelVariableRecord> records(ball.begin(), ball.end());
        // Inserted before the last record, so that the walks below meet the alias between ordinary
        // signals.
        records.insert(records.end() - 1, {7 | 1 << 3, "fall", "Downwards", -1, 0, 0, 0, 1});
        return records;
    }();
    ModelDescription description = ballModel;
    description.variables = [] { return std::span(records); };
    ModelUnderTest ball(description);
    ASSERT_EQ(ball.setUp(), 0);
    SignalStore& t = simInstance().signals;

    // One walk over everything, the alias by its target
    SignalInfo info;
    std::string_view aliasName;
    int sign, cursor = 0, records_ = 0;
    // For an alias, info describes the target while aliasName holds the alias itself; for other
    // signals aliasName is empty. The cursor carries the position and has to start at 0 for each
    // walk.
    while (sigNextAny(t, info, aliasName, sign, cursor)) {
        records_++;
        if (aliasName.empty()) continue;
        EXPECT_EQ(aliasName, "fall");
        EXPECT_EQ(info.name, "v");
        EXPECT_EQ(sign, -1);
    }
    EXPECT_EQ(records_, sigDefinedCount());
    int signals = 0, aliases = 0;
    for (cursor = 0; sigNextSignal(t, info, cursor);) signals++;
    for (cursor = 0; sigNextAlias(t, info, aliasName, sign, cursor);) aliases++;
    EXPECT_EQ(signals + aliases, records_);
    EXPECT_EQ(aliases, 1);

    EXPECT_EQ(sigFindInStore(t, "count", info), 1);
    EXPECT_EQ((std::array{info.category, info.index}), (std::array<int, 2>{Category::auxiliary, 2}));
    EXPECT_EQ(sigFindInStore(t, "fall", info), 0);
    EXPECT_EQ(sigNthName(t, Category::parameter, 1), "e");
    // There are only two states, so index 2 yields an empty name rather than an error.
    EXPECT_EQ(sigNthName(t, Category::state, 2), "");
    EXPECT_EQ(sigNthDescription(t, Category::alias, 0), "Downwards");
    EXPECT_EQ(sigDescriptionByCategory(t, Category::state, 0, 3), "Height [m]");    // the hint is wrong
    EXPECT_EQ(sigCategoryCount(t, Category::auxiliary), 3);
    // Counted as none, although the derivatives can be read by index further down.
    EXPECT_EQ(sigCategoryCount(t, Category::derivative), 0);

    // Values: time, X, U, Y, Z, W, XD
    std::vector<double> row(1 + 2 + 0 + 1 + 2 + 3 + 2);
    // The value tells the position: output 0 is at 1 + 2 + 0 = 3 and gives 13, auxiliary 2 is at 1
    // + 2 + 0 + 1 + 2 + 2 = 8 and gives 18.
    for (size_t i = 0; i < row.size(); i++) row[i] = 10 + double(i);
    t.values.row = row.data();
    int changes = 0;
    t.values.changed = [&](int, int, double) { changes++; };
    EXPECT_EQ(sigGetValue(t, Category::output, 0), 13);
    EXPECT_EQ(sigGetValue(t, Category::auxiliary, 2), 18);
    EXPECT_EQ(sigGetValue(t, Category::derivative, 1), 20);
    EXPECT_EQ(sigGetValue(t, 14, 0), 9.81);
    EXPECT_EQ(sigGetValue(t, 15, 0xffffff), 10);
    EXPECT_EQ(sigGetValue(t, Category::state, 2), 0);

    // Before the start a new value for a state goes to its start value. Once started is set it
    // goes to the row instead, so v becomes -6 there while its start value stays at -5.
    EXPECT_EQ(sigSetValue(t, Category::state, 1, -5), 1);
    EXPECT_EQ(t.initialValues[sigFindInitial("v")].value, -5);
    t.values.started = true;
    EXPECT_EQ(sigSetValue(t, Category::state, 1, -6), 1);
    EXPECT_EQ(sigSetValue(t, Category::parameter, 0, 1.62), 1);
    // The ball has three parameters, so index 3 is refused with 0.
    EXPECT_EQ(sigSetValue(t, Category::parameter, 3, 1), 0);
    EXPECT_EQ(row[2], -6);
    EXPECT_EQ(blockVectors().DP[0], 1.62);
    EXPECT_EQ(t.initialValues[sigFindInitial("v")].value, -5);
    // One call for each value that was set, also the one before the start, and none for the
    // refused parameter.
    EXPECT_EQ(changes, 3);
}
