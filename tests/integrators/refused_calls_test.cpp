/*
 * Drives integration methods into calls they must refuse and checks that the call returns 1, that
 * the message holds the expected text and that the model isn't evaluated again. Each case spoils
 * an otherwise valid call with a small lambda, either before the first step or, where later is
 * set, after an advance to 0.5. Every method of a case gets a fresh integration, so one refusal
 * can't influence the next.
 */
#include "integration.h"
#include "solvers/captured_messages.h"
#include <gtest/gtest.h>

// Calls that the methods with one state record of their own don't carry out, at the start or later.
TEST(RefusedCalls, SayWhatIsWrong) {
    const struct {
        std::vector<int> methods;
        bool later;
        void (*change)(CoreCall& call);
        const char* message;
    } cases[] = {
        {{1, 5, 6, 7, 10}, false, [](CoreCall& c) { c.NEQ = 0; }, "Number of equations NEQ (=0) <= 0."},
        {{1, 5, 6, 7, 10}, true, [](CoreCall& c) { c.RTOL[0] = -1; }, "tolerance vector RTOL is < 0"},
        {{1, 5, 6, 7, 10}, false, [](CoreCall& c) { c.ATOL[0] = -1; }, "tolerance vector ATOL is < 0"},
        {{1, 5, 6}, true, [](CoreCall& c) { c.TOUT = c.T; }, "not allowed on continuation calls"},
        {{1}, true, [](CoreCall& c) { c.T = 0.4; }, "T was changed from 5.0"},
        {{1, 7},
         true,
         [](CoreCall& c) { c.TOUT = c.INFO.keepTSTOP = 0; },
         "direction of integration was changed"},
        {{1}, false, [](CoreCall& c) { c.realControl.TSTOP = 0.9; }, "before actual\ntime instant"},
        {{7}, false, [](CoreCall& c) { c.realControl.TSTOP = 0.9; }, "before TOUT (=1.0"},
        {{7}, true, [](CoreCall& c) { c.TOUT = c.realControl.TSTOP = 0; }, "before actual\ntime instant"},
        {{7}, false, [](CoreCall& c) { c.RTOL[0] = c.ATOL[0] = 0; }, "error weight vector WT is <= 0"},
        {{7}, false, [](CoreCall& c) { c.INFO.state = CallState::resume; }, "was not initialized"},
        {{10}, false, [](CoreCall& c) { c.RTOL[0] = c.ATOL[0] = 0; }, "RTOL and ATOL are zero"},
        {{10}, true, [](CoreCall& c) { c.TOUT = c.T; }, "before last\noutput time"},
        {{10}, false, [](CoreCall& c) { c.realControl.HMAX = -1; }, "Maximum step size HMAX"},
        {{10}, false, [](CoreCall& c) { c.realControl.H0 = -1; }, "required initial stepsize"}};
    for (const auto& c : cases)
        for (int method : c.methods) {
            SCOPED_TRACE(std::to_string(method) + ": " + c.message);
            Integration run(method, growth, 1e-6, 1e-6);
            run.call.INFO.keepTSTOP = true;
            run.call.realControl.TSTOP = 1;
            // Runs the advance just for the later cases. If it fails the test ends here, because
            // the change would not meet a continuation call.
            ASSERT_TRUE(!c.later || run.advance(0.5));
            // Set before the change, so that a case can overwrite it. TOUT = TSTOP = 1 is allowed;
            // a TSTOP of 0.9 then lies before TOUT.
            run.call.TOUT = 1;
            c.change(run.call);

            // Taken after the advance, which has already evaluated the model in the later cases.
            const int evaluations = run.evaluations;
            const CapturedMessages messages;
            EXPECT_EQ(callCore(run.call, run.model), 1);
            EXPECT_TRUE(messages.contain(c.message)) << messages.text;
            EXPECT_EQ(run.evaluations, evaluations);
        }
}
