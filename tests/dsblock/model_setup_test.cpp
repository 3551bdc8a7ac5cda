/*
 * Runs dsblockSetup on small models and compares the sizes, start values and vectors it yields,
 * then checks the refusals, the output grid and the queries about the block. A ModelDescription,
 * often ballModel or a changed copy, goes into a ModelUnderTest, whose constructor makes its own
 * instance the current one. setUp then fills ModelSetup, and blockVectors() shows the storage
 * behind it. Refusals are recognised by the return value 1 and by a piece of the text that the
 * message callback collects, so the queries need a living ModelUnderTest too.
 */
#include "dsblock/block_names.h"
#include "dsblock/model_under_test.h"
#include <gtest/gtest.h>

using Values = std::vector<double>;

namespace {

// What is left of a table of records when a test has changed it.
std::vector<ModelVariableRecord> records;
// A description refers to its table through a function without arguments, so the changed table has
// to outlive ballWith. The span stays valid until records is assigned again.
std::span<const ModelVariableRecord> changedRecords() { return records; }

// Models from two calls share the function changedRecords, so the second call also replaces the
// table that the first model reads.
ModelDescription ballWith(std::vector<ModelVariableRecord> changed) {
    records = std::move(changed);
    ModelDescription model = ballModel;
    model.variables = changedRecords;
    return model;
}
std::vector<ModelVariableRecord> ballRecords() {
    const auto original = ballModel.variables();
    return {original.begin(), original.end()};
}

}    // namespace

TEST(ModelSetup, SizesAndStartValues) {
    ModelUnderTest ball(ballModel);
    ASSERT_EQ(ball.setUp(), 0);
    const ModelSetup& s = ball.setup;
    EXPECT_EQ((std::vector{s.NX, s.NU, s.NY, s.NZ, s.NW, s.modelType}), (std::vector{2, 0, 1, 2, 3, 0}));
    EXPECT_EQ(s.X, (Values{1, 0}));
    EXPECT_EQ(s.XD, (Values{0, 0}));
    EXPECT_EQ(s.xScale, (Values{1, 1}));
    EXPECT_EQ(blockVectors().DP, (Values{9.81, 0.8, 0}));
    EXPECT_EQ(blockVectors().W, (Values{0, 0.25, 0}));    // the constant mass is nowhere computed

    // From here blockVectors() speaks of the pendulum, so the checks of the ball have to come
    // before.
    ModelUnderTest pendulum(pendulumModel());
    ASSERT_EQ(pendulum.setUp(), 0);
    EXPECT_EQ(blockVectors().strings, std::vector<std::string>{"steel"});
}

TEST(ModelSetup, VectorsStayWhereTheyAre) {
    ModelUnderTest ball(ballModel);
    ASSERT_EQ(ball.setUp(), 0);
    // Kept across the second setUp: equal addresses show that a repeated setup reuses the storage,
    // and that pointers into W survive it.
    const double* const W = blockVectors().W.data();
    ASSERT_EQ(ball.setUp(), 0);
    EXPECT_EQ(blockVectors().W.data(), W);
}

TEST(ModelSetup, AModelWithoutStatesHasOneThatRests) {
    for (const int relations : {0, 1}) {
        const ModelDescription empty{.variables = [] { return std::span<const ModelVariableRecord>(); },
                                     .equations = [](ModelCallArguments&) {},
                                     .relations = relations};
        ModelUnderTest model(empty);
        ASSERT_EQ(model.setUp(), 0);
        // One element with the value 1, not a vector of that length: setup puts in a state
        // although the table of variables is empty.
        EXPECT_EQ(model.X, Values{1});
        EXPECT_EQ(sigStateName(0), "_dummy");
        EXPECT_EQ(simInstance().signals.initialValues[0].value, 1);
        EXPECT_EQ(model.start(), 0);
        EXPECT_EQ(model.runs, 2);
        EXPECT_EQ(model.values(blockF), Values{0});
        EXPECT_EQ(model.runs, 2);
    }
}

TEST(ModelSetup, RefusesWhatCannotBe) {
    const auto with = [](auto change) {
        ModelDescription model = ballModel;
        change(model);
        return model;
    };
    std::vector<ModelVariableRecord> shifted = ballRecords();
    // Record 5 is "v", whose index should be 1 because it follows another variable of its kind
    // with index 0.
    shifted[5].index = 7;
    struct {
        ModelDescription model;
        const char* message;
    } const cases[] = {
        {with([](auto& m) { m.modelType = 4; }), "Argument INFO(1) (= 4)"},
        {with([](auto& m) { m.relations = -1; }), "Argument DIM(4) = -2."},
        {ballWith(shifted), "\"v\" has the index 7 in place of 1"},
    };
    for (const auto& c : cases) {
        ModelUnderTest model(c.model);
        // Called directly, because setUp would go on to size U and HCROSS by a setup that was
        // refused.
        EXPECT_EQ(dsblockSetup(model.setup), 1);
        EXPECT_NE(model.messages.find(c.message), std::string::npos) << c.message << model.messages;
        EXPECT_EQ(blockC(), 999);
    }
}

TEST(ModelSetup, ChecksOfTheInformation) {
    // Passes as it stands; the cases below each spoil a copy. Messages count from one, so the two
    // ones are DIM(1) and DIM(12).
    const ModelInformation good{.DIM = {1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1}};
    EXPECT_EQ(checkInformation(good, "dsblock"), 0);
    const auto with = [&](auto change) {
        ModelInformation m = good;
        change(m);
        return m;
    };
    // The fourth case spoils SIG[7], SIG[2] and DIM[0] at once and expects the lowest entry of SIG
    // to be named. In the last case the values are wrong only in combination, so the message has
    // to list the three that disagree.
    struct {
        ModelInformation information;
        const char* message;
    } const cases[] = {
        {with([](auto& m) { m.INFO[0] = -1; }), "INFO(1) (= -1)"},
        {with([](auto& m) { m.INFO[1] = 2; }), "INFO(2) (= 2)"},
        {with([](auto& m) { m.INFO[2] = 2; }), "INFO(3) (= 2)"},
        {with([](auto& m) { m.SIG[7] = m.SIG[2] = m.DIM[0] = -5; }), "SIG(3) = -5"},
        {with([](auto& m) { m.DIM[19] = -5; }), "DIM(20) = -5"},
        {with([](auto& m) { m.INFO[0] = 2, m.DIM[12] = 3; }), "DIM(1) (=1), DIM(12) (=1)\nand DIM(13) (=3)"},
    };
    ModelUnderTest model(ballModel);
    for (const auto& c : cases) {
        // Without this, a text left by an earlier case could satisfy the search.
        model.messages.clear();
        EXPECT_EQ(checkInformation(c.information, "dsblock"), 1);
        EXPECT_NE(model.messages.find(c.message), std::string::npos) << c.message << model.messages;
        EXPECT_NE(model.messages.find("DSblock dsblock, when"), std::string::npos) << model.messages;
    }
}

TEST(ModelSetup, OutputGridOfTheExperiment) {
    // The finer grid wins: over 10 s, 0.01 gives 1000 intervals and beats 500, while 0.05 gives
    // just 200, so the increment becomes 10 / 500 = 0.02. With neither given, 100 intervals are
    // taken, and a negative increment counts as none. An increment alone leaves the count at 0. A
    // negative stop time becomes 0. In the last case 1e10 / 1e-3 = 1e13 intervals do not fit into
    // an int, and the count becomes 0.
    struct {
        double StopTime, Increment;
        int nInterval;
        double expectedStop, expectedIncrement;
        int expectedIntervals;
    } const cases[] = {
        {10, 0, 500, 10, 0, 500},  {10, 0.01, 500, 10, 0.01, 1000}, {10, 0.05, 500, 10, 0.02, 500},
        {10, 0, 0, 10, 0, 100},    {10, 0.3, 0, 10, 0.3, 0},        {10, -1, 0, 10, 0, 100},
        {-1, 0.1, 10, 0, 0.1, 10}, {1e10, 1e-3, 10, 1e10, 1e-3, 0},
    };
    for (const auto& c : cases) {
        ModelDescription description = ballModel;
        description.experiment = {.StopTime = c.StopTime, .Increment = c.Increment, .nInterval = c.nInterval};
        ModelUnderTest model(description);
        ASSERT_EQ(model.setUp(), 0);
        const DefaultExperiment& e = model.setup.experiment;
        EXPECT_EQ(e.StopTime, c.expectedStop);
        EXPECT_DOUBLE_EQ(e.Increment, c.expectedIncrement);
        EXPECT_EQ(e.nInterval, c.expectedIntervals);
    }
}

TEST(ModelSetup, OneBlockByNameAndNumber) {
    ModelUnderTest model(ballModel);
    int number = 0;
    std::string name;
    std::vector<std::string> names(11);
    // Trailing blanks do not matter, and a name of blanks alone is accepted as well. Case does
    // matter, as the refusal of DSBLOCK below shows.
    EXPECT_EQ(blockNumberByName("dsblock  ", number), 0);
    EXPECT_EQ(number, 1);
    EXPECT_EQ(blockNumberByName("   ", number), 0);
    EXPECT_EQ(blockNameByNumber(1, name), 0);
    EXPECT_EQ(name, "dsblock");
    EXPECT_EQ(blockSubroutineNames(1, names), 0);
    EXPECT_EQ(names.front() + names.back(), "dsblockBdsblockV");

    EXPECT_EQ(blockNumberByName("DSBLOCK", number), 1);
    EXPECT_EQ(blockNameByNumber(2, name), 1);
    EXPECT_EQ(blockSubroutineNames(1, std::span(names).first(10)), 1);
    for (const char* message : {"DSblock DSBLOCK is not defined", "IDBLO (= 2)", "= 10; required"})
        EXPECT_NE(model.messages.find(message), std::string::npos) << model.messages;
}

TEST(ModelSetup, Description) {
    ModelUnderTest model(ballModel);
    ASSERT_EQ(model.setUp(), 0);
    BlockDescription description = simInstance().block.description;
    // The blank after 40 letters is the one place where this text of 61 characters can be wrapped,
    // so the b's are expected on an indented line of their own.
    description.model.description = std::string(40, 'a') + ' ' + std::string(20, 'b');
    description.information.INFO[0] = 3;
    BLO3WRM(description);
    // The pieces are looked for one by one, so their order in the output is not checked.
    for (const char* lines : {
             "\nDSblock                    : dsblock\n   Description text        :\n",
             "   Instantiation type      : Only one model of DSblock possible\n",
             "   Model type              : ? ? ? ? ?\n   Step events             : no\n",
             "\nNumber of signals\n   State/descriptor                :       2\n",
             "   Indicator          Z            :       2\n   Auxiliary          W            :       3\n",
             "aaa\n                             bbb",
             "   HDAE right hand side F_1        :       2\n",
             "\nSignal definitions:\n\nModel parameters:\n",
         })
        EXPECT_NE(model.messages.find(lines), std::string::npos) << lines << model.messages;
}
