/*
 * Checks how input signals reach a model: from a trajectory file, with jumps as time events, or
 * from derivatives that a host supplies. Tests load a file with load(), which also collects the
 * messages, and read the signals with at(), where -1 shows that nothing was written. The order
 * matters, since dsuEventDone(), dsuFree() and the derivatives change what later evaluations
 * deliver.
 */
#include "dsblock/model_under_test.h"
#include "integrators/stored_fields.h"
#include "matrixfile/fixtures.h"
#include "text_memory.h"
#include <gtest/gtest.h>

namespace {

// Global, because the lambda that hands out these records as a model's variables has no captures.
std::vector<ModelVariableRecord> records;

struct Inputs : testing::Test, ModelUnderTest {
    Inputs() : ModelUnderTest(inputsModel) { setUp(); }

    int load(const std::string& path, bool printWarnings = true) {
        // Without this the messages of earlier loads would be compared too.
        messages.clear();
        return dsuLoad(path, 0, printWarnings, indexAbscissa);
    }
    // u1 and u2 at a time; -1 where nothing brings a value.
    Doubles at(double T) {
        Doubles U{-1, -1};
        dsuEvaluate(T, U.data());
        return U;
    }
    // How the program says where a warning comes from
    std::string warning(const std::string& text) {
        return "\n... Warning message from " + simProgramName() + "\n" + text + "\n";
    }
    bool indexAbscissa = false;
};

std::string loading(const std::string& path) { return "... \"" + path + "\" loading (input signals u)\n"; }

// u1 jumps from 1 to 5 at 1 s.
std::string trajectory(const std::string& abscissa, const std::string& u1) {
    // The matrix of names is as wide as the longer one, 4 for "Time" and "u1". The two data rows
    // at 1 make the jump.
    return "#1\nchar Aclass(3,11)\nAtrajectory\n1.0\n\nchar names(2," +
           std::to_string(std::max(abscissa.size(), u1.size())) + ")\n" + abscissa + "\n" + u1 +
           "\ndouble data(4,2)\n0 0\n1 1\n1 5\n2 6\n";
}

}    // namespace

TEST_F(Inputs, FromAFile) {
    store("dsu.txt", trajectory("Time", "u1"));
    EXPECT_EQ(load(""), 0);
    EXPECT_FALSE(indexAbscissa);
    EXPECT_EQ(messages, loading("dsu.txt") +
                            warning("The following model input signals are not defined by the trajectory "
                                    "on\nfile \"dsu.txt\" and are assumed to be at their start-value during "
                                    "simulation:\n   u2\n"));
    EXPECT_EQ(at(0.5), (Doubles{0.5, -1}));
    // At the jump the value from before it holds until dsuEventDone() is called.
    EXPECT_EQ(at(1), (Doubles{1, -1}));

    double next = -1;
    bool pending = false;
    dsuNextEvent(next, pending);
    EXPECT_EQ(next, 1);
    EXPECT_TRUE(pending);
    // Which side of the jump holds is part of these fields: restoring them undoes dsuEventDone(),
    // and u1 is 1 again at 1 s.
    StoredFields before;
    before.store(instance.inputs);
    dsuEventDone();
    EXPECT_EQ(at(1), (Doubles{5, -1}));
    // Halfway between the rows 1 5 and 2 6: 5 + 0.5 * (6 - 5) = 5.5.
    EXPECT_EQ(at(1.5), (Doubles{5.5, -1}));
    dsuNextEvent(next, pending);
    EXPECT_FALSE(pending);
    before.restore(instance.inputs);
    EXPECT_EQ(at(1), (Doubles{1, -1}));

    store("other.txt", trajectory("Index", "u2"));
    EXPECT_EQ(load("other.txt", false), 0);
    EXPECT_TRUE(indexAbscissa);
    EXPECT_EQ(messages, loading("other.txt"));
    EXPECT_EQ(at(0.5), (Doubles{-1, 0.5}));
    dsuFree();
    EXPECT_EQ(at(0.5), (Doubles{-1, -1}));
}

TEST_F(Inputs, WithoutAUsableFile) {
    const std::string assumed =
        "The following model input signals are assumed to be at their start-value during\nsimulation, since ";
    store("broken.txt", "#1\ndouble u(2,2)\n1 2\n0 2\n");
    const struct {
        const char* path;
        std::string reason, explanation;
    } cases[] = {
        {"dsu.txt", "", "file \"dsu.txt\" could not be opened\n(No such file or directory):\n"},
        {"broken.txt",
         warning("Error when reading matrix \"u(2,2)\" from file \"broken.txt\",\nbecause its first column "
                 "decreases:\nrow 1 = 1, row 2 = 0\n"),
         "file \"broken.txt\" could not be read:\n"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(load(c.path), -1);
        EXPECT_EQ(messages, loading(c.path) + c.reason + warning(assumed + c.explanation + "   u1\n   u2\n"));
        EXPECT_EQ(load(c.path, false), -1);
        // Without warnings the list of inputs is left out, but the reason why a file can't be read
        // is still printed.
        EXPECT_EQ(messages, loading(c.path) + c.reason);
        EXPECT_EQ(at(0), (Doubles{-1, -1}));

        // With no signals loaded both calls change nothing, so the 7 and the true put in here must
        // come back.
        double next = 7;
        bool pending = true;
        dsuNextEvent(next, pending);
        dsuEventDone();
        EXPECT_EQ(next, 7);
        EXPECT_TRUE(pending);
    }

    instance.method.grid = 5;
    // With this grid the missing dsu.txt is no failure, and not even the loading is reported.
    EXPECT_EQ(load(""), 0);
    EXPECT_EQ(messages, "");
}

TEST(InputNames, NoneOrVeryMany) {
    const auto warningFor = [](int inputs) {
        // Starts the list afresh, as the previous call has left its records in it.
        records.assign(1, {1, "p", "", 0, 0, 0, 0, 0});
        TextMemory names;
        for (int i = 0; i < inputs; i++)
            records.push_back({5, names.keep("u" + std::to_string(i)), "", 0, 0, 0, 0, i});
        ModelUnderTest model({.variables = [] { return std::span<const ModelVariableRecord>(records); },
                              .equations = inputsModel.equations});
        EXPECT_EQ(model.setUp(), 0) << model.messages;
        bool indexAbscissa;
        EXPECT_EQ(dsuLoad("", 0, true, indexAbscissa), inputs ? -1 : 0);
        return model.messages;
    };
    EXPECT_EQ(warningFor(0), "");
    const std::string many = warningFor(1000);
    EXPECT_NE(many.find("   u0\n   u1\n"), std::string::npos);
    // The list of 1000 names alone would take 7890 characters; the warning is cut to at most 1500,
    // counted from its first words to the end of the messages.
    const size_t text = many.size() - many.find("The following");
    EXPECT_GT(text, 1480u);
    EXPECT_LE(text, 1500u);
}

TEST_F(Inputs, FromDerivatives) {
    store("dsu.txt", trajectory("Time", "u1"));
    load("");
    // The values are ordered by derivative, then by input: 7 and 8 themselves, then the first
    // derivatives 1 and 0, the second 2 and 0, the third 6 and -6.
    instance.inputs.derivatives = {.nInputs = 2, .highestOrder = 3, .values = {7, 8, 1, 0, 2, 0, 6, -6}};
    EXPECT_EQ(at(1.5), (Doubles{-1, -1}));    // the first step has not begun

    instance.inputs.derivatives.anchorTime = 1;
    // A Taylor series over 0.5 s: u1 = 7 + 1 * 0.5 + 2 * 0.5^2 / 2 + 6 * 0.5^3 / 6 = 7.875, and u2
    // = 8 - 6 * 0.5^3 / 6 = 7.875.
    EXPECT_EQ(at(1.5), (Doubles{7 + 0.5 + 0.25 + 0.125, 8 - 0.125}));
    EXPECT_EQ(at(1.5), (Doubles{-1, -1}));    // a host may have changed them
    EXPECT_EQ(at(1), (Doubles{7, 8}));
    // Before the anchor time the values are taken as they are, not extrapolated backwards.
    EXPECT_EQ(at(0.5), (Doubles{7, 8}));

    instance.inputs.derivatives = {};
    // Once the derivatives are gone, the file loaded at the beginning counts again.
    EXPECT_EQ(at(0.5), (Doubles{0.5, -1}));
}
