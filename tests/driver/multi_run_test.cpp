/*
 * Checks series of runs whose values come from a table. Series writes the table and the list of
 * reported names to files; each call of next() has multiRunOpen() put the values of one more run
 * into input and say whether a run is ready, the table is at its end or something failed. After a
 * run multiRunWriteRow() adds a row to the output. The open files stay in MultiRunFiles between
 * calls, so reading goes on where the last call stopped.
 */
#include "driver/multi_run.h"
#include "dsmodel/component_vectors.h"
#include "matrixfile/fixtures.h"
#include "models/models.h"
#include "simulation/run_input.h"
#include "simulation/run_of_model.h"
#include <fcntl.h>
#include <gtest/gtest.h>
#include <unistd.h>

namespace {

struct Series : RunOfModel {
    SimInput input = simInputFromInstance();
    MultiRunFiles files;

    explicit Series(const ModelDescription& model = pendulumModel()) : RunOfModel(model) {}
    NextRun next(const std::string& table, const std::string& reports = "", const std::string& out = "out") {
        // Once the output is open the files are not written again. Later calls may therefore pass
        // the same table or an empty one; neither has any effect.
        if (!files.out) {
            store("in", table);
            store("header", reports);
        }
        return multiRunOpen(out, "in", "header", input, files);
    }
    double value(const char* name) { return find(input, name).value; }
};

}    // namespace

TEST(SeriesOfRuns, TakesNumbersFromAnyLine) {
    Series series;
    // Four columns, whose values run on across line ends. The first run takes 1, 2.9, 0 and 9; the
    // second begins with the 2 behind that 9 and takes 2, -2.9, 0 and 1e1. The value for linearize
    // loses its fraction: 2.9 becomes 2 and -2.9 becomes -2.
    const std::string table = "\"rod.length\"; linearize: no_such,g\r\n\r\n1;2.9,0\r\n9 2\n-2.9\n\n0;;1e1";
    ASSERT_EQ(series.next(table), NextRun::ready);
    EXPECT_TRUE(series.says("Ignoring unknown parameter for multi-simulation\n  no_such\n"));
    EXPECT_TRUE(series.files.hasLinearize);
    EXPECT_EQ(series.value("rod.length"), 1);
    EXPECT_EQ(series.value("g"), 9);
    EXPECT_EQ(series.files.linearizeValue, 2);
    EXPECT_FALSE(series.says("begins within a line"));

    ASSERT_EQ(series.next(table), NextRun::ready);
    EXPECT_EQ(series.value("rod.length"), 2);
    EXPECT_EQ(series.value("g"), 10);
    EXPECT_EQ(series.files.linearizeValue, -2);
    EXPECT_TRUE(series.says("Run 2 of the multi-simulation: it begins within a line."));
    EXPECT_EQ(series.next(table), NextRun::none);
}

TEST(SeriesOfRuns, SaysWhereALineEndsTooEarly) {
    Series series;
    // Values that are missing in a line are taken from the next ones: the first run uses up 5, 6
    // and 7 from three lines, and the second begins with 8.
    ASSERT_EQ(series.next("g;rod.length;no\n5;;\n6;;\n7;;\n8;9;10\n"), NextRun::ready);
    const std::string text = ": its line lacks a value. That of \"rod.length\" comes";
    EXPECT_TRUE(series.says("Run 1 of the multi-simulation" + text)) << series.messages;
    series.messages.clear();
    ASSERT_EQ(series.next(""), NextRun::ready);
    EXPECT_EQ(series.value("g"), 8);
    EXPECT_FALSE(series.says(text));
}

// As spreadsheets write them.
TEST(SeriesOfRuns, HasNothingToSayOfWholeLines) {
    // Separators at the end of a line, lines of separators alone, empty lines, a bare carriage
    // return and doubled separators must all give the runs 5, 6 and 7, 8, with no further message.
    for (const std::string table :
         {"g;rod.length;\r\n5;6;\r\n7;8;\r\n;;\r\n;;\r\n", "g,rod.length\r5,6\r7,8\r",
          "g\trod.length\n\n5\t6\n\t\n 7\t8\n;", "g;;rod.length\n5;;6\n;;\n7;;8"}) {
        Series series;
        for (const double first : {5, 7}) {
            ASSERT_EQ(series.next(table), NextRun::ready) << table;
            EXPECT_EQ(series.value("g"), first) << table;
            EXPECT_EQ(series.value("rod.length"), first + 1) << table;
        }
        EXPECT_EQ(series.next(table), NextRun::none) << table;
        EXPECT_EQ(series.messages, "Files opened\n") << table;
    }
}

namespace {

// A small model with the sorts of variables a table may name: a parameter, a computed value, a
// constant, a discrete one, and states with and without a start value. Members are initialized in
// the order they stand in, so vectors is built after the variables.
struct Wagon {
    Declarations declarations;
    Real mass{"mass", "Mass [kg]", parameter(1)};
    Real total{"total", "Mass with its load [kg]"};
    Real radius{"radius", "Radius of the wheels [m]", constant(0.5)};
    Boolean brakes{"brakes", "=true while it brakes", discrete(Change::state)};
    RealWithDer s{"s", "Way [m]", state(0)};
    RealWithDer w{"w", "Speed of the wheels [rad/s]", state()};
    ComponentVectors vectors{declarations};
};
Wagon& wagon() {
    // Built at the first call and then kept, so that the description and the test speak of the
    // same object.
    static Wagon wagon;
    return wagon;
}

}    // namespace

TEST(SeriesOfRuns, IgnoresWhatTheModelComputes) {
    // The state w has no start value and is ignored while the states are fixed, but taken when
    // they are desired. When continuing, nothing is ignored, not even what is computed.
    const struct {
        int kind;    // of the states
        std::vector<std::string> ignored;
    } cases[] = {{InitialKind::fixed, {"total", "brakes", "der(s)", "w"}},
                 {InitialKind::desired, {"total", "brakes", "der(s)"}},
                 {InitialKind::continuing, {}}};
    for (const auto& [kind, ignored] : cases) {
        Series series(describe<wagon>(nullptr, {}));
        for (InitialVariable& v : series.input.entries)
            if (v.category == Category::state) v.kind = int8_t(kind);
        // The table has names but no values, so the messages about names come and then no run.
        ASSERT_EQ(series.next("mass total radius brakes s der(s) w\n"), NextRun::none);
        std::string expected = "Files opened\n";
        for (const std::string& name : ignored)
            expected += "Ignoring computed value for multi-simulation\n  " + name + '\n';
        EXPECT_EQ(series.messages, expected);
    }
}

TEST(SeriesOfRuns, SkipsTheMarkOfSpreadsheets) {
    Series series;
    const std::string mark = "\xef\xbb\xbf";
    ASSERT_EQ(series.next(mark + "\"g\" rod.length\n5 6", mark + "\"a, b\" time"), NextRun::ready);
    EXPECT_EQ(series.value("g"), 5);
    EXPECT_EQ(content("out"), "\"a, b\";time\n");

    Series other;
    // Just two of the three bytes of the mark are here, so they remain part of the name.
    ASSERT_EQ(other.next("g\n5", "\xef\xbb! time", "other"), NextRun::ready);
    EXPECT_EQ(content("other"), "\xef\xbb!;time\n");
}

TEST(SeriesOfRuns, RefusesWhatIsNoTable) {
    // 898 characters are the longest name that is accepted; one more is refused, both in the table
    // and among the reports.
    const std::string longest(898, 'x');
    // runs counts how often a run was ready before the end came. A bad value thus stops the series
    // at its own run, while the runs before it still take place. A quote that is not closed counts
    // as a name that is too long, and a table of unknown names still gives its runs.
    const struct {
        std::string table, reports;
        int runs;
        NextRun end;
        const char* message;
    } cases[] = {
        {"", "", 0, NextRun::failed, "The file \"in\" names no variables."},
        {"g", "", 0, NextRun::none, "Files opened\n"},
        {"g\n1\nabc", "", 1, NextRun::failed,
         "Run 2 of the multi-simulation: the value of \"g\" is \"abc\", which is no number."},
        {"g\n1;\n;2", "", 1, NextRun::failed, "Run 2 of the multi-simulation: the value of \"g\" is \"\""},
        {"g rod.length\n1 2 3\n", "", 1, NextRun::failed,
         "Run 2 of the multi-simulation: the table ends before the value of \"rod.length\"."},
        {longest + "\n1", longest, 1, NextRun::none, "Ignoring unknown"},
        {longest + "x\n1", "", 0, NextRun::nameTooLong, "Too long variable name for multi-simulation\n"},
        {"g\n1", longest + "x", 0, NextRun::nameTooLong, "Too long variable name for multi-simulation\n"},
        {"\"g\n1", "", 0, NextRun::nameTooLong, "Too long variable name for multi-simulation\n"},
        {"g g g g g g g g g\n1 2 3 4 5 6 7 8 9", "", 1, NextRun::none, ""},
        {"rod.material\n1", "", 1, NextRun::none, "Ignoring unknown"}};
    for (const auto& c : cases) {
        Series series;
        NextRun result;
        int runs = 0;
        while ((result = series.next(c.table, c.reports)) == NextRun::ready) runs++;
        EXPECT_EQ(result, c.end) << c.table;
        EXPECT_EQ(runs, c.runs) << c.table;
        EXPECT_TRUE(series.says(c.message)) << series.messages;
    }
}

TEST(SeriesOfRuns, NamesTheFileThatCannotBeOpened) {
    // The first path lies in a directory that does not exist; the second asks for descriptor 77,
    // which is not open.
    for (const std::string path : {"no/out", "#77"}) {
        Series series;
        EXPECT_EQ(series.next("g\n1", "", path), NextRun::failed);
        EXPECT_TRUE(series.says("Not possible to open file \"" + path + "\": ")) << series.messages;
    }
}

TEST(SeriesOfRuns, ReportsWhatTheHeaderNames) {
    Series series;
    const std::string table = "g\n5 6";
    // Just the first line names reports. Names the model does not know, such as "a, b", stay as
    // columns and get 0.
    ASSERT_EQ(series.next(table, "time \"a, b\",rod.phi;g terminal rod.der(phi)\nunread"), NextRun::ready);
    SignalRow& row = series.run.row;
    row.time() = 0.5;
    row.X()[0] = 0.1;
    row.XD()[0] = -2;
    blockVectors().DP[0] = 5;
    // The first row holds the values set above, with g from DP and 1 for terminal. The second
    // call, with false twice, keeps the time and writes 0 for the rest.
    EXPECT_EQ(multiRunWriteRow(series.files, true, true), 0);
    EXPECT_TRUE(series.says("Completed one simulation.\n"));
    EXPECT_EQ(multiRunWriteRow(series.files, false, false), 0);
    EXPECT_EQ(content("out"), "time;\"a, b\";rod.phi;g;terminal;rod.der(phi)\n"
                              "0.5;0;0.10000000000000001;5;1;-2\n"
                              "0.5;0;0;0;0;0\n");
}

TEST(SeriesOfRuns, NamesTheFileThatCannotBeRead) {
    for (const char* header : {"in", "."}) {
        Series series;
        store("in", "g\n1");
        // One of the two files is the directory ".", which cannot be read; the message must name
        // it whichever it is.
        const char* const table = *header == '.' ? "in" : ".";
        EXPECT_EQ(multiRunOpen("out", table, header, series.input, series.files), NextRun::failed);
        EXPECT_TRUE(series.says("Not possible to read file \".\": ")) << series.messages;
    }
}

// Whatever the one before has made of them.
TEST(SeriesOfRuns, BeginsEachRunWithTheSameValues) {
    Series series(inputsModel);
    // The table names just an unknown variable, so none of these values comes from it. Each must
    // be back at 3 in every run.
    for (InitialVariable& v : series.input.entries) v.value = 3, v.kind = InitialKind::desired;
    for (int run = 0; run < 3; run++) {
        ASSERT_EQ(series.next("no\n1 2 3"), NextRun::ready);
        for (InitialVariable& v : series.input.entries) {
            // Checks the value and spoils it in one go, so that the next run has something to
            // restore.
            EXPECT_EQ(std::exchange(v.value, 4), 3);
            EXPECT_EQ(std::exchange(v.kind, InitialKind::fixed), InitialKind::desired);    // as `-n` does
        }
    }
}

TEST(SeriesOfRuns, UsesOpenDescriptors) {
    Series series;
    const int out = open("elsewhere", O_CREAT | O_RDWR, 0666);
    ASSERT_EQ(series.next("g\n1", "time", "#" + std::to_string(out)), NextRun::ready);
    // Closes the output of the series, which writes out the header line. The test's own descriptor
    // must survive this, and what it writes follows the header.
    series.files = {};
    EXPECT_EQ(write(out, "open", 4), 4);
    EXPECT_EQ(content("elsewhere"), "time\nopen");
    close(out);
}
