/*
 * Writes experiments to text and binary files, reads them back and compares settings and
 * variables. A model that was set up fills a SimInput, dsinWrite or dsinWriteOld puts it into a
 * file, and aqarvionRead brings it back. Reading into an input that already has a model's
 * variables finds them by name and reports names it cannot place; reading into an empty one takes
 * the variables as the file lists them. Files put together by hand cover the older versions and
 * the refusals. Reading and writing return 0 on success, and error texts are found in
 * amatMessageBuffer.
 */
#include "dsblock/model_under_test.h"
#include "experiment/sim_input.h"
#include "matrixfile/fixtures.h"
#include "simulation/run_input.h"
#include "text_memory.h"
#include <algorithm>
#include <gtest/gtest.h>
#include <numeric>

namespace {

// The experiment of a model that was just set up.
struct Experiment : ModelUnderTest {
    // The model must be set up before its variables can be copied from the instance.
    explicit Experiment(const ModelDescription& model) : ModelUnderTest(model) {
        EXPECT_EQ(setUp(), 0);
        input = simInputFromInstance();
    }
    int read(const std::string& file) {
        store("dsin.txt", file);
        return aqarvionRead("dsin.txt", input);
    }
    // The name must be one of the model's. For any other, find gives the end and the index lies
    // behind the last entry. Names and entries belong together by position.
    InitialVariable& operator[](const char* name) {
        return input.entries[std::ranges::find(input.names, name) - input.names.begin()];
    }
    SimInput input;
};

// Each variable with kind, weight, value, limits, category, flags and description.
std::string described(const SimInput& input) {
    std::string text;
    for (size_t i = 0; i < input.entries.size(); i++) {
        const InitialVariable& v = input.entries[i];
        char numbers[200];
        // Seventeen digits tell any two doubles apart, so equal texts mean equal values. The
        // nominal value is left out; tests that need it look at it themselves.
        std::snprintf(numbers, sizeof numbers, " %d %g %.17g %g %g %d %d ", v.kind, v.weight, v.value, v.min,
                      v.max, v.category, v.flags);
        text += std::string(input.names[i]) + numbers;
        if (!input.descriptions.empty()) text += input.descriptions[i];
        text += '\n';
    }
    return text;
}

// Shortens each run of blanks to one, so that expected texts do not depend on the width of
// columns. A blank at the start of a row remains, and line ends are kept.
std::string withSingleBlanks(const std::string& text) {
    std::string result;
    for (const char c : text)
        if (c != ' ' || !result.ends_with(' ')) result += c;
    return result;
}
// A matrix of a text file
std::string matrix(const std::string& file, const std::string& declaration) {
    const size_t start = file.find(declaration);
    if (start == std::string::npos) return "missing";
    // A matrix ends at the next empty line. If none follows, substr cuts the count off at the end
    // of the file.
    return withSingleBlanks(file.substr(start, file.find("\n\n", start) - start));
}

std::string fileOf(const std::string& version, const std::string& matrices) {
    // Aclass has three rows: the name, the version and an empty one. That is why two line ends
    // follow the version.
    return "#1\nchar Aclass(3,8)\nAqarvion\n" + version + "\n\n" + matrices;
}
// A matrix of one column with successive numbers. Starting at 1, each value is the number of its
// row, which shows where a reader puts it.
std::string column(const std::string& declaration, int first, int count) {
    std::string text = declaration + '(' + std::to_string(count) + ",1)\n";
    for (int i = 0; i < count; i++) text += std::to_string(first + i) + '\n';
    return text;
}

}    // namespace

TEST(ExperimentFile, Ball) {
    Experiment ball(ballModel);
    ASSERT_EQ(dsinWrite("dsin.txt", false, ball.input, "A ball"), 0);
    ASSERT_EQ(dsinWrite("dsin.mat", true, ball.input, "A ball"), 0);
    EXPECT_EQ(matrix(content("dsin.txt"), "double initialValue"),
              "double initialValue(11,6)\n"
              " -1 9.8100000000000005E+00 0 0 1 280 # g\n"
              " -1 8.0000000000000004E-01 0 1 1 280 # e\n"
              " -1 0 0 0 1 282 # bounces\n"
              " -1 1 0 0 2 272 # h\n"
              " 0 0 0 0 3 256 # der(h)\n"
              " -1 0 0 0 2 272 # v\n"
              " 0 0 0 0 3 256 # der(v)\n"
              " 0 0 0 0 6 256 # energy\n"
              " 0 2.5000000000000000E-01 0 0 6 256 # mass\n"
              " 0 0 0 0 6 258 # count\n"
              " 0 0 0 0 4 260 # height");
    for (const char* path : {"dsin.txt", "dsin.mat"}) {
        // A fresh input has no model to lean on, so kinds, categories, flags and descriptions must
        // all come from the file.
        SimInput read;
        ASSERT_EQ(aqarvionRead(path, read), 0) << amatMessageBuffer();
        EXPECT_EQ(described(read), described(ball.input));
    }
}

TEST(ExperimentFile, EverySettingComesBack) {
    // Each one has a value of its own.
    SimInput input;
    input.experiment = {.1, .2, .3, 4, .5, .6, 7};
    input.method = {1,  2,  3,  4,  5,  6,  7,  8,  9,  10,  11,  12,  13, 14,
                    15, 16, .1, .2, .3, .4, .5, 22, .6, -24, .25, -26, 27};
    input.output = {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13};
    input.tgrid = {0, .5, 3};
    // Both formats use the same file name, without an ending, so the reader has to recognize the
    // format from the content.
    for (const bool binary : {false, true}) {
        ASSERT_EQ(dsinWrite("dsin", binary, input, ""), 0);
        SimInput read;
        ASSERT_EQ(aqarvionRead("dsin", read), 0) << amatMessageBuffer();
        EXPECT_EQ(read.experiment, input.experiment);
        EXPECT_EQ(read.method, input.method);
        EXPECT_EQ(read.output, input.output);
        EXPECT_EQ(read.tgrid, input.tgrid);
    }
    // The loop left the binary form behind, so the text is written again. A round trip would not
    // notice a wrong name beside a row; the search below does.
    ASSERT_EQ(dsinWrite("dsin", false, input, ""), 0);
    const std::string file = withSingleBlanks(content("dsin"));
    for (const char* row :
         {"4 # nInterval ", "7 # Algorithm ", "15 # fmax ", "27 # memkey ", "8 # la ", "13 # lform "})
        EXPECT_NE(file.find(row), std::string::npos) << row;
}

TEST(ExperimentFile, RowsOfAllVersions) {
    // The rows of a file are numbered from 1, so the expected numbers tell which row each setting
    // came from. Files before 1.3 have no sixth experiment value: it stays 0, and their row 6 goes
    // to the seventh. Files before 1.4 lack the eighth output setting, which stays 1 while the
    // later rows move up by one. Version 1.0 also leaves the eleventh and twelfth at 1 and 0.
    const struct {
        const char* version;
        int experimentRows, methodRows, outputRows;
        ExperimentValues experiment;
        double eveps, delaym;
        int fexcep, memkey;
        OutputSettings output;
    } cases[] = {
        {"1.0", 6, 27, 10, {1, 2, 3, 4, 5, 0, 6}, 21, 23, 1, 2473, {1, 2, 3, 4, 5, 6, 7, 1, 8, 9, 1, 0, 10}},
        {"1.1", 6, 27, 12, {1, 2, 3, 4, 5, 0, 6}, 21, 23, 24, 27, {1, 2, 3, 4, 5, 6, 7, 1, 8, 9, 10, 11, 12}},
        {"1.2",
         6,
         22,
         12,
         {1, 2, 3, 4, 5, 0, 6},
         21,
         1e-6,
         1,
         2473,
         {1, 2, 3, 4, 5, 6, 7, 1, 8, 9, 10, 11, 12}},
        {"1.3", 7, 27, 12, {1, 2, 3, 4, 5, 6, 7}, 21, 23, 24, 27, {1, 2, 3, 4, 5, 6, 7, 1, 8, 9, 10, 11, 12}},
        {"1.4",
         7,
         27,
         13,
         {1, 2, 3, 4, 5, 6, 7},
         21,
         23,
         24,
         27,
         {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13}},
        {"1.4",
         2,
         20,
         3,
         {1, 2, 0, 100, 1e-4, 0, 8},
         1e-10,
         1e-6,
         1,
         2473,
         {1, 2, 3, 0, 1, 0, 1, 1, 0, 0, 1, 0, 1}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.version);
        store("dsin.txt", fileOf(c.version, column("double experiment", 1, c.experimentRows) +
                                                column("double method", 1, c.methodRows) +
                                                column("int settings", 1, c.outputRows)));
        // Starts with the defaults, which remain where a file has too few rows. In the last case,
        // two experiment rows leave nInterval at 100 and the tolerance at 1e-4.
        SimInput read;
        ASSERT_EQ(aqarvionRead("dsin.txt", read), 0) << amatMessageBuffer();
        EXPECT_EQ(read.experiment, c.experiment);
        EXPECT_EQ(read.method.eveps, c.eveps);
        EXPECT_EQ(read.method.delaym, c.delaym);
        EXPECT_EQ(read.method.fexcep, c.fexcep);
        EXPECT_EQ(read.method.memkey, c.memkey);
        EXPECT_EQ(read.output, c.output);
    }
}

TEST(ExperimentFile, OldLayout) {
    Experiment ball(ballModel);
    // Whatever their order in the model
    std::swap(ball.input.names[0], ball.input.names[3]);
    // Names and entries are swapped together, because they belong to each other by position.
    std::swap(ball.input.entries[0], ball.input.entries[3]);
    ASSERT_EQ(dsinWriteOld("dsin.txt", false, ball.input, ""), 0);
    const std::string file = content("dsin.txt");
    // The old layout sorts variables into parameters and states. An integer such as "bounces" also
    // goes among the double parameters, so the count of integers is 0.
    EXPECT_EQ(matrix(file, "int dim"), "int dim(4,1)\n 3 # ndp number of double parameters\n"
                                       " 0 # nip number of integer parameters\n"
                                       " 0 # nlp number of logical parameters\n"
                                       " 2 # nx number of state variables");
    EXPECT_EQ(matrix(file, "double param"), "double param(3,1)\n 8.0000000000000004E-01 # e\n 0 # bounces\n"
                                            " 9.8100000000000005E+00 # g");
    EXPECT_EQ(matrix(file, "double x0"), "double x0(2,1)\n 1 # h\n 0 # v");

    SimInput read;
    ASSERT_EQ(aqarvionRead("dsin.txt", read), 0) << amatMessageBuffer();
    // The old layout knows neither limits nor flags, so these come back as 0. The two nameless
    // rows at the end are the derivatives that the reader adds for the two states.
    EXPECT_EQ(described(read), "e 0 0 0.80000000000000004 0 0 1 0 \n"
                               "bounces 0 0 0 0 0 1 0 \n"
                               "g 0 0 9.8100000000000005 0 0 1 0 \n"
                               "h 0 0 1 0 0 2 0 \n"
                               "v 0 0 0 0 0 2 0 \n"
                               " 1 0 0 0 0 3 0 \n"
                               " 1 0 0 0 0 3 0 \n");
}

TEST(ExperimentFile, OldFileForTheBall) {
    Experiment ball(ballModel);
    // The old file has neither nominal values nor limits, so both of these must survive the
    // reading.
    ball["e"].nominal = 7;
    ball["e"].max = 1;
    ASSERT_EQ(ball.read(fileOf("1.1", "char param_names(5,1)\ng\nbounces\nnosuch\nh\ne\n"
                                      "double param(5,1)\n1.62 3 1 5 0.5\n"
                                      "char x_names(2,1)\nv\ng\ndouble x0(2,1)\n-1 4\n")),
              0);
    // The list of states names "g" as well, with the value 4. It is a parameter of the model, so
    // that row is ignored and 1.62 stays. In the same way "h" is refused among the parameters and
    // keeps its 1.
    EXPECT_EQ(ball["g"].value, 1.62);
    EXPECT_EQ(ball["bounces"].value, 3);
    EXPECT_EQ(ball["bounces"].flags, 282);
    EXPECT_EQ(ball["e"].max, 1);
    EXPECT_EQ(ball["e"].nominal, 7);
    EXPECT_EQ(ball["h"].value, 1);
    EXPECT_EQ(ball["v"].value, -1);
    EXPECT_EQ(ball.messages, "... parameter \"nosuch\" in file \"dsin.txt\" ignored (not in model).\n"
                             "... parameter \"h\" in file \"dsin.txt\" ignored (not in model).\n"
                             "... state \"g\" in file \"dsin.txt\" ignored (not in model).\n");
}

TEST(ExperimentFile, FileForTheBall) {
    Experiment ball(ballModel);
    ball["g"].nominal = 7;
    ASSERT_EQ(ball.read(fileOf("1.4", "float experiment(7,1)\n0 2.5 0 0 1e-3 0 4\n"
                                      "char initialName(6,1)\nheight\nv\nnosuch\ng\nh\ne\n"
                                      "double initialValue(6,6)\n"
                                      "1e-15 4 0 0 4 0\n -2 5 0 0 2 0\n -1 9 0 0 2 0\n"
                                      "0.5 6 1 2 7 0\n -1 7 0 0 2 0\n 0 8 0 0 1 0\n")),
              0)
        << amatMessageBuffer();
    // The matrix is declared as float, and 2.5 is exact in that type too, so the comparison can be
    // strict.
    EXPECT_EQ(ball.input.experiment.StopTime, 2.5);
    EXPECT_EQ(ball.messages,
              "... initial variable \"nosuch\" in file \"dsin.txt\" ignored (not in model).\n");
    const std::string variables = described(ball.input);
    // The first column of the file becomes kind and weight: -1 gives kind 0, -2 gives 3, zero
    // gives 1, and a positive number gives 2 with that number as weight. The 1e-15 of "height"
    // counts as zero. Value and limits come from the file, but category and flags stay the
    // model's: the 7 in the row of "g" does not replace its 1.
    for (const char* variable : {"g 2 0.5 6 1 2 1 280 ", "e 1 0 8 0 0 1 280 ", "bounces 0 0 0 0 0 1 282 ",
                                 "h 0 0 7 0 0 2 272 ", "v 3 0 5 0 0 2 272 ", "height 1 0 4 0 0 4 260 "})
        EXPECT_NE(variables.find(variable), std::string::npos) << variable;
    EXPECT_EQ(ball["g"].nominal, 7);
}

TEST(ExperimentFile, TextParameters) {
    Experiment pendulum(pendulumModel());
    const size_t last = pendulum.input.names.size() - 1;
    ASSERT_EQ(pendulum.input.names[last], "rod.material");
    // The value of a text parameter is kept in its description. The line break checks that a text
    // of two lines survives a file made of rows.
    pendulum.input.descriptions[last] = "carbon\nfibre";
    ASSERT_EQ(dsinWrite("a.txt", false, pendulum.input, ""), 0);
    // Another text, so that the reading has something to restore.
    pendulum.input.descriptions[last] = "steel";
    ASSERT_EQ(aqarvionRead("a.txt", pendulum.input), 0);
    EXPECT_EQ(pendulum.input.descriptions[last], "carbon\nfibre");

    // The text counts that stands in the row of the name. All others are only for the reader.
    ASSERT_EQ(pendulum.read(fileOf("1.4", "char initialName(2,1)\nrod.material\ng\n"
                                          "double initialValue(2,6)\n-1 0 0 0 8 539\n-1 9.81 0 0 1 280\n"
                                          "char initialDescription(2,1)\nwood\nanything\n")),
              0);
    EXPECT_EQ(pendulum.input.descriptions[last], "wood");
    // "g" is a number, so the "anything" in its row does not replace the model's description.
    EXPECT_EQ(pendulum.input.descriptions[0], "Gravity [m/s2]");
}

TEST(ExperimentFile, SharedMemoryNeedsItsFile) {
    for (const char* version : {"1.0", "1.1", "1.4"}) {
        SimInput read;
        read.method.grid = 5;
        read.method.shared = 2;
        store("dsin.txt", fileOf(version, "int settings(3,1)\n0 1 0\n"));
        ASSERT_EQ(aqarvionRead("dsin.txt", read), 0);
        // The digit after the point decides: files from 1.1 on end with sharing switched on by the
        // method's settings made above, those of version 1.0 without it.
        EXPECT_EQ(read.output.lshare, version[2] > '0') << version;
    }
}

TEST(ExperimentFile, Refused) {
    // Together these begin a file with a single variable. The cases add a row of numbers, or leave
    // the values out altogether.
    const std::string name = "char initialName(1,1)\na\n", value = "double initialValue(1,6)\n";
    const struct {
        const char* version;
        std::string matrices, message;
    } cases[] = {
        {"2.0", "",
         "Wrong version number \"2.0\" on qarvion input file \"dsin.txt\"\n(must be 1.0, 1.1, or 1.2).\n"},
        {"1.5", "", "Wrong version number \"1.5\""},
        {"1.2", column("double experiment", 1, 7),
         "Matrix \"experiment\" on file \"dsin.txt\"\nhas 7 instead of 6 rows (file version number < 1.3).\n"},
        {"1.4", column("double experiment", 1, 8), "row dimension <= 7 required"},
        {"1.4", "int more(1,1)\n1\n", "Matrix \"more\" is not expected on file \"dsin.txt\".\n"},
        {"1.4", name + "double initialValue(2,6)\n1 2 3 4 5 6\n1 2 3 4 5 6\n",
         "row dimension does not agree"},
        // These are checked only where the model does not know better.
        {"1.4", name + value + "0 0 0 0 7 0\n",
         "Matrix \"initial\" on file \"dsin.txt\"\nhas wrong variable type (= 7) in row 1.\n"},
        {"1.4", name + value + "0 0 0 0 1 -1\n",
         "Matrix \"initial\" on file \"dsin.txt\"\nhas wrong variable base type (= -1) in row 1 (must be >=0).\n"},
        {"1.4", name + value + "0 0 0 0 2 0\n",
         "Matrix \"initial\" on file \"dsin.txt\" is wrong.\nnumber of states (=1) is not equal to number of state "
         "derivatives (=0).\n"},
        {"1.4", name,
         "Matrix \"initial\" on file \"dsin.txt\" is wrong.\n(unexpected error; ni=1, ni_varType=0).\n"},
    };
    for (const auto& c : cases) {
        // Valid output settings stand before the faulty matrix. They must not reach the input, so
        // the checks below find the defaults and no variables: a refused file changes neither.
        store("dsin.txt", fileOf(c.version, column("int settings", 5, 3) + c.matrices));
        SimInput read;
        EXPECT_EQ(aqarvionRead("dsin.txt", read), 1) << c.message;
        // The expected text may be just a part of the message.
        EXPECT_NE(amatMessageBuffer().find(c.message), std::string::npos) << amatMessageBuffer();
        EXPECT_EQ(read.output, OutputSettings());
        EXPECT_TRUE(read.entries.empty());
    }
    SimInput none;
    EXPECT_EQ(aqarvionRead("nowhere.txt", none), 1);
    EXPECT_EQ(dsinWrite("no/folder.txt", false, none, ""), 1);
    // Position 0 means that the buffer begins with this message and no longer holds the one from
    // the failed reading before.
    EXPECT_EQ(amatMessageBuffer().find("Error opening file \"no/folder.txt\""), 0u) << amatMessageBuffer();
}

TEST(ExperimentFile, AsManyVariablesAsACar) {
    // Static, because the function that hands the records to the model captures nothing, and the
    // records must still exist whenever the model asks for them.
    static std::vector<ModelVariableRecord> records{{2, "x", "Position", 1, 0, 0, 0, 0},
                                                    {3, "der(x)", "Velocity", 0, 0, 0, 0, 0}};
    // A repeated run of the test in the same process would otherwise append to the records of the
    // run before.
    records.resize(2);
    // The records hold bare pointers to their names, so the texts need an owner that lives as
    // long.
    static TextMemory names;
    for (int i = 2; i < 149'362; i++) {
        // Every third variable is another name of something else and gets no entry. Of the 149,362
        // records 49,787 are such names, which leaves the 99,575 entries expected below.
        const bool isAlias = i % 3 == 0;
        records.push_back({isAlias ? 7 | 1 << 3 : 6,
                           names.keep("shape" + std::to_string(i / 9) + ".T[" + std::to_string(i % 9) + "]"),
                           "Orientation", isAlias ? 1 : i / 7., 0, 0, 0, 0});
    }
    ModelDescription large = ballModel;
    large.variables = [] { return std::span<const ModelVariableRecord>(records); };
    large.relations = 0;
    Experiment model(large);
    ASSERT_EQ(model.input.entries.size(), 99'575u);
    const std::string before = described(model.input);
    ASSERT_EQ(dsinWrite("dsin.txt", false, model.input, ""), 0);

    // The same variables in the opposite order
    SimInput reversed = model.input;
    // All three lists are turned round, so that name, description and entry still share a
    // position. Reading must then find every variable by its name, not by its row.
    std::ranges::reverse(reversed.names);
    std::ranges::reverse(reversed.descriptions);
    std::ranges::reverse(reversed.entries);
    ASSERT_EQ(dsinWrite("reversed.mat", true, reversed, ""), 0);
    for (const char* path : {"dsin.txt", "reversed.mat"}) {
        // Spoils all values, so that the comparison succeeds only if the file restores each of
        // them.
        for (InitialVariable& v : model.input.entries) v.value = -1;
        ASSERT_EQ(aqarvionRead(path, model.input), 0) << amatMessageBuffer();
        // Compared as a plain truth, so that a failure does not print two texts of nearly a
        // hundred thousand lines.
        EXPECT_TRUE(described(model.input) == before) << path;
    }
    EXPECT_EQ(model.messages, "");
}
