/*
 * Checks which signals a result file will name and where it will keep them. Results puts a table
 * of variables in place, sets the model up and calls sigResultDescription(), which returns the
 * trajectory and fills valueIndex with the position in the row for each growing column. One test
 * follows the ball through both matrices, the other goes through the output switches and the flags
 * of the variables.
 */
#include "dsblock/model_under_test.h"
#include "signals/result_description.h"
#include <gtest/gtest.h>

namespace {

enum { parameter = 1, state, derivative, output, input, auxiliary, alias, constant = 1 << 5 };
// The low three bits hold the type; for an alias the next three hold the type of its target, so
// aliasOf(5) is 7 + 40 = 47.
int aliasOf(int typ) { return alias | typ << 3; }

// The description as one text: each name with its row of dataInfo.
std::string described(const Atrajectory& result) {
    const auto& names = std::get<std::vector<std::string_view>>(result.name.data);
    const auto& info = std::get<std::vector<int>>(result.dataInfo.data);
    const size_t n = names.size();
    std::string text;
    for (size_t i = 0; i < n; i++) {
        text.append(i ? "; " : "").append(names[i]);
        // dataInfo lies column by column, so the four numbers of one name are n apart.
        for (int column = 0; column < 4; column++) text += ' ' + std::to_string(info[i + column * n]);
    }
    return text;
}

// The lambda given to ModelUnderTest captures nothing, so the table reaches it through this
// global. It must be filled before setUp(), and a new Results replaces it for an older one.
std::vector<ModelVariableRecord> records;
struct Results : ModelUnderTest {
    explicit Results(std::vector<ModelVariableRecord> table)
        : ModelUnderTest({.variables = [] { return std::span<const ModelVariableRecord>(records); },
                          .equations = ballModel.equations,
                          .relations = 1}) {
        records = std::move(table);
        EXPECT_EQ(setUp(), 0);
        simInstance().output = {.lx = 1, .lxd = 1, .lu = 1, .ly = 1, .lz = 0, .lw = 1, .la = 1};
    }
    std::string describe(bool nameItIndex = false) {
        trajectory = sigResultDescription(valueIndex, nameItIndex);
        return described(*trajectory);
    }
    std::unique_ptr<Atrajectory> trajectory;
    std::vector<int> valueIndex;
};

std::vector<ModelVariableRecord> ballWithAlias() {
    const auto ball = ballModel.variables();
    std::vector<ModelVariableRecord> table(ball.begin(), ball.end());
    // Stands for -v: state number 1, counted from 0, with sign -1. It goes before the last entry
    // so that an alias in the middle of the table is covered.
    table.insert(table.end() - 1, {aliasOf(1), "fall", "", -1, 0, 0, 0, 1});
    return table;
}

}    // namespace

TEST(ResultDescription, Ball) {
    Results ball(ballWithAlias());
    OutputSettings& output = simInstance().output;
    output.lxd = 0;
    simInstance().experiment = {.StartTime = 1, .StopTime = 3};
    // Time, h, v, height, two Z, three W and two XD. The 0.25 at position 7 is mass, which is
    // constant and so is copied into the first matrix at once.
    std::vector<double> row{1, 10, 20, 30, 0, 0, 40, 0.25, 60, 0, 0};
    simInstance().signals.values.row = row.data();
    EXPECT_EQ(ball.describe(),
              "Time 0 1 0 -1; g 1 2 0 0; e 1 3 0 0; bounces 1 4 0 0; h 2 2 0 -1; v 2 3 0 -1; "
              "energy 2 4 0 -1; mass 1 5 0 0; count 2 5 0 -1; fall 2 -3 0 -1; height 2 6 0 -1");
    // Columns of the second matrix follow the table and not the row, so height comes last although
    // it is at position 3. The alias fall adds no column but points to that of v as -3.
    EXPECT_EQ(ball.valueIndex, (std::vector{0, 1, 2, 6, 8, 3}));
    EXPECT_EQ(sigResultNames(), (std::vector<std::string>{"Time", "h", "v", "energy", "count", "height"}));
    const AmatMatrix &constants = ball.trajectory->data[0], &growing = ball.trajectory->data[1];
    EXPECT_EQ((std::array{constants.nrow, constants.ncol, growing.nrow, growing.ncol}),
              (std::array{2, 5, 0, 6}));
    // Two rows for start 1 and stop 3, column by column, so each constant appears twice. When both
    // times are equal, as below, one row is enough.
    EXPECT_EQ(std::get<std::vector<float>>(constants.data),
              (std::vector<float>{1, 3, 9.81f, 9.81f, 0.8f, 0.8f, 0, 0, 0.25, 0.25}));

    // In double precision, at one time only, over an index
    output.lprec = 1;
    simInstance().experiment.StopTime = 1;
    EXPECT_EQ(ball.describe(true).substr(0, 15), "Index 0 1 0 -1;");
    EXPECT_EQ(std::get<std::vector<double>>(ball.trajectory->data[0].data),
              (std::vector<double>{1, 9.81, 0.8, 0, 0.25}));
    EXPECT_EQ(ball.trajectory->data[1].type(), MatrixType::doubleMatrix);
}

TEST(ResultDescription, Selections) {
    // The flags start at bit 6, above the type and the target. In the cases below, never hides a
    // name, isProtected alone shows it only with lperf, and both together show it like a plain
    // one.
    const int never = 0x200 << 6, isProtected = 0x400 << 6, both = 0x600 << 6, marked = 0x800 << 6;
    const std::vector<ModelVariableRecord> table{
        {state, "x", "", 0, 0, 0, 0, 0},
        {derivative, "der(x)", "", 0, 0, 0, 0, 0},
        {input, "u", "", 0, 0, 0, 0, 0},
        {output, "y", "", 0, 0, 0, 0, 0},
        {auxiliary, "w", "", 0, 0, 0, 0, 0},
        {aliasOf(1), "ax", "", 1, 0, 0, 0, 0},
        {auxiliary | never, "hidden", "", 0, 0, 0, 0, 0},
        {aliasOf(5), "shown", "", -1, 0, 0, 0, 1},
        {aliasOf(5), "again", "", 1, 0, 0, 0, 1},
        {auxiliary | isProtected, "secret", "", 0, 0, 0, 0, 0},
        {auxiliary | both, "plain", "", 0, 0, 0, 0, 0},
        {auxiliary, "", "", 0, 0, 0, 0, 0},
        {aliasOf(5), "named", "", 1, 0, 0, 0, 4},
    };
    std::vector<ModelVariableRecord> withMarks = table;
    // Marks w and the alias shown. With lz at 0, marks anywhere in the table drop the unmarked
    // auxiliaries and aliases and also der(x), while x, u and y stay; with lz at 1 they change
    // nothing.
    withMarks[4].flags |= marked;
    withMarks[7].flags |= marked;

    struct {
        const char* what;
        const std::vector<ModelVariableRecord>& table;
        OutputSettings output;
        const char* names;
    } const cases[] = {
        {"all",
         table,
         {.lx = 1, .lxd = 1, .lu = 1, .ly = 1, .lw = 1, .la = 1, .lperf = 1},
         "x der(x) u y w ax shown again secret plain named"},
        {"aliases follow their targets",
         table,
         {.lx = 0, .lxd = 0, .lu = 0, .ly = 0, .lw = 1, .la = 1},
         "w shown again plain named"},
        {"no aliases", table, {.lx = 1, .lxd = 0, .lu = 0, .ly = 1, .lw = 0, .la = 0}, "x y"},
        {"nothing", table, {.lx = 0, .lxd = 0, .lu = 0, .ly = 0, .lw = 0, .la = 1}, ""},
        {"marked ones",
         withMarks,
         {.lx = 1, .lxd = 1, .lu = 1, .ly = 1, .lz = 0, .lw = 1, .la = 1},
         "x u y w shown"},
        {"marks do not count",
         withMarks,
         {.lx = 1, .lxd = 1, .lu = 1, .ly = 1, .lz = 1, .lw = 1, .la = 1},
         "x der(x) u y w ax shown again plain named"},
    };
    for (const auto& c : cases) {
        // The constructor sets its own output switches, so those of the case have to be assigned
        // after it.
        Results results(c.table);
        simInstance().output = c.output;
        results.describe();
        std::string names;
        for (const std::string_view name :
             std::get<std::vector<std::string_view>>(results.trajectory->name.data))
            if (name != "Time") names.append(names.empty() ? "" : " ").append(name);
        EXPECT_EQ(names, c.names) << c.what;
        // Without constants the first matrix has no columns at all, not even one for the time.
        EXPECT_EQ(results.trajectory->data[0].ncol, 0) << c.what;
        EXPECT_EQ(size_t(results.trajectory->data[1].ncol), results.valueIndex.size()) << c.what;
    }

    // Names of a hidden signal share its column.
    Results results(table);
    // The target of shown and again is hidden, yet its values are needed. It gets column 8, after
    // the 7 of plain, and shown refers to it with a minus sign; the nameless target of named
    // follows as 9.
    EXPECT_NE(results.describe().find("shown 2 -8 0 -1; again 2 8 0 -1; plain 2 7 0 -1; named 2 9 0 -1"),
              std::string::npos)
        << results.describe();
}
