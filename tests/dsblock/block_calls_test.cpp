/*
 * Drives the block functions the way an integrator does and checks what they compute, how often
 * the model is evaluated and how events, errors and callbacks are passed on. ModelUnderTest sets a
 * model up, starts it and keeps its state, messages and number of evaluations; the block vectors,
 * settings and callbacks are reached through global functions. In most tests setUp comes first,
 * then changes to parameters, then start and single calls. Later tests replace the equations by a
 * small function of their own.
 */
#include "dsblock/model_under_test.h"
#include "dsmodel/termination.h"
#include <fstream>
#include <gtest/gtest.h>
#include <sstream>

using Values = std::vector<double>;

TEST(BlockCalls, Ball) {
    ModelUnderTest ball(ballModel);
    ASSERT_EQ(ball.setUp(), 0);
    ASSERT_EQ(ball.start(), 0);
    EXPECT_EQ(ball.runs, 2);
    // 1e100 means that no time event lies ahead.
    EXPECT_EQ(ball.TEVENT, 1e100);
    EXPECT_EQ(ball.HCROSS, (std::vector{1, -1}));
    // The first value is the second times the acceleration: 9.81 * 0.25 = 2.4525.
    EXPECT_EQ(ball.values(blockP), (Values{2.4525, 0.25, 0}));

    // What was computed at a point is not computed again.
    ball.runs = 0;
    ball.X = {0.5, -2};
    // Marks that show whether a request for the outputs also writes the derivatives; it must not.
    blockVectors().F = {7, 7};
    EXPECT_EQ(ball.values(blockG), Values{0.5});
    EXPECT_EQ(blockVectors().F, (Values{7, 7}));
    EXPECT_EQ(ball.values(blockF, 0, false), (Values{-2, -9.81}));
    EXPECT_EQ(ball.values(blockG, 0, false), Values{0.5});
    EXPECT_EQ(ball.values(blockF, 0, false), (Values{-2, -9.81}));
    // Four requests cost two evaluations: the first for the outputs, the second for the
    // derivatives. The two repeats are answered from what is already there.
    EXPECT_EQ(ball.runs, 2);

    // Crossing functions announce an event; it happens in blockV.
    const auto expectCrossings = [](const Values& Z, double expected) {
        ASSERT_EQ(Z.size(), 2);
        for (const double z : Z) EXPECT_DOUBLE_EQ(z, expected);
    };
    ball.X = {-1e-9, -3};
    expectCrossings(ball.values(blockH), -9.999999e-10);
    EXPECT_EQ(ball.X[1], -3);
    EXPECT_EQ(ball.event(), EventOutcome::restart);
    // The bounce turns -3 into 0.8 * 3 = 2.4. Asking for the crossing functions before did not
    // change the speed.
    EXPECT_DOUBLE_EQ(ball.X[1], 2.4);
    EXPECT_EQ(blockVectors().W[2], 1);
    // After an event the crossing function is moved by 1e-10 away from zero, so that rounding
    // cannot trigger it again at once: -1e-9 becomes -1.1e-9. On the way back 1e-9 therefore gives
    // only 9e-10, and 1.1e-9 once that event is done.
    expectCrossings(blockVectors().Z, -1.1e-9);
    // At the same point a second event finds nothing new, so the ball does not bounce twice.
    EXPECT_EQ(ball.event(), EventOutcome::noRestart);
    EXPECT_DOUBLE_EQ(ball.X[1], 2.4);

    ball.X[0] = 1e-9;
    expectCrossings(ball.values(blockH), 9e-10);
    EXPECT_EQ(ball.event(), EventOutcome::restart);
    EXPECT_DOUBLE_EQ(ball.X[1], 2.4);
    expectCrossings(blockVectors().Z, 1.1e-9);
}

// Flies from event to event: exactly in between, and up to the first change of a crossing function.
struct Flight {
    ModelUnderTest& ball;
    double time = 0;

    // Puts the ball where free fall from X0 has taken it after t and leaves it there; the search
    // below relies on this.
    Values crossings(const Values& X0, double t) {
        ball.X = {X0[0] + X0[1] * t - 9.81 / 2 * t * t, X0[1] - 9.81 * t};
        return ball.values(blockH, time + t);
    }
    EventOutcome toNextEvent() {
        // A copy is needed because each probe overwrites ball.X.
        const Values X0 = ball.X;
        const bool above = crossings(X0, 0)[0] > 0;
        double before = 0, after = 0;
        const auto unchanged = [&](double t) { return (crossings(X0, t)[0] > 0) == above; };
        while (unchanged(after)) after += 1e-3;
        // Bisection: at before the sign is still the old one, at after it has changed. Both stay
        // true in each round, so after is always on the far side of the event.
        while (after - before > 1e-15) {
            const double middle = (before + after) / 2;
            // Neighbouring doubles beyond 8 are more than 1e-15 apart, so the loop would never end
            // there without this.
            if (middle == before || middle == after) break;
            (unchanged(middle) ? before : after) = middle;
        }
        // The last probe may have been on the near side; the event has to happen at after.
        crossings(X0, after);
        time += after;
        return ball.event(time);
    }
};

TEST(BlockCalls, BallBouncesInTime) {
    ModelUnderTest ball(ballModel);
    ASSERT_EQ(ball.setUp(), 0);
    blockVectors().DP[2] = 3;    // the third bounce is the last one
    runSettings().trace = Trace::events;
    ASSERT_EQ(ball.start(), 0);
    Flight flight{ball};
    // The fall from height 1 takes sqrt(2 / 9.81) = 0.45152. Each flight that follows lasts twice
    // the fall time, shortened by 0.8 per bounce: 0.45152 + 2 * 0.8 * 0.45152 = 1.17396, and 2 *
    // 0.64 * 0.45152 more gives 1.75191.
    for (const double bounce : {0.4515236409857309, 1.1739614665629003, 1.7519117270246358}) {
        const bool last = bounce > 1.7;
        EXPECT_EQ(flight.toNextEvent(), last ? EventOutcome::terminate : EventOutcome::restart);
        EXPECT_NEAR(flight.time, bounce, 1e-9);
        if (last) break;
        // A bounce takes two events at almost the same time: the height falls below zero, then
        // rises above it.
        EXPECT_EQ(flight.toNextEvent(), EventOutcome::restart);    // in the air again
        EXPECT_NEAR(flight.time, bounce, 1e-9);
    }
    // Lets go of the log first, so that its text is in the file when it is read.
    simInstance().eventLog = {};
    std::stringstream log;
    log << std::ifstream("eventlog.txt").rdbuf();
    EXPECT_NE(log.str().find("1;4;h < 0;true"), std::string::npos) << log.str();
}

TEST(BlockCalls, ModelErrorCountsForItsPointOnly) {
    ModelUnderTest pendulum(pendulumModel());
    ASSERT_EQ(pendulum.setUp(), 0);
    ASSERT_EQ(pendulum.start(), 0);
    // The length of the rod is a divisor in the equations.
    blockVectors().DP[1] = 0;
    pendulum.values(blockF);
    EXPECT_EQ(pendulum.status, 1);
    EXPECT_NE(pendulum.messages.find("Model error - division by zero: (g) / (rod.length) = (9.81) / (0)"),
              std::string::npos)
        << pendulum.messages;

    blockVectors().DP[1] = 1;
    // The failed evaluation is not kept as a result: the same point is computed again and gives
    // -9.81 / 1 * sin(1.5), and the status is cleared.
    EXPECT_EQ(pendulum.values(blockF, 0, false), (Values{0, -9.7854258185857752}));
    EXPECT_EQ(pendulum.status, 0);
}

TEST(BlockCalls, StartByHomotopy) {
    struct {
        int steps, status;
        const char* message;
    } const cases[] = {{20, 0, "global homotopy-method"},
                       {4, 0, "reducing step size"},
                       {1, 1, "could not solve simplified initialization"}};
    for (const auto& c : cases) {
        ModelUnderTest model(homotopyModel);
        ASSERT_EQ(model.setUp(), 0);
        // This parameter decides how the homotopy goes: 20 succeeds at once, 4 only after smaller
        // steps, and 1 fails.
        blockVectors().DP[1] = c.steps;
        EXPECT_EQ(model.start(), c.status) << c.message;
        EXPECT_NE(model.messages.find(c.message), std::string::npos) << model.messages;
        if (c.status) break;
        EXPECT_NEAR(model.X[0], 2, 1e-11);
        if (c.steps == 20) {
            // The exact count and the single message prove that no step had to be repeated.
            EXPECT_EQ(model.runs, 13);
            EXPECT_EQ(model.messages, "Trying to solve non-linear system using global homotopy-method.");
        }
    }
}

TEST(BlockCalls, TimeEvent) {
    ModelUnderTest model(inputsModel);
    ASSERT_EQ(model.setUp(), 0);
    ASSERT_EQ(model.start(), 0);
    EXPECT_EQ(model.TEVENT, 1.5);
    const double before = model.values(blockF, 1.5)[0];
    EXPECT_EQ(model.event(1.5), EventOutcome::restart);
    EXPECT_EQ(model.TEVENT, 1e100);
    // The time is 1.5 in both calls, yet the value differs by 2: the switch happens in the event,
    // not by reaching its time.
    EXPECT_EQ(model.values(blockF, 1.5)[0], before + 2);
}

TEST(BlockCalls, Jacobian) {
    ModelUnderTest stiff(stiffModel);
    ASSERT_EQ(stiff.setUp(), 0);
    ASSERT_EQ(stiff.start(), 0);
    EXPECT_TRUE(stiff.setup.analyticJacobian);
    Values A(4), elements(2);
    JacobianRequest request{.A = A.data()};
    const BlockPoint point{0, stiff.X.data(), stiff.XD.data(), nullptr};
    EXPECT_EQ(blockJ(point, request), 0);
    EXPECT_EQ(A, (Values{-500.5, 499.5, 499.5, -500.5}));
    // Rows and columns count from zero, so these are the two elements of the second row, 499.5 and
    // -500.5.
    const int rows[] = {1, 1}, columns[] = {0, 1};
    EXPECT_EQ(blockK(point, elements.data(), rows, columns, 2), 0);
    EXPECT_EQ(elements, (Values{499.5, -500.5}));

    // A model that has none does not claim to have delivered it.
    ModelUnderTest ball(ballModel);
    ASSERT_EQ(ball.setUp(), 0);
    EXPECT_EQ(blockJ(point, request), 1);
}

namespace {

// A model of one state whose equations are chosen by the test.
void (*scripted)(ModelCallArguments&);
const ModelVariableRecord oneState[] = {{2, "x", "", 5, 0, 0, 0, 0}, {3, "der(x)", "", 0, 0, 0, 0, 0}};
// The equations look up scripted at each call, so a test must set it before it makes the model.
const ModelDescription scriptedModel{
    .variables = [] { return std::span<const ModelVariableRecord>(oneState); },
    .equations = [](ModelCallArguments& call) { scripted(call); }};

}    // namespace

TEST(BlockCalls, TerminateAtTheStart) {
    scripted = [](ModelCallArguments&) { modelTerminate("enough"); };
    for (const bool knownValues : {false, true}) {
        ModelUnderTest model(scriptedModel);
        ASSERT_EQ(model.setUp(), 0);
        blockVectors().IUSER.knownValues = knownValues;
        // The same terminate is an error at a normal start but is passed over when the start
        // values are known.
        EXPECT_EQ(model.start(), knownValues ? 0 : Status::terminate);
        const char* message = knownValues ? "Ignoring terminate at starting point and continuing simulating."
                                          : "Error: Terminate command at starting point.";
        EXPECT_NE(model.messages.find(message), std::string::npos) << model.messages;
    }
}

TEST(BlockCalls, EventThatEndsAsANewStartDoesSoOnce) {
    // Static because scripted is a plain function pointer, and a lambda that captures would not
    // fit.
    static std::vector<int> demands;
    scripted = [](ModelCallArguments& call) {
        demands.push_back(call.demandLevel);
        modelTerminatePending();
    };
    ModelUnderTest model(scriptedModel);
    ASSERT_EQ(model.setUp(), 0);
    // Forgets evaluations made during the set-up.
    demands.clear();
    EXPECT_EQ(model.event(), EventOutcome::restart);
    // The model asks for an end in both evaluations, but only the first leads to a new start;
    // otherwise this would go on forever.
    EXPECT_EQ(demands, (std::vector<int>{Demand::event, Demand::initialization}));
}

TEST(BlockCalls, ResidualsOfAModelThatIsNoODE) {
    scripted = [](ModelCallArguments& call) {
        call.F[0] = 3 * call.X[0];
        call.computedLevel = 2;
    };
    for (const int modelType : {0, 1}) {
        ModelDescription description = scriptedModel;
        description.modelType = modelType;
        ModelUnderTest model(description);
        ASSERT_EQ(model.setUp(), 0);
        ASSERT_EQ(model.start(), 0);
        model.XD = {4};
        // The state starts at 5, so the equations give 3 * 5 = 15. Type 0 returns this as the
        // derivative, type 1 as a residual, with the given derivative subtracted: 15 - 4 = 11.
        EXPECT_EQ(model.values(blockF), Values{modelType ? 11.0 : 15.0});
    }
}

TEST(BlockCalls, StepEventsAreAskedForOnce) {
    scripted = [](ModelCallArguments&) {};
    ModelUnderTest model(scriptedModel);
    ASSERT_EQ(model.setUp(), 0);
    model.runs = 0;
    EXPECT_FALSE(blockStopQuery());
    blockVectors().IUSER.stepEvent = 1;
    // The query uses the request up, so the next one says no. The callback further down is a
    // second source of the same answer, and neither needs the model.
    EXPECT_TRUE(blockStopQuery());
    EXPECT_FALSE(blockStopQuery());
    blockCallbacks().stepEventWanted = [] { return true; };
    EXPECT_TRUE(blockStopQuery());
    EXPECT_EQ(model.runs, 0);
}

TEST(BlockCalls, Callbacks) {
    ModelUnderTest ball(ballModel);
    ASSERT_EQ(ball.setUp(), 0);
    std::string calls;
    BlockCallbacks& callbacks = blockCallbacks();
    callbacks.interruptGate = [&] { calls += "gate "; };
    callbacks.beforeEvent = [&](const ModelCallArguments&) { return calls += "before ", false; };
    // Asks for a stop after time 1. The output callback then already sees 1 in the status word,
    // and the call returns it too.
    callbacks.runControl = [&](double T) { return calls += "poll ", T > 1; };
    callbacks.outputPoint = [&](ModelCallArguments& call) {
        calls += "output" + std::to_string(call.statusWord) + ' ';
    };
    callbacks.impulses = [&](ModelCallArguments&, bool start) { calls += start ? "first " : "impulses "; };
    const auto callsOf = [&](auto call) {
        calls.clear();
        call();
        return calls;
    };
    // One gate for each of the two evaluations of a start, then the impulses with their start flag
    // set.
    EXPECT_EQ(callsOf([&] { ball.start(); }), "gate gate first ");
    EXPECT_EQ(callsOf([&] { ball.values(blockG); }), "gate ");
    EXPECT_EQ(callsOf([&] { ball.values(blockP, 1); }), "poll output0 gate ");
    EXPECT_EQ(callsOf([&] { ball.values(blockP, 2); }), "poll output1 gate ");
    EXPECT_EQ(ball.status, 1);
    ball.X = {-1, -1};
    EXPECT_EQ(callsOf([&] { ball.event(); }), "before impulses ");
    // The ball has already bounced at this point, so there are no impulses to hand out.
    EXPECT_EQ(callsOf([&] { ball.event(); }), "before ");
}

TEST(BlockCalls, ModelThatIsNotSetUp) {
    ModelUnderTest ball(ballModel);
    // The 7 is a mark: a refused call must leave the caller's memory alone.
    double value = 7, TEVENT;
    const BlockPoint point{0, &value, &value, &value};
    EXPECT_EQ(blockF(ball.info, point, &value), 999);
    // First and last place agree, so the message came only once. They would also agree if it were
    // missing, which the check after next excludes.
    EXPECT_EQ(ball.messages.find("Desired DSblock number doesn't exist."),
              ball.messages.rfind("Desired DSblock number doesn't exist."));
    EXPECT_NE(ball.messages.find("Desired DSblock"), std::string::npos);
    EXPECT_EQ(blockV(ball.info, point, TEVENT), EventOutcome::failure);
    EXPECT_EQ(value, 7);
    EXPECT_EQ(ball.runs, 0);
}
