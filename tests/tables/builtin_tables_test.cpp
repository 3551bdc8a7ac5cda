#include "dsmodel/evaluate.h"
#include "matrixfile/fixtures.h"
#include "matrixfile/put.h"
#include "solvers/captured_messages.h"
#include "tables/builtin_interpolation.h"
#include "tables/builtin_tables.h"
#include "tables/table_values.h"
#include <cmath>

namespace {

enum { linear, spline };
enum { time, oneInput, twoInputs };

class BuiltinTables : public testing::Test {
    void SetUp() override { qarTableFreeFiles(); }
};
double table(int nipo, int nipoType, int columns, std::vector<double> values, int colWise = 0) {
    return qarTableInit(nipo, nipoType, "NoName", "", values.data(), int(values.size()) / columns, columns,
                        colWise);
}
const std::vector<double> points{0, 0, 1, 0, 2, 1, 4, 5, 5, 5, 6, 2};

TEST_F(BuiltinTables, OneInput) {
    const double lines = table(oneInput, linear, 2, points), smooth = table(oneInput, spline, 2, points);
    const double byColumns = table(oneInput, spline, 2, {0, 1, 2, 4, 5, 6, 0, 0, 1, 5, 5, 2}, 1);
    const double straight = table(oneInput, spline, 2, {0, 0, 1, 3});
    const struct {
        double ID, u, value, slope;
    } cases[] = {
        {lines, 1.5, 0.5, 1},
        {lines, 8, -4, -3},
        {lines, -1, 0, 0},
        {smooth, 1.5, 19 / 48., 25 / 24.},
        {byColumns, 1.5, 19 / 48., 25 / 24.},
        {straight, 5, 15, 3},
        {straight, -5, -15, 3},
    };
    for (const auto& c : cases) {
        EXPECT_NEAR(qarTable1DValue(c.ID, 2, c.u), c.value, 1e-12) << c.u;
        EXPECT_NEAR(qarTable1DDer(c.ID, 2, c.u, 2), 2 * c.slope, 1e-12) << c.u;
    }
    EXPECT_EQ(qarTable1DDer2(lines, 2, 1.5, 7, 2), 2);
    EXPECT_EQ(qarTable1DValue(table(oneInput, spline, 2, {3, 4}), 2, 99), 4);
    for (size_t i = 0; i < points.size(); i += 2)
        EXPECT_NEAR(qarTable1DValue(smooth, 2, points[i]), points[i + 1], 1e-14);

    // With the input u = t^2 + 1, also where the spline goes on outside
    for (double offset : {1., -2., 5.5}) {
        const auto value = [&](double t) { return qarTable1DValue(smooth, 2, t * t + offset); };
        const double t = 0.8, h = 1e-3, u = t * t + offset;
        EXPECT_NEAR(qarTable1DDer2(smooth, 2, u, 2 * t, 2),
                    (value(t + h) - 2 * value(t) + value(t - h)) / (h * h), 1e-4);
        const double third =
            (value(t + 2 * h) - 2 * value(t + h) + 2 * value(t - h) - value(t - 2 * h)) / (2 * h * h * h);
        EXPECT_NEAR(qarTable1DDer3(smooth, 2, u, 2 * t, 2, 0), third, 1e-3);
    }
}

// Beyond its ends a spline takes up the slope and follows the secants there: those of u^2 change by 2.
TEST_F(BuiltinTables, SplinesGoOnOutside) {
    const double square = table(oneInput, spline, 2, {0, 0, 1, 1, 2, 4, 3, 9, 4, 16});
    for (double u : {-1., -0.5, 4.5, 5.}) EXPECT_NEAR(qarTable1DValue(square, 2, u), u * u, 1e-12) << u;
}

TEST_F(BuiltinTables, TwoInputs) {
    const std::vector<double> product{0, 1, 2, 4, 1, 1, 2, 4, 3, 3, 6, 12, 4, 4, 8, 16};
    for (int type : {linear, spline}) {
        const double ID = table(twoInputs, type, 4, product);
        EXPECT_NEAR(qarTable2DValue(ID, 2.5, 5), 12.5, 1e-12);
        EXPECT_NEAR(qarTable2DDer(ID, 2.5, 3, 1, 2), 8, 1e-12);
        EXPECT_NEAR(qarTable2DDer2(ID, 2.5, 3, 1, 2, 10, 100), 4 + 30 + 250, 1e-12);
    }
    // z = f(u1), so that the second derivative is that of the curve
    std::vector<double> values{0, 1, 2, 3};
    for (size_t i = 0; i < points.size(); i += 2)
        values.insert(values.end(), {points[i], points[i + 1], points[i + 1], points[i + 1]});
    const double surface = table(twoInputs, spline, 4, values), curve = table(oneInput, spline, 2, points);
    EXPECT_NEAR(qarTable2DDer2(surface, 3.3, 1.5, 2, 5, 3, 7), qarTable1DDer2(curve, 2, 3.3, 2, 3), 1e-12);

    EXPECT_EQ(qarTable2DValue(table(twoInputs, spline, 2, {0, 1, 1, 7}), 9, 9), 7);
    const double row = table(twoInputs, linear, 3, {0, 1, 2, 5, 3, 4});
    EXPECT_EQ(qarTable2DValue(row, 99, 1.5), 3.5);
    EXPECT_EQ(qarTable2DDer2(row, 99, 1.5, 1, 1, 1, 2), 2);
    const double smoothRow = table(twoInputs, spline, 3, {0, 1, 2, 5, 3, 4});
    EXPECT_EQ(errorOf([&] { qarTable2DValue(smoothRow, 5, 1); }), "Number of x values <= 1");
}

TEST_F(BuiltinTables, WrongTables) {
    const auto init = [](double nipo, double type, const char* name, const char* file, int columns,
                         std::vector<double> values) {
        return errorOf([&] {
            qarTableInit(nipo, type, name, file, values.data(), int(values.size()) / columns, columns, 0);
        });
    };
    EXPECT_EQ(init(-0.6, 0, "", "", 2, {0, 0}),
              "Argument 1 (nipo=-1) of function \"qarTableInit\"\nhas to be 0 (time-interpolation), 1 "
              "(1D-interpolation)\nor 2 (2D-interpolation).\n");
    EXPECT_EQ(init(0, 1.5, "", "", 2, {0, 0}),
              "Argument 1 (nipoType=2) of function \"qarTableInit\"\nhas to be 0 (linear), or 1 (spline)\n");
    EXPECT_EQ(
        init(0, 0, " ", "f", 2, {0, 0}),
        "The file name for a table (= \"f\") is defined,\nbut not the corresponding table name (tableName).\n");
    EXPECT_EQ(amatMessageBuffer().substr(0, 13), "The file name");
    EXPECT_EQ(init(1, 0, "TestTable_3", "", 2, {0, 0}),
              "1D-interpolation required for 2D-table \"TestTable_3\"\n");
    EXPECT_EQ(init(2.4, 0, "", "", 2, {0, 0}),
              "Table matrix \"NoName(1,2)\" does not have appropriate\ndimensions for 2D interpolation.\n");
    EXPECT_EQ(
        init(1, 0, "", "", 2, {0, 0, 1, 0, 1, 0, 2, 0}),
        "The values of the first column of table \"NoName(4,2)\" are\nNOT STRICT monotonically increasing "
        "because\n   NoName(2,1) (=  1.000000000000000e+00) >=\n   NoName(3,1) (=  1.000000000000000e+00).\n");
    EXPECT_EQ(
        init(2, 0, "", "", 3, {0, 2, 1, 1, 0, 0}),
        "The values of the first row of table \"NoName(2,3)\" are\nNOT STRICT monotonically increasing "
        "because\n   NoName(1,2) (=  2.000000000000000e+00) >=\n   NoName(1,3) (=  1.000000000000000e+00).\n");
    EXPECT_EQ(errorOf([] { qarTable1DValue(0, 2, 0); }), "ID (= 0) of a table is not in the range 0 .. 0\n");

    const double ID = table(oneInput, linear, 2, points);
    EXPECT_EQ(
        errorOf([&] { qarTable1DDer2(ID, 1, 0, 0, 0); }),
        "DerDer: Table \"NoName(6,2)\" is used for 1D-interpolation\nin column 1, which is out of range.\n");
    EXPECT_EQ(
        errorOf([&] { qarTable2DValue(ID, 1, 0); }),
        "Table \"NoName(6,2)\" is not defined for 2D-interpolation\n(table defined for 1D-interpolation).\n");
    while (table(oneInput, linear, 2, {0, 0}) < 799) {
    }
    EXPECT_EQ(init(1, 0, "", "", 2, {0, 0}),
              "The maximum number of tables (= 800) is reached.\nNo more table memory is available\n");
    qarTableResetCount();
    EXPECT_EQ(table(oneInput, linear, 2, {0, 0}), 0);
    EXPECT_EQ(qarTableTimeMax(7), 0);
    EXPECT_EQ(amatMessageBuffer(), "ID (= 7) of a table is not in the range 0 .. 0\n");
}

TEST_F(BuiltinTables, FilesAndList) {
    store("f.txt", "#1\ndouble a(2,2)\n0 1\n1 3\nfloat b(1,2)\n0 1\ndouble c(2,3)\n0 1 2\n1 5 9\n");
    const CapturedMessages messages;
    const auto init = [](const char* name, const char* file) {
        return qarTableInit(1, 0, name, file, nullptr, 0, 0, 0);
    };
    EXPECT_EQ(qarTable1DValue(init("a", "f.txt"), 2, 0.5), 2);
    std::remove("f.txt");
    EXPECT_EQ(qarTable1DValue(init("c", "f.txt"), 3, 0.5), 5.5);
    EXPECT_EQ(errorOf([&] { init("b", "f.txt"); }), "Table matrix \"b\" has not the required datatype\n");
    EXPECT_EQ(errorOf([&] { init("d", "f.txt"); }), "Matrix \"d\" not found on file \"f.txt\".\n");
    init("TestTable_2", "NoName");
    EXPECT_EQ(messages.text.find("loading"), messages.text.rfind("loading"));

    const CapturedMessages list;
    qarTableList();
    EXPECT_EQ(list.text, " file name  table\n"
                         " ________________\n"
                         " f.txt      a          (2,2)\n"
                         " f.txt      c          (2,3)\n"
                         " NoName     TestTable_2(4,3)\n \n");
    qarTableFreeFiles();
    EXPECT_NE(errorOf([&] { init("a", "f.txt"); }), "");
}

// Tables over time in a model that runs

struct Call {
    Duser DUSER{.nextTimeEvent = 1e100};
    Iuser IUSER;
    ModelInstance instance;
    ModelCallArguments call{.DUSER = &DUSER, .IUSER = &IUSER, .instance = instance};
    RunningCall running{call};

    // The value at an event. It leaves the time of the next one.
    double atEvent(double time, auto value) {
        instance.eventModeWord = 1;
        instance.modelTime = time;
        DUSER.nextTimeEvent = 1e100;
        const double result = value(time);
        instance.eventModeWord = 0;
        return result;
    }
    double next() const { return DUSER.nextTimeEvent; }
};

TEST_F(BuiltinTables, TimeWithStartAndEnd) {
    const std::vector<double> data{1, 1, 2, 2, 2, 5, 3, 6};
    struct Step {
        double event, value, next, before;    // the value at the event, and that just before the next one
    };
    const double never = 1e100;
    const struct {
        int type, extrapolation;
        double startTime;
        std::vector<Step> steps;
    } cases[] = {
        {linear, 0, 1, {{0, 0, 1, 0}, {1, 1, 2, 1}, {2, 1, 3, 2}, {3, 5, 4, 6}, {4, 6, never, 6}}},
        {spline, 0, 1, {{0, 0, 1, 0}, {1, 1, 2, 1}, {2, 1, 3, 2}, {3, 5, 4, 6}, {4, 6, never, 6}}},
        {linear, 1, 0, {{0, 0, 2, 2}, {2, 5, 3, 6}, {3, 6, never, 7}}},
        {linear, 2, 0, {{0, 5, 1, 6}, {1, 1, 2, 2}, {2, 5, 3, 6}, {3, 1, 4, 2}, {1001, 1, 1002, 2}}},
    };
    for (const auto& c : cases) {
        Call model;
        const int ID =
            qarTableTimeInitExtrap(0, c.startTime, c.type, c.extrapolation, "", "", data.data(), 4, 2, 0);
        EXPECT_EQ(model.next(), c.steps[0].next) << c.extrapolation;
        for (const Step& step : c.steps) {
            const auto value = [&](double t) { return qarTableTimeValueExtrap(ID, 2, t); };
            EXPECT_NEAR(model.atEvent(step.event, value), step.value, 1e-12)
                << c.extrapolation << " " << step.event;
            EXPECT_EQ(model.next(), step.next) << c.extrapolation << " " << step.event;
            EXPECT_NEAR(value(step.next < never ? step.next : step.event + 1), step.before, 1e-12)
                << c.extrapolation << " " << step.event;
        }
    }
    EXPECT_EQ(
        errorOf([&] { qarTableTimeInitExtrap(0, 0, 0, 3, "", "", data.data(), 4, 2, 0); }),
        "Extrapolation argument for table \"NoName(4,2)\"\nis 3, which is wrong (should be 0, 1 or 2).\n");
    EXPECT_EQ(qarTableTimeMin(0), 1);
    EXPECT_EQ(qarTableTimeMax(0), 3);
}

// The last event must not ask for itself again.
TEST_F(BuiltinTables, TimeThatEndsAtZero) {
    const std::vector<double> data{-1, 3, 0, 5};
    for (int extrapolation : {0, 1}) {
        Call model;
        const int ID = qarTableTimeInitExtrap(0, 2, linear, extrapolation, "", "", data.data(), 2, 2, 0);
        EXPECT_EQ(model.next(), 2);
        EXPECT_EQ(model.atEvent(2, [&](double t) { return qarTableTimeValueExtrap(ID, 2, t); }), 5);
        EXPECT_EQ(model.next(), 1e100);
    }
}

TEST_F(BuiltinTables, PlainTime) {
    Call model;
    const std::vector<double> data{0, 0, 1, 1, 1, 5, 2, 6, 3, 9};
    const double ID = qarTableTimeInit(0.5, linear, "", "", data.data(), 5, 2, 0);
    EXPECT_EQ(model.next(), 1);
    EXPECT_EQ(qarTableTimeValue(ID, 2, 1.25, 0), 1.25);    // the curve before the event
    const auto value = [&](double t) { return qarTableTimeValue(ID, 2, t, 1); };
    EXPECT_EQ(model.atEvent(1, value), 5);
    EXPECT_EQ(model.next(), 2);
    EXPECT_EQ(model.atEvent(2, value), 6);
    EXPECT_EQ(model.next(), 1e100);
    EXPECT_EQ(qarTableTimeValue(ID, 2, 4, 0), 12);
    EXPECT_EQ(errorOf([&] { qarTableTimeValue(ID, 3, 4, 0); }),
              "Table \"NoName(5,2)\" is used for time-interpolation\nin column 3, which is out of range.\n");
}

}    // namespace
