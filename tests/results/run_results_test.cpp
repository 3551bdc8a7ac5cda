/*
 * Simulates small models from start to end, stores their output points in a file and checks what a
 * reader finds there. StoredRun::store() does the whole run and leaves the file's contents in
 * result, from which values() picks one signal by name. The cases cover events, a run that fails
 * on its way and inputs taken from a file.
 */
#include "matrixfile/fixtures.h"
#include "models/models.h"
#include "simulation/run_input.h"
#include "simulation/run_of_model.h"
#include <algorithm>
#include <gtest/gtest.h>

namespace {

// Runs that store their results in a file
struct StoredRun : RunOfModel {
    using RunOfModel::RunOfModel;

    // The start steps run in this order because simInputSignals() sets indexAbscissa, which
    // resOpen() needs; the first one that fails skips the rest and leaves result unset. A run that
    // fails later is still closed at the time reached and read back.
    RunStatus store(const std::string& path) {
        bool indexAbscissa;
        if (simInputSignals(simInputFromInstance(), "", true, indexAbscissa) || integModelStart() ||
            resOpen(path, indexAbscissa) || integPrepare())
            return RunStatus::failed;
        RunStatus status;
        while ((status = aadsbs()) == RunStatus::outputPoint) EXPECT_EQ(resStoreRow(), 0);
        EXPECT_EQ(resCloseAt(true, run.core.T), 0);
        result = atrajRead(path, MatrixType::doubleMatrix);
        return status;
    }
    // The second column of dataInfo holds the signal's column counted from 1, so an entry of 3
    // means index 2. The name must exist and belong to a signal in the second matrix with a
    // positive entry.
    Doubles values(const std::string& name) {
        const auto& names = std::get<Texts>(result->name.data);
        const size_t signal = std::ranges::find(names, name) - names.begin();
        const int column = std::get<Ints>(result->dataInfo.data)[names.size() + signal] - 1;
        const AmatMatrix& data = result->data[1];
        const Doubles all = amatToDouble(data);
        return {all.begin() + column * data.nrow, all.begin() + (column + 1) * data.nrow};
    }
    std::unique_ptr<Atrajectory> result;
};

}    // namespace

TEST(StoredRun, TheBallBounces) {
    for (const int lform : {0, 1}) {
        StoredRun ball(ballModel);
        ball.experiment.StopTime = 2;
        ball.experiment.nInterval = 20;
        ball.instance.output.lform = lform;
        ball.instance.output.lprec = 1;
        ASSERT_EQ(ball.store("ball"), RunStatus::ended);
        const Doubles time = ball.values("Time"), v = ball.values("v");
        ASSERT_EQ(time.size(), 30u);
        // The 21 output points from 0 to 2 and three rows for each of three bounces make 30 rows.
        // Points 0 to 0.4 fill rows 0 to 4, so the first bounce starts at row 5; v reverses
        // between its first and second row.
        for (const auto& [row, bounce] : {std::pair{5, 0.45152364}, {15, 1.17396147}, {24, 1.75191173}}) {
            for (int i = 0; i < 3; i++) EXPECT_NEAR(time[row + i], bounce, 1e-6);
            EXPECT_NEAR(v[row + 1], -0.8 * v[row], 1e-12);
        }
    }
}

// Constants end when the run does, as far as the form of the file allows.
TEST(StoredRun, FailsHalfWay) {
    for (const int lform : {0, 1}) {
        StoredRun edge(edgeModel);
        blockVectors().DP[0] = 0.55;
        edge.instance.output.lform = lform;
        EXPECT_EQ(edge.store("edge"), RunStatus::failed);
        const double reached = edge.run.core.T, last = edge.values("Time").back();
        EXPECT_GT(last, 0);
        EXPECT_LE(last, reached);
        EXPECT_LE(reached, 0.55);
        // The binary form gets the time reached, rounded to float, while the text form keeps the
        // planned end of 1.
        EXPECT_EQ(amatToDouble(edge.result->data[0])[1], lform ? float(reached) : 1);
    }
}

TEST(StoredRun, InputsFollowAFile) {
    const struct {
        const char *file, *unknown;
        int events;
        Doubles time, u1;
        double x;
    } cases[] = {
        {"",
         "(No such file or directory):\n   u1\n   u2\n",
         0,
         {0, 0.5, 1, 1.5, 1.5, 2},
         {0, 0, 0, 0, 0, 0},
         0.6321206},
        {"#1\nchar Aclass(3,11)\nAtrajectory\n1.0\n\nchar names(2,4)\nTime\nu1\n"
         "double data(4,2)\n0 0\n1 1\n1 5\n2 6\n",
         "during simulation:\n   u2\n",
         1,
         {0, 0.5, 1, 1, 1.5, 1.5, 2},
         {0, 0.5, 1, 5, 5.5, 5.5, 6},
         8.0838456},
    };
    // The case without a file has to come first, since dsu.txt stays in place once written. In the
    // second case u1 jumps from 1 to 5 at time 1, which makes the one input event and the doubled
    // row there.
    for (const auto& c : cases) {
        if (*c.file) store("dsu.txt", c.file);
        StoredRun run(inputsModel);
        run.experiment.StopTime = 2;
        run.experiment.nInterval = 4;
        ASSERT_EQ(run.store("dsres.mat"), RunStatus::ended);
        EXPECT_TRUE(run.says(c.unknown)) << run.messages;
        EXPECT_EQ(run.run.counters.nInputEvents, c.events);
        EXPECT_EQ(run.values("Time"), c.time);
        EXPECT_EQ(run.values("u1"), c.u1);
        EXPECT_NEAR(run.values("x").back(), c.x, 1e-6);
    }
}
