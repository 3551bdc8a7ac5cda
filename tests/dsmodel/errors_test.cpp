/*
 * Checks what the functions that equations call do on bad input: the text they print, the error
 * they throw, and the code they leave in the instance. The fixture makes a call the running one,
 * because these functions get no call as an argument and have to find it themselves. It also
 * collects the messages until its destructor removes the callback. Tests take the collected lines
 * or clear them between steps, so that a check sees only what is new.
 */
#include "dsmodel/elapsed_time.h"
#include "dsmodel/evaluate.h"
#include "dsmodel/guards.h"
#include "dsmodel/model_messages.h"
#include "instance/sim_instance.h"
#include <gtest/gtest.h>
#include <utility>

namespace {

// A call of a model at time 0.5, and what it prints.
struct Errors : testing::Test {
    ModelInstance instance;
    Duser DUSER;
    Iuser IUSER;
    ModelCallArguments call{.DUSER = &DUSER, .IUSER = &IUSER, .instance = instance};
    // Declared after the arguments it refers to, so that it is built after them and ends before
    // them.
    const RunningCall running{call};
    std::vector<std::pair<int, std::string>> messages;    // with their levels

    Errors() {
        instance.modelTime = 0.5;
        simInstance().log.messageCallback = [this](int type, const std::string& text) {
            messages.emplace_back(type, text);
            return 0;
        };
    }
    ~Errors() { simInstance().log.messageCallback = nullptr; }

    std::string lines() {
        std::string all;
        // Taking the lines also empties the list.
        for (const auto& message : std::exchange(messages, {})) all += message.second + '\n';
        return all;
    }
    // The text of the error that an operation ends with.
    std::string errorOf(auto operation) {
        try {
            operation();
        } catch (const ModelError& error) {
            // The error must also be noted in the instance. Putting the code back to 0 lets the
            // next operation start without it.
            EXPECT_EQ(std::exchange(instance.errorCode, 0), Status::modelError);
            return error.text;
        }
        // Tells an operation that raised nothing from one whose error has an empty text.
        return "none";
    }
};

TEST_F(Errors, ReportTheTimeAndTheRunningFunctions) {
    // The name stays on the stack of functions as long as this object lives. The innermost
    // function is listed first, so g(y) comes before f(x).
    const Running outer("f(x)");
    const std::string error = errorOf([] {
        const Running inner("g(y)");
        modelError("No solution");
    });
    EXPECT_EQ(error, "No solution\nThe stack of functions is:\ng(y)\nf(x)\n");
    EXPECT_EQ(messages, (std::vector<std::pair<int, std::string>>{
                            {2, "Error: The following error was detected at time: 0.5"},
                            {2, "No solution"},
                            {2, "The stack of functions is:"},
                            {2, "g(y)"},
                            {2, "f(x)"}}));
    messages.clear();

    // The inner function is gone.
    EXPECT_EQ(modelRaise("Slow", 1), 0);
    EXPECT_EQ(lines(),
              "Warning: The following was detected at time: 0.5\nSlow\nThe stack of functions is:\nf(x)\n");
    EXPECT_EQ(instance.errorCode, 0);

    // Quiet silences the messages but not the error, whose text still names the functions. The
    // line break at the end of the text is not doubled.
    IUSER.trace = Trace::quiet;
    EXPECT_EQ(errorOf([] { modelError("No solution\n"); }),
              "No solution\nThe stack of functions is:\nf(x)\n");
    EXPECT_EQ(lines(), "");
}

TEST_F(Errors, OfGuardedOperations) {
    const std::string longText(450, 'x');
    // The operations are kept as functions, so that they fail inside errorOf and not while the
    // table is built. Both a NaN under the root and a negative zero as divisor are refused, the
    // latter printed as -0.
    const struct {
        std::function<double()> operation;
        const char* error;
    } cases[] = {
        {[] { return squareRoot(-1, "a-b"); }, "sqrt (a-b) = sqrt (-1)"},
        {[] { return squareRoot(NAN, "a"); }, "sqrt (a) = sqrt (nan)"},
        {[] { return modelAsin(1.5, "s"); }, "Modelica.Math.asin (s) = Modelica.Math.asin (1.5)"},
        {[] { return divide(2, 0, "a", "b"); }, "division by zero: (a) / (b) = (2) / (0)"},
        {[] { return divide(2, -0.0, "a", "b"); }, "division by zero: (a) / (b) = (2) / (-0)"},
        {[] { return reciprocal(0, "b"); }, "division by zero: (1.0) / (b) = (1) / (0)"},
        {[] { return modelPow(0, "a", 0, "b"); }, "power: (a) ^ (b) = (0) ^ (0)"},
        {[] { return modelPow(-2, "a", 0.5, "b"); }, "power: (a) ^ (b) = (-2) ^ (0.5)"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(errorOf(c.operation), std::string("\nModel error - ") + c.error + "\n");
    // Of the 450 characters of the expression the report keeps the first 400.
    EXPECT_EQ(errorOf([&] { reciprocal(0, longText); }),
              "\nModel error - division by zero: (1.0) / (" + longText.substr(0, 400) + ") = (1) / (0)\n");
}

TEST_F(Errors, OperationsWithAResult) {
    // These must not fail. A negative base is allowed with a whole exponent, the remainder takes
    // the sign of the divisor (-1 becomes -1 + 3 = 2), and a floor that does not fit an int, such
    // as 3e9, gives the smallest int, as NaN does.
    const std::pair<double, double> cases[] = {
        {modelPow(-2, "a", 3, "b"), -8},
        {modelPow(0, "a", 0.5, "b"), 0},
        {modelPowInt(-2, 4), 16},
        {modelAsin(-1, "a"), -M_PI / 2},
        {modelMod(-1, 3), 2},
        {modelFloor(-2.5), -3},
        {modelFloor(3e9), std::numeric_limits<int>::min()},
        {modelFloor(NAN), std::numeric_limits<int>::min()},
    };
    for (const auto& [result, expected] : cases) EXPECT_EQ(result, expected);
    // Only a zero divisor is an error; NaN passes through to the result.
    EXPECT_TRUE(std::isnan(divide(1, NAN, "a", "b")));
}

TEST_F(Errors, AssertionsFailOrWarnOnce) {
    const std::string text = "  Too hot\n  Failed condition: T < 400\n";
    modelAssert(true, "T < 400", "Too hot");
    EXPECT_EQ(errorOf([] { modelAssert(false, "T < 400", "Too hot"); }), text);
    EXPECT_EQ(errorOf([] { modelAssertLevel(false, "T < 400", "Too hot", 2); }), text);
    messages.clear();

    int warned = 0;
    // The first warning sets the flag, and the second call finds it set and stays silent.
    for (int i = 0; i < 2; i++) modelAssertLevel(false, "T < 400", "Too hot", 1, &warned);
    EXPECT_EQ(lines(), "Warning: The following was detected at time: 0.5\n" + text + "\n");
    for (int i = 0; i < 2; i++) modelAssertLevel(false, "T < 400", "Too hot", 1);
    // A warning makes two messages, one with the time and one with the text, so two warnings make
    // four.
    EXPECT_EQ(messages.size(), 4) << "without a flag always";
}

TEST_F(Errors, OfScalarEquations) {
    const std::string equation = " for s = (b)/(-ratio) = 0/-0";
    const auto solve = [](int flags) { modelScalarSystemError("s", "b", "-ratio", 0, -0.0, flags); };
    EXPECT_EQ(
        errorOf([&] { solve(ScalarSystem::alwaysSingular | ScalarSystem::isError); }),
        "Error: Scalar system is always singular, it may be possible to evaluate parameters to avoid this," +
            equation);
    messages.clear();
    // Without isError the text is only printed, though it begins with the word Error, and the call
    // returns.
    solve(0);
    EXPECT_EQ(lines(), "Error: Singular inconsistent scalar system" + equation + "\n");
}

TEST_F(Errors, MessagesWithNumbers) {
    // Stored column by column with three places for a column, so element [1, 2] is the fourth
    // number, 2.5. Printing two rows leaves out the zeros.
    const double m[] = {1, 3, 0, 2.5, 4, 0};    // two columns of a matrix with three rows
    modelMessageTime("At", 1.0 / 3);
    modelPrintInteger("n", 7);
    modelPrintMatrixElement("A", 1, 2, 1e10);
    modelPrintVector("v", m, 2);
    modelPrintMatrix("A", m, 2, 2, 3);
    EXPECT_EQ(lines(), "At 0.3333333333333333\n"
                       "n 7\n"
                       "  A[1, 2] = 1E+10\n"
                       "v = {1, 3}\n"
                       "A = {\n{1, 2.5}, \n{3, 4}\n};\n");
    // A hundred numbers do not fit one message, so the vector is spread over several of limited
    // length.
    const std::vector<double> many(100, 0.25);
    modelPrintVector("v", many.data(), 100);
    for (const auto& message : messages) EXPECT_LE(message.second.size(), 201);
    EXPECT_GT(messages.size(), 1);
}

TEST_F(Errors, OfExternalFunctions) {
    // The format functions take a va_list, which only a function with variable arguments can make.
    const auto passOn = [](auto sink, const char* format, ...) {
        std::va_list arguments;
        va_start(arguments, format);
        sink(format, arguments);
        va_end(arguments);
    };
    passOn(ModelicaVFormatMessage, "%d rows", 3);
    // The percent sign must come out as it stands: this text is no format.
    ModelicaWarning("100% full");
    EXPECT_EQ(lines(), "3 rows\nWarning: 100% full\n\n");
    EXPECT_EQ(errorOf([&] { passOn(ModelicaVFormatError, "%s", std::string(5000, 'x').c_str()); }),
              std::string(3999, 'x'));
}

TEST_F(Errors, MemoryIsAVector) {
    double memory[2] = {1, 2};
    // A first argument of 0 stores nothing, so the 1 is still there; with 1 the 5 is stored.
    putMemory(0, memory, 2, 1, 5);
    EXPECT_EQ(getMemory(memory, 2, 1), 1);
    putMemory(1, memory, 2, 1, 5);
    EXPECT_EQ(getMemory(memory, 2, 1), 5);
    EXPECT_EQ(errorOf([&] { getMemory(memory, 1, 1); }), "Memory argument to getMemory must be a vector.");
    EXPECT_EQ(errorOf([&] { putMemory(1, memory, 1, 1, 0); }),
              "Memory argument to putMemory must be a vector.");
}

TEST(ElapsedTime, ComesFromTheHostsClockIfItHasOne) {
    // Mode 0 starts the measurement and stores 7 as its beginning; any other mode reads the clock
    // and gives 42. The two numbers show which mode was passed on.
    setTimerCounterCB([](double* last, int mode) { return mode ? 42.0 : *last = 7; });
    double last = 0;
    EXPECT_EQ(modelElapsedTime(&last, 0), 7);
    EXPECT_EQ(last, 7);
    EXPECT_EQ(modelElapsedTime(&last, 1), 42);

    // Without a callback the built-in clock is used again, of which only the range can be checked.
    setTimerCounterCB(nullptr);
    modelElapsedTime(&last, 0);
    const double seconds = modelElapsedTime(&last, 1);
    EXPECT_GE(seconds, 0);
    EXPECT_LT(seconds, 1);
}

}    // namespace
