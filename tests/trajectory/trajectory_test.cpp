/*
 * Checks trajectories, which are named signals over a common abscissa: their values between and
 * beyond the points, their jumps, and their files in text and binary form. The helper signals
 * builds one in memory; atrajEvalInit must then prepare it, since at takes its size from
 * traj.eval. Evaluation works on the stretch up to the next event, which atrajNextEvent reports
 * and atrajEventDone passes. Failures show as a number other than 0 or as a null pointer, with the
 * reason in amatMessageBuffer.
 */
#include "trajectory/trajectory.h"
#include <algorithm>
#include <fstream>
#include <gtest/gtest.h>

namespace {

using Doubles = std::vector<double>;
using Names = std::vector<std::string>;

void store(const std::string& path, const std::string& text) { std::ofstream(path) << text; }

// Signals "u1", "u2", ... over "time", one for each pair of interpolation and extrapolation, all with the
// same points.
std::unique_ptr<Atrajectory> signals(const Doubles& times, const Doubles& values,
                                     const std::vector<std::pair<int, int>>& kinds, MatrixType type) {
    auto traj = atrajNew(1, type);
    Names names = amatTextGen("u", int(kinds.size()));
    names.insert(names.begin(), "time");
    traj->name = amatTextMatrix("name", names);
    // dataInfo has a row for each signal but is stored column after column: matrix, column,
    // interpolation, extrapolation. The first entries belong to time, whose row is 0 1 0 -1. One
    // signal of kind {2, 1} gives 0 1, 1 2, 0 2, -1 1.
    std::vector<int> matrix{0}, column{1}, interpolation{0}, extrapolation{-1};
    for (auto [i, e] : kinds) {
        matrix.push_back(1);
        column.push_back(2);
        interpolation.push_back(i);
        extrapolation.push_back(e);
    }
    for (const auto& part : {column, interpolation, extrapolation})
        matrix.insert(matrix.end(), part.begin(), part.end());
    traj->dataInfo = {"dataInfo", int(names.size()), 4, matrix};
    Doubles all = times;
    all.insert(all.end(), values.begin(), values.end());
    traj->data[0].nrow = int(times.size());
    traj->data[0].ncol = 2;
    if (type == MatrixType::realMatrix)
        traj->data[0].data = std::vector<float>(all.begin(), all.end());
    else
        traj->data[0].data = all;
    return traj;
}

// Evaluates the signals at one time, in the order of traj.eval. A -99 in the result shows a value
// that the evaluation did not set.
Doubles at(Atrajectory& traj, double time) {
    Doubles values(traj.eval->signals.size(), -99);
    EXPECT_EQ(atrajEvalDouble(traj, time, values.data()), 0) << amatMessageBuffer();
    return values;
}

TEST(Evaluation, ConvexSplines) {
    // The points form a line with corners at 1 and 2. Type 0 follows it, the others round the
    // corners, closer with a higher type: at 1 the 0 becomes 0.343 for type 1 and 0.189 for type
    // 4. In the middle of the side between the corners, at 1.5, all five meet the line.
    const struct {
        double time, values[5];
    } expected[] = {
        {0.5, {0, 0.071796769724, 0.029728867871, 0.014948696061, 0.008276292995}},
        {1, {0, 0.343145750508, 0.258317821271, 0.215566017878, 0.188757805638}},
        {1.5, {1, 1, 1, 1, 1}},
        {2, {2, 1.555555555556, 1.661814097681, 1.716629315785, 1.751338793751}},
        {3, {2, 1.922024586816, 1.968850889106, 1.984609483636, 1.991563923599}},
        {0, {0, 0, 0, 0, 0}},
        {6, {2, 2, 2, 2, 2}},
    };
    const std::vector<std::pair<int, int>> kinds{{0, 0}, {1, 0}, {2, 1}, {3, -1}, {4, 0}};
    for (MatrixType type : {MatrixType::doubleMatrix, MatrixType::realMatrix}) {
        const auto traj = signals({0, 1, 2, 4}, {0, 0, 2, 2}, kinds, type);
        ASSERT_EQ(atrajEvalInit(*traj, nullptr, 0), 0) << amatMessageBuffer();
        for (const auto& e : expected) {
            const Doubles values = at(*traj, e.time);
            EXPECT_EQ(values[0], std::min(e.time, 4.0));
            // Data of single precision are good for about seven digits, hence the wider tolerance.
            for (int i = 0; i < 5; i++)
                EXPECT_NEAR(values[i + 1], e.values[i], type == MatrixType::doubleMatrix ? 1e-12 : 2e-7)
                    << e.time;
        }
    }
}

TEST(Evaluation, ConvexSplinesOfUnevenSides) {
    const Doubles points{0, 3, -2, 0, 0};
    const std::vector<std::pair<int, int>> kinds{{1, 0}, {2, 0}, {3, 0}, {4, 0}};
    // 131072 is a power of two and the times are multiples of 1/1024, so the sums are exact and a
    // difference between the curves can come from the evaluation alone.
    const double late = 131'072;    // the same curves, far from zero
    Doubles times{0, 1. / 1024, 7, 7.5, 100};
    const auto early = signals(times, points, kinds, MatrixType::doubleMatrix);
    for (double& t : times) t += late;
    const auto shifted = signals(times, points, kinds, MatrixType::doubleMatrix);
    // The second one starts in the middle, at 50, yet is asked from its first point on; where no
    // jump occurs, the start time must not matter.
    ASSERT_EQ(atrajEvalInit(*early, nullptr, 0) + atrajEvalInit(*shifted, nullptr, late + 50), 0);

    for (int i = 0; i <= 100 * 1024; i += 5) {
        const Doubles a = at(*early, i / 1024.), b = at(*shifted, late + i / 1024.);
        for (int order = 1; order <= 4; order++) ASSERT_NEAR(a[order], b[order], 1e-9) << i;
    }
    // At a corner the curve lies inside of the polygon, closer with every order.
    const Doubles corner = at(*early, 7);
    EXPECT_GT(corner[1], corner[2]);
    EXPECT_GT(corner[2], corner[3]);
    EXPECT_GT(corner[3], corner[4]);
    EXPECT_GT(corner[4], -2);
}

TEST(Evaluation, OutsideOfTheData) {
    const auto traj =
        signals({0, 1, 3}, {0, 1, 5}, {{0, 1}, {2, 1}, {0, 0}, {0, -1}}, MatrixType::doubleMatrix);
    ASSERT_EQ(atrajEvalInit(*traj, nullptr, 2), 0);
    // At 6 the last side continues with slope 2: 5 + 3 * 2 = 11, for the curved signal as well;
    // the other two hold 5, and time stays at its last point 3. Below the data the first side with
    // slope 1 gives -2.
    EXPECT_EQ(at(*traj, 6), (Doubles{3, 11, 11, 5, 5}));
    EXPECT_EQ(at(*traj, -2), (Doubles{0, -2, -2, 0, 0}));
    int pending = -1;
    // Without a jump ahead the last abscissa is returned, and 0 in pending tells that no event
    // waits there.
    EXPECT_EQ(atrajNextEvent(*traj, pending), 3);
    EXPECT_EQ(pending, 0);
}

TEST(Evaluation, JumpsAreEvents) {
    const auto traj =
        signals({0, 1, 1, 2, 2, 2, 3}, {0, 0, 1, 1, 7, 5, 6}, {{0, 0}, {0, 1}}, MatrixType::doubleMatrix);
    // The time asked stays 1.5, so the values tell which stretch is in use. Behind the jump at 2
    // the stretch runs from 5 to 6: held it gives 5, continued backwards 5 - 0.5 = 4.5. The three
    // rows at 2 are one event, and the 7 in their middle belongs to no stretch.
    const struct {
        double start, next;
        int pending;
        Doubles values;    // at 1.5
    } steps[] = {{0, 1, 1, {0, 0}}, {1, 2, 1, {1, 1}}, {2, 3, 0, {5, 4.5}}};
    const auto check = [&](const auto& step) {
        int pending = -1;
        EXPECT_EQ(atrajNextEvent(*traj, pending), step.next);
        EXPECT_EQ(pending, step.pending);
        const Doubles values = at(*traj, 1.5);
        EXPECT_EQ((Doubles{values[1], values[2]}), step.values);
    };
    // One event after the other, or started behind them.
    ASSERT_EQ(atrajEvalInit(*traj, nullptr, 0), 0);
    for (const auto& step : steps) {
        check(step);
        atrajEventDone(*traj);
    }
    // The loop also called atrajEventDone in the last stretch, which must leave it there.
    check(steps[2]);
    for (const auto& step : steps) {
        ASSERT_EQ(atrajEvalInit(*traj, nullptr, step.start), 0);
        check(step);
    }
}

TEST(Evaluation, CloseNeighboursJumpInSinglePrecisionOnly) {
    for (MatrixType type : {MatrixType::realMatrix, MatrixType::doubleMatrix}) {
        // The nearest float to 1 + 1e-9 is 1, since floats there are about 1.2e-7 apart, so the
        // two rows become a jump. In double precision they stay a steep rise, and the end at 2
        // comes next.
        const auto traj = signals({0, 1, 1 + 1e-9, 2}, {0, 0, 1, 1}, {{0, 0}}, type);
        ASSERT_EQ(atrajEvalInit(*traj, nullptr, 0), 0);
        int pending = -1;
        EXPECT_EQ(atrajNextEvent(*traj, pending), type == MatrixType::realMatrix ? 1 : 2);
        EXPECT_EQ(pending, type == MatrixType::realMatrix);
    }
}

const std::string head = "#1\nchar Aclass(3,11)\nAtrajectory\n1.1\ninputs\n";

TEST(Evaluation, MatricesOfDifferentLength) {
    // The column -2 of u2 means column 2 with its sign changed. u1 lives in a shorter matrix that
    // ends at 1 and goes on by extrapolation, which gives 3 at time 3.
    store("dsu.txt", head + "char name(3,4)\ntime\nu1\nu2\nchar description(0,0)\n"
                            "int dataInfo(3,4)\n0 1 0 -1\n1 2 0 1\n2 -2 0 0\n"
                            "double data_1(2,2)\n0 0\n1 1\ndouble data_2(4,2)\n0 0\n2 0\n2 5\n4 5\n");
    const auto traj = atrajRead("dsu.txt", MatrixType::doubleMatrix);
    ASSERT_TRUE(traj) << amatMessageBuffer();
    const Names names{"u2", "u1"};
    ASSERT_EQ(atrajEvalInit(*traj, &names, 0), 0);
    EXPECT_EQ(at(*traj, 3), (Doubles{0, 3}));
    atrajEventDone(*traj);
    EXPECT_EQ(at(*traj, 3), (Doubles{-5, 3}));    // u1, long at its end, still goes on
}

TEST(Evaluation, UnknownNamesKeepTheirValues) {
    for (MatrixType type : {MatrixType::doubleMatrix, MatrixType::realMatrix}) {
        const auto traj = signals({0, 1}, {0.5, 0.5}, {{0, 0}}, type);
        const Names names{"other", "u1", "another"};
        // Unknown names give 1, with which evaluation still works, while 2 is returned for an
        // unusable trajectory or an empty list.
        ASSERT_EQ(atrajEvalInit(*traj, &names, 0), 1);
        EXPECT_EQ(amatMessageBuffer(), "   other\n   another\n");
        // 0.1 and 0.3 have no exact float, so they would change if the evaluation passed them
        // through single precision.
        Doubles values{0.1, 0, 0.3};
        ASSERT_EQ(atrajEvalDouble(*traj, 0, values.data()), 0);
        EXPECT_EQ(values, (Doubles{0.1, 0.5, 0.3}));
    }
    const auto traj = signals({0, 1}, {0, 0}, {{0, 0}}, MatrixType::doubleMatrix);
    const Names many = amatTextGen("a rather long name of an input ", 100);
    ASSERT_EQ(atrajEvalInit(*traj, &many, 0), 1);
    EXPECT_LT(amatMessageBuffer().size(), 1500u);
    EXPECT_EQ(amatMessageBuffer().back(), '\n');
}

TEST(Evaluation, Refusals) {
    const Names none;
    const auto traj = signals({0, 1}, {1, 1}, {{0, 0}, {5, 0}}, MatrixType::doubleMatrix);
    double values[3] = {7, 7, 7};
    EXPECT_EQ(atrajEvalDouble(*traj, 0.5, values), 1);
    EXPECT_EQ(amatMessageBuffer(), "Unexpected null-pointer");
    EXPECT_EQ(atrajEvalInit(*traj, &none, 0), 2);
    ASSERT_EQ(atrajEvalInit(*traj, nullptr, 0), 0);
    EXPECT_EQ(atrajEvalDouble(*traj, 0.5, values), 1);
    EXPECT_EQ(amatMessageBuffer(), "Interpolation type = 5 of signal \"u2\" is unknown.\n");
    // A failed evaluation clears the output, so neither the sevens nor half of a result remain.
    EXPECT_EQ(values[0] + values[1] + values[2], 0);
    EXPECT_EQ(atrajEvalRealAsDouble(*traj, 0.5, values), 1);
    EXPECT_EQ(amatMessageBuffer(), "Signal \"time\" has not type \"realMatrix\".\n");

    // As dataInfo is stored by columns, entries 3 to 5 are the column numbers of the three
    // signals, and entry 4 belongs to u1; the data have 2 columns.
    std::get<std::vector<int>>(traj->dataInfo.data)[4] = 3;
    EXPECT_EQ(atrajEvalInit(*traj, nullptr, 0), 2);
    EXPECT_EQ(amatMessageBuffer(),
              "Wrong argument traj->info of function atrajEvalInit\n(column (= 3) is out of range 1..2).\n");
    std::get<std::vector<int>>(traj->dataInfo.data)[3] = std::numeric_limits<int>::min();
    EXPECT_EQ(atrajEvalInit(*traj, nullptr, 0), 2);
    EXPECT_EQ(atrajEvalInit(*atrajNew(0, MatrixType::doubleMatrix), nullptr, 0), 2);
    EXPECT_EQ(amatMessageBuffer(), "Trajectory has no data.\n");
}

// A result as a run writes it: constants, then rows.
std::unique_ptr<Atrajectory> result(MatrixType type) {
    auto traj = atrajNew(2, type);
    traj->name = amatTextMatrix("name", {"Time", "x", "minus x", "g"});
    traj->descriptions = amatTextMatrix("description", {"Time in [s]", "position", "", "gravity"});
    // The rows begin with 0 1 for Time, 2 2 for x, 2 -2 for minus x and 1 2 for g. The constant g
    // lives in data_1, whose rows hold the first and the last time, 0 and 10; the other matrix
    // gets its rows while the run goes on.
    traj->dataInfo = {"dataInfo", 4, 4, std::vector<int>{0, 2, 2, 1, 1, 2, -2, 2, 0, 0, 0, 0, -1, -1, -1, 0}};
    traj->data[0].nrow = traj->data[0].ncol = traj->data[1].ncol = 2;
    if (type == MatrixType::realMatrix)
        traj->data[0].data = std::vector<float>{0, 10, 9.5, 9.5};
    else
        traj->data[0].data = Doubles{0, 10, 9.5, 9.5};
    return traj;
}

TEST(TrajectoryFile, ResultIsReadableWhileItGrows) {
    for (MatrixType type : {MatrixType::realMatrix, MatrixType::doubleMatrix})
        for (bool binary : {false, true}) {
            const auto written = result(type);
            AmatPutFile file;
            ASSERT_EQ(atrajPutOpen("dsres", *written, 1, binary, file), 0) << amatMessageBuffer();
            for (int i = 0; i < 3; i++) {
                const double row[] = {0.5 * i, 3.0 * i};
                const float single[] = {float(row[0]), float(row[1])};
                ASSERT_EQ(type == MatrixType::realMatrix ? amatPutRfloat(file, single)
                                                         : amatPutRdouble(file, row),
                          0);

                // The file is still open for writing here, so after each row it must be complete,
                // with a row count that fits.
                const auto read = atrajRead("dsres", MatrixType::doubleMatrix);
                ASSERT_TRUE(read) << amatMessageBuffer();
                ASSERT_EQ(atrajRowCount(*read), i + 1);
                Doubles values(4);
                ASSERT_EQ(atrajGetRowD(*read, i, values.data()), 0);
                EXPECT_EQ(values, (Doubles{row[0], row[1], -row[1], 9.5}));
            }
            // In a binary file the end time in data_1 can be replaced: marked as waiting, the 1 is
            // in the file after the close, and atrajLastAbscissa no longer finds the 10. A text
            // file keeps 10 although its last row is at 1.
            if (binary) {
                ASSERT_EQ(file.patch.state, FinalValuePatch::State::placed);
                file.patch.value = 1;
                file.patch.state = FinalValuePatch::State::waiting;
            }
            ASSERT_EQ(atrajPutClose(file, *written, 1), 0) << amatMessageBuffer();

            const auto read = atrajRead("dsres", MatrixType::realMatrix);
            ASSERT_TRUE(read) << amatMessageBuffer();
            EXPECT_EQ(read->data[0].type(), MatrixType::realMatrix);
            EXPECT_EQ(atrajLastAbscissa(*read), binary ? 1 : 10);
            EXPECT_EQ(atrajSignalCount(*read), 4);
            EXPECT_EQ(atrajSignalName(*read, 3), "g");
            EXPECT_EQ(atrajSignalDescription(*read, 1), "position");
            float x;
            EXPECT_EQ(atrajGetRowRsub(*read, 2, &x, 2, 3), 0);
            EXPECT_EQ(x, -6);
        }
}

TEST(TrajectoryFile, WithoutConstants) {
    const auto traj = result(MatrixType::doubleMatrix);
    traj->name = amatTextMatrix("name", {"Time", "x"});
    traj->descriptions = amatTextMatrix("description", {"", ""});
    traj->dataInfo = {"dataInfo", 2, 4, std::vector<int>{0, 2, 1, 2, 0, 0, -1, -1}};
    // The empty data_1 is accepted here, where no signal refers to it; the abscissa comes from
    // data_2.
    traj->data[0] = {"data_1", 0, 0, Doubles{}};
    traj->data[1] = {"data_2", 2, 2, Doubles{0, 1, 5, 6}};
    for (bool binary : {false, true}) {
        ASSERT_EQ(atrajWrite("dsres", *traj, binary), 0) << amatMessageBuffer();
        const auto read = atrajRead("dsres", MatrixType::doubleMatrix);
        ASSERT_TRUE(read) << amatMessageBuffer();
        EXPECT_EQ(atrajRowCount(*read), 2);
        ASSERT_EQ(atrajEvalInit(*read, nullptr, 0), 0) << amatMessageBuffer();
        EXPECT_EQ(at(*read, 0.5), (Doubles{0.5, 5.5}));
    }
}

TEST(TrajectoryFile, OlderLayouts) {
    // A bare matrix lends its own name as description and gets generated column names. The file of
    // version 1.0 calls its matrices names and data and has no dataInfo, and its signals come out
    // linear too: 0.5 lies halfway between the rows, giving 2 and 3.
    const struct {
        const char *text, *description;
        Names names;
    } cases[] = {
        {"#1\ndouble table(2,3)\n0 1 2\n1 3 4\n", "table", {"col_1", "col_2", "col_3"}},
        {"#1\nint table(2,3)\n0 1 2\n1 3 4\n", "table", {"col_1", "col_2", "col_3"}},
        {"#1\nchar Aclass(3,11)\nAtrajectory\n1.0\nold\nchar names(3,4)\ntime\na\nb\nfloat data(2,3)\n0 1 2\n1 3 4\n",
         "old",
         {"time", "a", "b"}},
    };
    for (const auto& c : cases) {
        store("dsu.txt", c.text);
        const auto traj = atrajRead("dsu.txt", MatrixType::doubleMatrix);
        ASSERT_TRUE(traj) << amatMessageBuffer();
        EXPECT_EQ(traj->description, c.description);
        const auto& names = std::get<std::vector<std::string_view>>(traj->name.data);
        EXPECT_EQ(Names(names.begin(), names.end()), c.names);
        ASSERT_EQ(atrajEvalInit(*traj, nullptr, 0), 0) << amatMessageBuffer();
        EXPECT_EQ(at(*traj, 0.5), (Doubles{0.5, 2, 3}));
    }
}

TEST(TrajectoryFile, Refusals) {
    const std::string names = head + "char name(3,4)\ntime\nu1\nu2\n",
                      described = names + "char description(0,0)\n";
    // Takes the dataInfo row of u2: matrix, column, interpolation, extrapolation.
    const auto info = [&](const std::string& row) {
        return described + "int dataInfo(3,4)\n0 1 0 -1\n1 2 0 0\n" + row;
    };
    const std::string data = "\ndouble data_1(2,3)\n0 1 2\n1 3 4\n";
    // A nan counts as a decrease, although comparing it with < gives false. The matrix number
    // 2000000000 must end with the missing text and not with memory set aside for so many
    // matrices.
    const struct {
        std::string text;
        const char* reason;
    } cases[] = {
        {"#1\ndouble u(2,1)\n0\n1\n", "must have at least\n2 columns."},
        {"#1\ndouble u(3,2)\n0 1\n2 1\n1 1\n", "its first column decreases:\nrow 2 = 2, row 3 = 1\n"},
        {"#1\ndouble u(2,2)\n0 1\nnan 1\n", "its first column decreases:\nrow 1 = 0, row 2 = nan\n"},
        {"#1\nchar u(2,2)\n0\n1\n", "should be of type \"integer\", \"real\" or \"double\""},
        {"#1\nchar Aclass(3,11)\nAtrajectory\n2.0\n\n",
         "because the version number (= 2.0) is not 1.0 or 1.1."},
        {"#1\nchar Aclass(3,11)\nAtrajectory\n1.0\n\nchar names(1,4)\ntime\n" + data,
         "Name of matrix is wrong"},
        {"#1\nchar Aclass(3,11)\nAtrajectory\n1.0\n\nchar names(1,4)\ntime\ndouble data(1,2)\n0 1\n",
         "number of rows is different to matrix \"name\" (= 1 rows)."},
        {head + "char name(1,4)\ntime\n", "matrix \"name\" does not have at least 2 rows."},
        {names + "char description(2,4)\ntime\nu1\n",
         "number of rows is different to matrix \"name\" (= 3 rows)."},
        {names + "int dataInfo(3,4)\n", "should be \"description\""},
        {described + "int dataInfo(3,3)\n", "column dimension = 4 required"},
        {info("0 3 0 0") + data, "because element (3,1) = 0, is not valid."},
        {info("1 3 5 0") + data,
         "because element dataInfo(3,3) = 5 (= interpolation method)\nmust be in the range 0..4."},
        {info("1 3 0 2") + data,
         "because element dataInfo(3,4) = 2 (= extrapolation method)\nhas to be in the range -1..1."},
        {info("1 9 0 0") + data, "element (3,1:2) = [1, 9] references a column of\nmatrix \"data_1(2,3)\""},
        {info("1 -2147483648 0 0") + data, "references a column"},
        {info("2000000000 3 0 0") + data, "End-of-File reached\n"},
        {info("1 3 0 0") + "\ndouble data_1(0,3)\n", "number of matrix elements is zero."},
    };
    for (const auto& c : cases) {
        store("dsu.txt", c.text);
        EXPECT_FALSE(atrajRead("dsu.txt", MatrixType::doubleMatrix)) << c.text;
        EXPECT_NE(amatMessageBuffer().find(c.reason), std::string::npos) << c.text << amatMessageBuffer();
    }
    EXPECT_FALSE(atrajRead("absent", MatrixType::doubleMatrix));
    EXPECT_EQ(amatMessageBuffer().find("Not possible to open file"), 0u);
}

TEST(TrajectoryFile, TheFirstSignalIsTheAbscissa) {
    // The matrix and column given for the first signal do not matter: column 1 of the data is read
    // as abscissa, even for column 7 or -2000000000.
    for (const char* row : {"0 1", "0 0", "0 -2000000000", "1 7"}) {
        store("dsu.txt", head + "char name(2,4)\ntime\nu\nchar description(0,0)\nint dataInfo(2,4)\n" + row +
                             " 0 -1\n1 2 0 0\ndouble data_1(2,2)\n3 5\n4 6\n");
        const auto traj = atrajRead("dsu.txt", MatrixType::doubleMatrix);
        ASSERT_TRUE(traj) << amatMessageBuffer();
        Doubles values(2);
        ASSERT_EQ(atrajGetRowD(*traj, 1, values.data()), 0);
        EXPECT_EQ(values, (Doubles{4, 6}));
    }
}

TEST(Trajectory, RowsOutOfRange) {
    const auto traj = signals({0, 1}, {1, 2}, {{0, 0}}, MatrixType::doubleMatrix);
    // Rows and signals count from 0, with the upper signal index excluded. With 2 signals, 0 to 2
    // would be fine and 0 to 3 is not; with 2 rows, the last valid index is 1.
    const struct {
        int row, first, last;
        const char* text;
    } cases[] = {
        {0, 1, 0, "Index to atrajGetRow{D,R}sub 1..0 is must be increasing.\n"},
        {0, 0, 3, "Index to atrajGetRow{D,R}sub 0..3 is not in range 0..2.\n"},
        {2, 0, 1, "irow=2 of atrajGetRow is not in range 0..2.\n"},
    };
    double value;
    for (const auto& c : cases) {
        EXPECT_EQ(atrajGetRowDsub(*traj, c.row, &value, c.first, c.last), 1);
        EXPECT_EQ(amatMessageBuffer(), c.text);
    }
    EXPECT_EQ(atrajRowCount(*atrajNew(3, MatrixType::doubleMatrix)), -1);
    EXPECT_EQ(amatMessageBuffer(), "Function atrajGetRow requires traj.nData=1 or 2 and not =3.\n");
}

}    // namespace
