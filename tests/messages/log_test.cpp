/*
 * Tests the log of a simulation: what reaches the file, what is echoed on the console, and what
 * goes to a host through a callback. The state lives in a current instance that outlasts a single
 * test, so the fixture resets it before and after each one. Most tests make their calls inside a
 * helper that captures the standard streams, and then compare complete texts, line breaks
 * included. The numbered messages of the solvers are checked through the same log.
 */
#include "instance/sim_instance.h"
#include "messages/numbered_messages.h"
#include "messages/text_format.h"
#include <fstream>
#include <gtest/gtest.h>
#include <sstream>

namespace {

std::string contents(const std::string& path) {
    std::stringstream text;
    text << std::ifstream(path).rdbuf();
    return text.str();
}

// What the calls write to the standard streams.
struct Console {
    std::string out, err;
};
template <class Calls> Console console(Calls calls) {
    testing::internal::CaptureStdout();
    testing::internal::CaptureStderr();
    calls();
    // Flushes the C streams, so that buffered text still falls into the capture.
    std::fflush(nullptr);
    std::string out = testing::internal::GetCapturedStdout();
    return {out, testing::internal::GetCapturedStderr()};
}

struct Log : testing::Test {
    Log() { simInstanceReset(); }
    ~Log() { simInstanceReset(); }
};

// The text in the file behind its head of three lines.
template <class Calls> std::string logged(Calls calls, bool prefix = false) {
    // The outer capture keeps the echo out of the test output. Opening and closing belong inside,
    // since the file is complete only after closing.
    console([&] {
        simInstanceReset();
        EXPECT_EQ(simOpenLog("/opt/car", "a.log"), 1);
        if (prefix) simSetLinePrefix();
        calls();
        EXPECT_EQ(simCloseLog(0), 0);
    });
    const std::string text = contents("a.log");
    // The head ends with a parenthesis and an empty line; the 3 skips these characters.
    return text.substr(text.find(")\n\n") + 3);
}

TEST_F(Log, MessagesInTheFile) {
    // Type 1 is a warning and 2 an error; both get a header line and a line break at the end. Type
    // 0 is written as it is.
    const auto warning = [] { simMessage(1, "a\nb"); };
    EXPECT_EQ(logged(warning), "\n... Warning message from car\na\nb\n");
    EXPECT_EQ(logged(warning, true), "car | \ncar | ... Warning message from car\ncar | a\ncar | b\n");

    // The prefix stands at the start of a line, also of one that is written in pieces.
    const auto pieces = [] {
        // The b continues the line begun by the first call, so it gets no second prefix. The last
        // call ends the line of c and adds an empty one, which does get a prefix.
        simMessage(0, "a");
        simMessage(0, "b\nc");
        simMessage(0, "\n\nd\n");
    };
    EXPECT_EQ(logged(pieces, true), "car | ab\ncar | c\ncar | \ncar | d\n");

    // Messages are text and not formats, so percent signs must survive.
    EXPECT_EQ(logged([] { simMessage(0, "100%s %n\n"); }), "100%s %n\n");
    // Of an overlong text the first 998 characters arrive.
    EXPECT_EQ(logged([] { simConsoleWrite(std::string(1200, 'x')); }), std::string(998, 'x') + '\n');
    EXPECT_EQ(logged([] { simPutMessage(2, "no header"); }), "no header\n");
}

TEST_F(Log, BeginsWithTheProgramAndTheTime) {
    logged([] {});
    std::string text = contents("a.log"), weekday, month, time;
    int day, year;
    ASSERT_EQ(text.find("Log-file of program /opt/car\n(generated: "), 0u);
    // The time has the order of ctime: weekday, month, day, time, year.
    std::istringstream(text.substr(text.find(": ") + 2)) >> weekday >> month >> day >> time >> year;
    EXPECT_GE(year, 2024);
    // The last 7 characters are the four digits of the year, the parenthesis and two line breaks.
    EXPECT_EQ(text.substr(text.size() - 7), std::to_string(year) + ")\n\n");
}

TEST_F(Log, EchoOnTheConsole) {
    const auto messages = [] {
        simMessage(0, "information\n");
        simMessage(2, "trouble\n");
    };
    // The message brings a line break of its own and gets another, hence the empty line at the
    // end.
    const std::string trouble = "\n... Error message from car\ntrouble\n\n";
    Console seen = console([&] {
        simOpenLog("/opt/car", "a.log");
        messages();
    });
    // Information goes to standard output, errors go to standard error.
    EXPECT_EQ(seen.out, "information\n");
    EXPECT_EQ(seen.err, trouble);

    seen = console([&] {
        // With the line prefix switched on, the console stays silent.
        simSetLinePrefix();
        messages();
    });
    EXPECT_EQ(seen.out + seen.err, "");

    // Without this reset the prefix would still be on and would hide what the next part tests.
    simInstanceReset();
    seen = console([&] {
        // The name "nolog" opens no file and also silences the console.
        EXPECT_EQ(simOpenLog("/opt/car", "nolog"), 0);
        messages();
    });
    EXPECT_EQ(seen.out + seen.err, "");

    // Without its log file the program still speaks.
    seen = console([&] {
        // When the file cannot be opened the result is 0 as well, but the messages still reach the
        // console, after a report of the reason.
        EXPECT_EQ(simOpenLog("/opt/car", "missing/a.log"), 0);
        messages();
        simCloseLog(0);
    });
    EXPECT_EQ(seen.out, "information\n");
    EXPECT_EQ(seen.err, "Log file \"missing/a.log\" cannot be opened: No such file or directory\n" + trouble);
}

TEST_F(Log, AHostTakesAllMessages) {
    std::string heard;
    const Console seen = console([&] {
        simOpenLog("/opt/car", "a.log");
        // Suppressed and without a callback, a message goes nowhere and returns 0.
        simInstance().log.outputSuppressed = true;
        EXPECT_EQ(simMessage(0, "nobody"), 0);
        // Once set, the callback gets messages in spite of the suppression, and its result becomes
        // that of the call.
        simInstance().log.messageCallback = [&](int type, const std::string& text) {
            heard += std::to_string(type) + text + '|';
            return 7;
        };
        EXPECT_EQ(simMessage(1, "a"), 7);
        EXPECT_EQ(simPutMessage(2, "b"), 7);
        simPutText("c");
    });
    // One warning arrives in three pieces, header, text and line break, each with its type.
    // simPutMessage passes its text alone, and simPutText uses type 0.
    EXPECT_EQ(heard, "1\n... Warning message from car\n|1a|1\n|2b|0c|");
    EXPECT_EQ(seen.out + seen.err, "");
}

TEST_F(Log, AFullDiskIsReported) {
    console([] {
        // On Linux, writing to this device fails for lack of space. Output is buffered, so the
        // failure may not show before closing, which has to report it.
        simOpenLog("/opt/car", "/dev/full");
        EXPECT_NE(simCloseLog(2), 0);
    });
}

TEST_F(Log, NamesBehindTheLastSeparator) {
    // Slash and backslash both separate, and a name that ends with a separator gives an empty
    // text.
    EXPECT_EQ(simBaseName("/opt/car"), "car");
    EXPECT_EQ(simBaseName("C:\\bin/car.exe"), "car.exe");
    EXPECT_EQ(simBaseName("car"), "car");
    EXPECT_EQ(simBaseName("bin/"), "");
}

TEST_F(Log, NumberedMessages) {
    const std::string warning = "\n... Warning message from car\n", error = "\n... Error message from car\n";
    // Each case holds the call, its return value and the exact text in the log.
    struct Case {
        std::function<int()> print;
        int result;
        std::string text;
    };
    // The values given for reals, integers and strings fill the places in the numbered text. An
    // inserted string is not read as a format again, so "100%d" comes out unchanged. A number
    // without a text gives a replacement message instead of a failure, and a place without a
    // value, as in the last case, stays visible as %s.
    const Case cases[] = {
        {[] {
             return rpderr_(4, {}, {120, 80});
         },
         1,
         error +
             "Length needed for double precision work array DUM is 120,\nexceeds actual length = 80.\n\n"},
        {[] { return rpderr_(50, {}, {3}); }, 1,
         warning + "Above warning will be suppressed in the sequel, printed (3) times.\n\n"},
        {[] {
             return rpderr_(34, {0.5, -2}, {7});
         },
         1,
         warning + "At time T (=5.000000e-01), weighted error tolerance EWT(7) (=-2.000000e+00)\n"
                   "has become less or equal 0.\n\n"},
        {[] { return rpderr_(51, {}, {}); }, 1,
         error + "No error text available (wrong error number 51).\n\n"},
        {[] { return dserru_(2, 1011, {}, {}, {"100%d"}); }, 0, error + "DSblock 100%d is not defined.\n\n"},
        {[] { return dserru_(0, 1054); }, 0, "No error text available (wrong error number 1054).\n"},
        {[] { return dserru_(0, 11); }, 0, "No error text available (wrong error number 11).\n"},
        {[] { return dserrs_(0, -1); }, 0, "No error text available (wrong error number -1).\n"},
        {[] { return dserrr_(0, 1, {}, {3}); }, 0, "Error in storage management (3 in %s).\n"},
    };
    // The return value is checked inside the logged call, the text after the file has been closed.
    for (const Case& c : cases) EXPECT_EQ(logged([&] { EXPECT_EQ(c.print(), c.result); }), c.text);
}

TEST_F(Log, TextsAreComplete) {
    // Adds up the lengths of all texts in a table. An accidental change shows as a different sum;
    // after an intended one the sum below must be adapted.
    const auto characters = [](const auto& texts) {
        size_t sum = 0;
        for (const char* text : texts) sum += std::string(text).size();
        return sum;
    };
    EXPECT_EQ(characters(rpderrTexts), 3578);
    EXPECT_EQ(characters(dserrsTexts), 14388);
    EXPECT_EQ(characters(dserruTexts), 6904 + std::string(dserruTexts[34]).size() * 2);
    EXPECT_EQ(characters(dserrrTexts), 299);
}

TEST_F(Log, InstancesHaveLogsOfTheirOwn) {
    SimInstance other;
    other.log.programName = "other";
    console([] { simOpenLog("/opt/car", "a.log"); });
    // From here on the log functions work on this instance, which has no open file although the
    // other one has.
    simSetInstance(other);
    EXPECT_EQ(simProgramName(), "other");
    EXPECT_EQ(simInfoStream(), nullptr);
    // Returns to the default instance, whose name was kept. It must happen before other goes out
    // of scope, because the fixture resets the current instance after the test body has ended.
    simClearInstance();
    EXPECT_EQ(simProgramName(), "car");

    // With 1 the reset also suppresses output, and the names fall back to their placeholders.
    simInstanceReset(1);
    EXPECT_EQ(simProgramName(), "?????");
    EXPECT_EQ(simInstance().log.logPath, "?????");
    EXPECT_EQ(simInfoStream(), nullptr);
    EXPECT_TRUE(simInstance().log.outputSuppressed);
}

}    // namespace
