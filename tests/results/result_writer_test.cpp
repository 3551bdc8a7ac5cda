/*
 * Writes made-up rows through the result writer and reads the files back, in text and binary form
 * and in single and double precision. The fixture owns the row buffer that the shared instance
 * points to; store() fills it, marks it as a plain row and calls resStoreRow(). Then read() and
 * column() take the closed file apart. Failing writes, calls without an open file and writers
 * killed half way are covered too.
 */
#include "dsblock/model_under_test.h"
#include "matrixfile/fixtures.h"
#include <cmath>
#include <gtest/gtest.h>
#include <limits>
#include <sys/wait.h>
#include <unistd.h>

namespace {

// The ball from 0 to 2 s, with rows that a test makes up: every value is its position plus the time.
struct Results : testing::Test, ModelUnderTest {
    // setUp() comes first because the sizes in setup are read right after it. The pointer is taken
    // last: it points into the storage of run.row, so resizing that row later would leave it
    // dangling.
    Results() : ModelUnderTest(ballModel) {
        setUp();
        instance.experiment = {.StopTime = 2};
        instance.output = {.lxd = 1};
        instance.run.row = {setup.NX, setup.NU, setup.NY, setup.NZ, setup.NW};
        instance.run.before = instance.run.row;
        instance.signals.values.row = instance.run.row.values.data();
    }
    // Element 0 is the time, followed by X, U, Y, Z, W and XD. At time 0.1 this gives h = 1.1, v =
    // 2.1 and, as the ball has no input, height = 3.1.
    static void fill(SignalRow& row, double time) {
        for (size_t i = 0; i < row.values.size(); i++) row.values[i] = double(i) + time;
    }
    int store(double time) {
        fill(instance.run.row, time);
        instance.run.resultState = ResultState::row;
        return resStoreRow();
    }

    static std::unique_ptr<Atrajectory> read(const std::string& path) {
        auto result = atrajRead(path, MatrixType::doubleMatrix);
        EXPECT_TRUE(result) << amatMessageBuffer();
        return result;
    }
    // Matrices lie column by column: with four rows, column 3 is values 12 to 15. Matrix 0 holds
    // the constants, matrix 1 the stored rows.
    static Doubles column(const Atrajectory& result, int matrix, int k) {
        const AmatMatrix& data = result.data[matrix];
        const Doubles values = amatToDouble(data);
        return {values.begin() + k * data.nrow, values.begin() + (k + 1) * data.nrow};
    }
};

}    // namespace

TEST_F(Results, BothFormsInBothPrecisions) {
    for (const int lform : {0, 1})
        for (const int lprec : {0, 1}) {
            instance.output.lform = lform;
            instance.output.lprec = lprec;
            ASSERT_EQ(resOpen("result", false), 0);
            EXPECT_EQ(simIUSER().storeAll, 1);
            ASSERT_EQ(store(0.1), 0);
            ASSERT_EQ(store(0.2), 0);

            // At an event the values before it come first.
            fill(instance.run.before, 0.2);
            fill(instance.run.row, 0.2);
            // Makes the two rows of the event differ in v alone: column 3 must show 2.2 from
            // run.before, then -8 from run.row.
            instance.run.row.X()[1] = -8;
            instance.run.resultState = ResultState::rowsOfEvent;
            ASSERT_EQ(resStoreRow(), 0);
            // With nothing to store the call succeeds but adds no row, so the file ends with four.
            instance.run.resultState = ResultState::nothing;
            ASSERT_EQ(resStoreRow(), 0);
            ASSERT_EQ(resCloseAt(true, 0.2), 0);

            const auto result = read("result");
            const auto stored = [&](double x) { return lprec ? x : double(float(x)); };
            EXPECT_EQ(std::get<Texts>(result->name.data),
                      (Texts{"Time", "g", "e", "bounces", "h", "der(h)", "v", "der(v)", "energy", "mass",
                             "count", "height"}));
            EXPECT_EQ(column(*result, 1, 0), (Doubles{stored(0.1), stored(0.2), stored(0.2), stored(0.2)}));
            EXPECT_EQ(column(*result, 1, 3), (Doubles{stored(2.1), stored(2.2), stored(2.2), -8}));
            // The first column of the constants holds the start and end time. Closing at 0.2
            // replaces the planned end of 2 in the binary form only.
            EXPECT_EQ(column(*result, 0, 0), (Doubles{0, lform ? stored(0.2) : 2}));
        }
}

TEST_F(Results, OtherReaders) {
    instance.output.lxd = 0;
    ASSERT_EQ(resOpen("dsres.mat", true), 0);
    for (const double time : {0.0, 1.0, 2.0}) ASSERT_EQ(store(time), 0);
    // SciPy sees one name and one point in time per column, so name[:, 0] spells the first name
    // and .T gives a list per time. Position 7 of the row, mass, is missing because it is
    // constant.
    EXPECT_EQ(python("for name, size, kind in scipy.io.whosmat('dsres.mat'): print(name, end=' ')\n"
                     "r = scipy.io.loadmat('dsres.mat', chars_as_strings=False)\n"
                     "print(''.join(r['name'][:, 0]).strip(), *r['data_2'].T.tolist())"),
              "Aclass name description dataInfo data_1 data_2 Index [0.0, 1.0, 2.0, 6.0, 8.0, 3.0] "
              "[1.0, 2.0, 3.0, 7.0, 9.0, 4.0] [2.0, 3.0, 4.0, 8.0, 10.0, 5.0]\n");
    EXPECT_EQ(resClose(), 0);
}

TEST_F(Results, NumbersBeyondTheRangeOfFloat) {
    const double infinity = std::numeric_limits<double>::infinity();
    const float largest = std::numeric_limits<float>::max();
    // As a double, 3.4028235e38 lies just above the largest float and so tests the very edge of
    // the clamp. NaN is checked apart, as it never equals itself.
    const struct {
        double x;
        float stored;
    } cases[] = {
        {1e39, largest},       {-1e39, -largest},       {infinity, largest},
        {-infinity, -largest}, {3.4028235e38, largest}, {0.1, 0.1f},
    };
    for (const auto& c : cases) EXPECT_EQ(resClampFloat(c.x), c.stored) << c.x;
    EXPECT_TRUE(std::isnan(resClampFloat(NAN)));

    for (const int lprec : {0, 1}) {
        instance.output.lprec = lprec;
        ASSERT_EQ(resOpen("result", false), 0);
        fill(instance.run.row, 0);
        instance.run.row.X()[0] = 1e39;
        instance.run.row.X()[1] = NAN;
        instance.run.resultState = ResultState::row;
        ASSERT_EQ(resStoreRow(), 0);
        ASSERT_EQ(resClose(), 0);
        const auto result = read("result");
        EXPECT_EQ(column(*result, 1, 1)[0], lprec ? 1e39 : double(largest));
        EXPECT_TRUE(std::isnan(column(*result, 1, 3)[0]));
    }
}

TEST_F(Results, WithoutAFile) {
    EXPECT_EQ(resClose(), 0);
    EXPECT_EQ(store(0), 0);
    EXPECT_FALSE(instance.results.resultStarted);

    // The terminal section stores a single row.
    instance.output.lres = 2;
    ASSERT_EQ(resOpen("last", false), 0);
    // While lres is 2 the row is passed over without an error. Only store(2) below, with lres at
    // 1, reaches the file.
    EXPECT_EQ(store(1), 0);
    EXPECT_FALSE(instance.results.resultStarted);
    instance.output.lres = 1;
    EXPECT_EQ(store(2), 0);
    EXPECT_TRUE(instance.results.resultStarted);
    instance.output.lres = 2;
    EXPECT_EQ(resClose(), 0);
    EXPECT_EQ(resClose(), 0);
    EXPECT_EQ(store(3), 0);
    EXPECT_EQ(column(*read("last"), 1, 0), Doubles{2});

    instance.output.lres = 0;
    // Reset by hand, so that the check below proves that resOpen() sets the flag even when lres is
    // 0 and no file is made.
    instance.results.resultStarted = false;
    EXPECT_EQ(resOpen("none", false), 0);
    EXPECT_TRUE(instance.results.resultStarted);
    EXPECT_EQ(simIUSER().storeAll, 0);
    EXPECT_EQ(store(0), 0);
    EXPECT_EQ(resClose(), 0);
    EXPECT_NE(access("none", F_OK), 0);
    EXPECT_EQ(messages, "");
}

TEST_F(Results, Failures) {
    EXPECT_EQ(resOpen("no/such/folder", false), 1);
    EXPECT_NE(messages.find("Error opening file \"no/such/folder\": No such file or directory"),
              std::string::npos);
    EXPECT_EQ(store(0), 0);
    EXPECT_EQ(resClose(), 0);

    for (const bool binary : {true, false}) {
        messages.clear();
        instance.output.lform = binary;
        ASSERT_EQ(resOpen("full", false), 0);
        ASSERT_EQ(store(0), 0);
        // Three more bytes are too few for another row. The limit lives to the end of the loop
        // body, so closing has to work under it as well.
        const FileSizeLimit limit(content("full").size() + 3);
        EXPECT_EQ(store(1), 1);
        EXPECT_NE(messages.find("Error when writing row 2 of matrix \"data_2\" row-wise\nto file \"full\": "
                                "File too large"),
                  std::string::npos)
            << messages;
        EXPECT_EQ(resCloseAt(true, 0), 0);
        const auto result = read("full");
        EXPECT_EQ(column(*result, 1, 0), Doubles{0});
        EXPECT_EQ(column(*result, 0, 0)[1], binary ? 0 : 2);
    }
}

// Runs that are read on their way, halted, and killed at some moment.
TEST_F(Results, WholeAtEveryMoment) {
    // The Python script below repeats this 20 and expects 15 binary files, so these numbers must
    // change together.
    const int runs = 20;
    for (int i = 0; i < runs; i++) {
        const std::string path = "killed" + std::to_string(i);
        instance.output.lform = i % 4 > 0;
        const pid_t run = fork();
        // The child writes through its own copy of the instance, so the parent's never has a file
        // open. It leaves by _exit(), since returning would run the remaining tests a second time.
        if (run == 0) {
            if (resOpen(path, false)) _exit(1);
            for (int k = 0;; k++)
                if (store(k)) _exit(1);
        }

        // Counts the rows a reader can see right now: 0 while the file is not readable yet, -1 if
        // a value is wrong. Row k was filled with time k, so h must be k + 1.
        const auto rows = [&] {
            const auto result = atrajRead(path, MatrixType::doubleMatrix);
            if (!result) return 0;
            const Doubles times = column(*result, 1, 0), heights = column(*result, 1, 1);
            for (size_t k = 0; k < times.size(); k++)
                if (times[k] != double(k) || heights[k] != double(k + 1)) return -1;
            return int(times.size());
        };
        while (rows() == 0 && waitpid(run, nullptr, WNOHANG) == 0) usleep(100);
        const int running = rows();
        kill(run, SIGSTOP);
        const int halted = rows();
        kill(run, SIGCONT);
        // The delay grows from 0 to 2603 microseconds, so the kill hits at different points of the
        // writing. SIGKILL cannot be caught, which leaves the child no chance to close the file.
        usleep(137 * i);
        kill(run, SIGKILL);
        int status = 0;
        waitpid(run, &status, 0);
        EXPECT_TRUE(WIFSIGNALED(status));
        EXPECT_GT(running, 0);
        EXPECT_GE(halted, running);
        EXPECT_GE(rows(), halted);
    }
    EXPECT_EQ(python("whole = 0\n"
                     "for i in range(20):\n"
                     "    if i % 4 == 0: continue\n"
                     "    time = scipy.io.loadmat(f'killed{i}', variable_names=['data_2'])['data_2'][0]\n"
                     "    whole += time.tolist() == list(range(len(time)))\n"
                     "print(whole)"),
              "15\n");
}
