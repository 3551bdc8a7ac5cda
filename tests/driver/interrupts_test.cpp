/*
 * Checks what SIGINT and SIGTERM do to a run. Interrupted puts prepared lines in place of standard
 * input, opens a log and installs the handlers; press() raises signals, and the run answers them
 * when it passes the interrupt gate or when a solver calls its hook. One press shows the status,
 * two open a menu that reads the typed lines. Cases that end the program go through a child
 * process, whose exit code and files are checked afterwards.
 */
#include "driver/interrupts.h"
#include "matrixfile/fixtures.h"
#include "models/models.h"
#include "simulation/run_of_model.h"
#include "solvers/solver_hooks.h"
#include <csignal>
#include <fcntl.h>
#include <gtest/gtest.h>
#include <thread>
#include <unistd.h>

namespace {

// A run whose user types some lines.
struct Interrupted : RunOfModel {
    explicit Interrupted(const std::string& typed = "") : RunOfModel(pendulumModel()) {
        store("typed", typed);
        // From here on the menu reads the typed lines from the file and meets its end after the
        // last of them.
        dup2(open("typed", O_RDONLY), STDIN_FILENO);
        simOpenLog("/bin/program", "log");
        simInstallInterrupts();
    }
    ~Interrupted() { simReleaseInterrupts(); }
    // raise() returns after the handler has run, so the presses are all counted before the gate is
    // passed.
    void press(int times) {
        while (times--) std::raise(SIGINT);
    }
    void passGate() { blockCallbacks().interruptGate(); }
};

}    // namespace

// The first test here: two seconds after another press this one would open the menu.
TEST(Interrupts, OnePressShowsTheStatus) {
    Interrupted run;
    run.passGate();
    EXPECT_EQ(run.messages.find("probed"), std::string::npos);
    run.press(1);
    run.passGate();
    EXPECT_TRUE(run.says("Integration status probed at T = 0\n")) << run.messages;
    EXPECT_TRUE(run.messages.ends_with("Press CTRL-C twice to interrupt qarvion.exe\n\n"));
}

TEST(Interrupts, TheMenuSwitchesLogs) {
    // Commands may be shortened, as in "lo ev=1". A switch touches its own bit: 0x3 with "le
    // false" leaves 0x1. Without a value "le" shows the state and changes nothing, and an unknown
    // command prints the help.
    const struct {
        const char* command;
        int Iuser::*word;
        int before, after;
        const char* answer;
    } cases[] = {{"log event true", &Iuser::trace, 0, 0x2, "Write event status =  true\n"},
                 {"le false", &Iuser::trace, 0x3, 0x1, "Write event status = false\n"},
                 {"le", &Iuser::trace, 0x2, 0x2, "Write event status =  true\n"},
                 {"lo ev=1", &Iuser::trace, 0, 0x2, "Write event status =  true\n"},
                 {"log event reset", &Iuser::trace, 2, 2, "Write event status was reset\n"},
                 {"ln t", &Iuser::trace, 0, 0x8000, "Write dominating component in norm =  true\n"},
                 {"li t", &Iuser::trace, 0, 0x80, "Write non linear iterations =  true\n"},
                 {"ld t", &Iuser::trace, 0, 0x100, "Write debug information for nonlinear =  true\n"},
                 {"lr t", &Iuser::trace, 0, 0x40, "Write results of solving nonlinear systems =  true\n"},
                 {"ls t", &Iuser::allowSingular, 0, 1, "Allow inconsistent singular systems =  true\n"},
                 {"lx", &Iuser::trace, 5, 5, "How to use: log event true"},
                 {"l", &Iuser::trace, 5, 5, "How to use: log event true"}};
    for (const auto& c : cases) {
        // What a line has beyond 99 characters is no command.
        Interrupted run(c.command + std::string("\n") + std::string(99, ' ') + "q\nc\n");
        // A pointer to member lets one loop check both trace and allowSingular.
        simIUSER().*c.word = c.before;
        run.press(2);
        run.passGate();
        EXPECT_EQ(simIUSER().*c.word, c.after) << c.command;
        EXPECT_TRUE(run.says(c.answer)) << c.command << run.messages;
        // The callback for steps has to be there exactly when the norm is logged, bit 0x8000.
        EXPECT_EQ(bool(run.run.callbacks.logStep), c.after == 0x8000);
    }
}

TEST(Interrupts, ResetOfTheNormClearsItsCounters) {
    Interrupted run("ln reset\nc\n");
    // The third number is exceeds, so it is 3 before the menu resets it.
    run.instance.stepDiagnostics.components = {{1, 2, 3}};
    run.press(2);
    run.passGate();
    EXPECT_EQ(run.instance.stepDiagnostics.components[0].exceeds, 0);
}

TEST(Interrupts, TheUserStopsTheSolver) {
    Interrupted run("s\n");
    const double x[] = {0.25};
    const char* const names[] = {"phi"};
    run.press(2);
    EXPECT_EQ(solverHooks().interrupt(17, 1, x, names), 1);
    EXPECT_TRUE(run.says("In non-linear solver after 17 function evaluations:\n")) << run.messages;
    EXPECT_TRUE(run.says("phi = "));
    // The wish to stop is used up by the first call; without another press the solver goes on.
    EXPECT_EQ(solverHooks().interrupt(18, 1, x, names), 0);
}

TEST(Interrupts, EndARun) {
    const std::string interrupt = "signal 2 raised (= SIGINT; <CTRL> C).\n",
                      termination = "signal 15 raised (= SIGTERM; kill <process-ID>).\n";
    // Two signals wait for the gate. There "q", "s" or the end of the input ends the program,
    // while "c" goes on but does not hold back a SIGTERM that came as well. Five presses or three
    // SIGTERM end it without any gate.
    const struct {
        const char* typed;
        int presses, terminations;
        bool reachesGate;
        const std::string& reason;
    } cases[] = {{"q\n", 2, 0, true, interrupt},   {"s\n", 2, 0, true, interrupt},
                 {"", 2, 0, true, interrupt},      {"", 0, 2, true, termination},
                 {"c\n", 2, 1, true, termination}, {"", 5, 0, false, interrupt},
                 {"", 0, 3, false, termination}};
    for (const auto& c : cases) {
        // Laid down beforehand, so that its absence at the end shows that it was removed.
        store("success.", "");
        const auto end = [&] {
            Interrupted run(c.typed);
            run.instance.log.messageCallback = {};
            run.press(c.presses);
            for (int i = 0; i < c.terminations; i++) {
                // Just the last case has a third SIGTERM; it follows the second after at least 110
                // ms.
                if (i == 2) std::this_thread::sleep_for(std::chrono::milliseconds(110));
                std::raise(SIGTERM);
            }
            if (c.reachesGate) run.passGate();
        };
        EXPECT_EXIT(end(), testing::ExitedWithCode(2), "");
        EXPECT_TRUE(content("log").ends_with("\nprogram terminated since " + c.reason)) << content("log");
        EXPECT_EQ(content("failure."), "Failed\n\n");
        EXPECT_EQ(content("status."), "Failed\n\n");
        EXPECT_FALSE(std::ifstream("success."));
    }
}
