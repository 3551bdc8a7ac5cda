/*
 * Drives whole models through evaluation calls and checks the status, the vectors, the number of
 * passes and the messages. Some models are ready-made, others are scripted by a lambda that counts
 * its passes or provokes a condition. The tests share one counter and one list of messages, so a
 * test resets what it uses before it compares. A new point needs evaluateAnew, while evaluate goes
 * on with what is already computed at the present one.
 */
#include "dsmodel/homotopy.h"
#include "dsmodel/model_with_vectors.h"
#include "dsmodel/scripted_model.h"
#include "dsmodel/section_end.h"
#include "dsmodel/sections.h"
#include "dsmodel/termination.h"
#include "instance/sim_instance.h"
#include "models/models.h"
#include <gtest/gtest.h>

static int runs = 0;
static std::vector<std::string> messages;
static void collectMessages() {
    messages.clear();
    // The callback captures nothing and writes to the static list, so it may stay in place after a
    // test has ended.
    simInstance().log.messageCallback = [](int, const std::string& text) {
        messages.push_back(text);
        return 0;
    };
}

TEST(Ball, Calls) {
    ModelWithVectors ball(ballModel);
    ASSERT_EQ(ball.evaluate(Demand::initialization), 0);
    EXPECT_EQ(ball.DUSER.nextTimeEvent, 1e100);
    EXPECT_EQ(ball.W[0], 2.4525);
    EXPECT_EQ(ball.W[1], 0.25);

    // Each level is computed when it is asked for, and only once.
    ball.X = {0.5, -2};
    const std::vector<double> before = ball.F;
    EXPECT_EQ(ball.evaluateAnew(Demand::outputs), 0);
    EXPECT_EQ(ball.Y[0], 0.5);
    EXPECT_EQ(ball.F, before);
    EXPECT_EQ(ball.evaluate(Demand::derivatives), 0);
    EXPECT_EQ(ball.F, (std::vector<double>{-2, -9.81}));

    // An event happens only when the call says so, and once.
    struct {
        double h;
        int demand, status;
        double v, crossing;
    } const calls[] = {{-1e-9, Demand::crossings, 0, -3, -9.999999e-10},
                       {-1e-9, Demand::event, 0, 2.4, -1.1e-9},
                       {-1e-9, Demand::event, Status::nothingChanged, 2.4, -1.1e-9},
                       {1e-9, Demand::crossings, 0, 2.4, 9e-10},
                       {1e-9, Demand::event, 0, 2.4, 1.1e-9}};
    // Set once, before the loop, so that the speed after the bounce carries over from call to call
    // while the height is given anew.
    ball.X[1] = -3;
    for (const auto& c : calls) {
        ball.X[0] = c.h;
        EXPECT_EQ(ball.evaluateAnew(c.demand), c.status);
        EXPECT_DOUBLE_EQ(ball.X[1], c.v);
        EXPECT_DOUBLE_EQ(ball.Z[0], c.crossing);
        EXPECT_DOUBLE_EQ(ball.Z[1], c.crossing);
    }
    EXPECT_EQ(ball.W[2], 1);
}

TEST(Pendulum, AModelErrorLeavesNothingComputed) {
    ModelWithVectors pendulum(pendulumModel());
    ASSERT_EQ(pendulum.evaluate(Demand::initialization), 0);
    double& length = pendulum.DP[1];
    length = 0;
    EXPECT_EQ(pendulum.evaluateAnew(Demand::derivatives), Status::modelError);
    length = 1;
    // No new point is announced here. The rates come out right only because the failed call left
    // no level marked as computed.
    EXPECT_EQ(pendulum.evaluate(Demand::derivatives), 0);
    EXPECT_EQ(pendulum.F, (std::vector<double>{0, -9.7854258185857752}));
}

// A model that counts its passes.
template <const ModelDescription& model> static ModelDescription counted() {
    runs = 0;
    ModelDescription description = model;
    description.equations = [](ModelCallArguments& call) {
        runs++;
        model.equations(call);
    };
    return description;
}

TEST(Homotopy, LeadsFromTheSimplifiedStartToTheActualOne) {
    // Fewer steps make the way harder. With 20 one message is enough, with 4 the homotopy has to
    // shorten its steps but still arrives at 2, and with 1 even the simplified start fails and the
    // state stays 0.
    struct {
        int steps, status;
        double x;
        const char* lastMessage;
    } const cases[] = {{20, 0, 2, "Trying to solve non-linear system using global homotopy-method."},
                       {4, 0, 2, "Error: reducing step size for homotopy."},
                       {1, 1, 0, "Error: could not solve simplified initialization for homotopy method."}};
    for (const auto& c : cases) {
        collectMessages();
        ModelWithVectors model(counted<homotopyModel>());
        model.DP[1] = c.steps;
        EXPECT_EQ(model.evaluate(Demand::initialization), c.status);
        EXPECT_NEAR(model.X[0], c.x, 1e-9);
        ASSERT_FALSE(messages.empty());
        EXPECT_EQ(messages.back(), c.lastMessage);
        if (c.steps == 20) {
            EXPECT_EQ(runs, 13);
            EXPECT_EQ(messages.size(), 1u);
        }
    }
}

TEST(Homotopy, GivesUpWhereNoStepHelps) {
    // The three places to fail: at the simplified problem itself, on the first step away from it,
    // and on the way after a good start.
    const struct {
        double solvableUpTo;
        const char* lastMessage;
    } cases[] = {{-1, "Error: could not solve simplified initialization for homotopy method."},
                 {0, "Error: adaptive homotopy method could not start using actual - check that actual and "
                     "simplified arguments are similar."},
                 {0.35, "Error: adaptive homotopy method got stuck after starting. Can set scripting flag "
                        "Advanced.DebugHomotopy=true; simulate again, and open continuation.csv to "
                        "investigate"}};
    for (const auto& c : cases) {
        collectMessages();
        ScriptedModel model(
            [&](ModelCallArguments& call) {
                sections(call, [&] {
                    if (!openInitialEquations(call)) return;
                    // With 1 as the actual and 0 as the simplified value, the result is the
                    // progress itself. Outside the homotopy it is 1, which is more than any case
                    // can solve, so the plain try fails and the homotopy begins.
                    const double progress = modelHomotopy(1, 0, call.instance);
                    // Each try starts from the last values that were a solution.
                    if (call.instance.homotopyActive && progress > 0) {
                        EXPECT_LE(call.W[0], c.solvableUpTo);
                    }
                    // Written before the failure is noted. If a failed try were not taken back,
                    // the next one would find this value in the check above.
                    call.W[0] = progress;
                    if (progress > c.solvableUpTo) call.instance.errorCode = Status::modelError;
                    if (call.instance.errorCode == 0) endOfInitialization(call);
                });
            },
            {.a = {.atStart = true}});
        EXPECT_EQ(model.evaluate(Demand::initialization), Status::modelError);
        EXPECT_EQ(messages.back(), c.lastMessage);
        // The next initialization begins from the beginning.
        EXPECT_EQ(model.evaluate(Demand::initialization), Status::modelError);
        EXPECT_EQ(messages.back(), c.lastMessage);
    }
}

// What ends the iteration of an event

TEST(Events, AnEndlessOneFailsAfterItsLastIterationWasLogged) {
    collectMessages();
    ScriptedModel model(
        [&](ModelCallArguments& call) {
            runs++;
            // Changes the variable in every pass after time 0, so an event never settles, while
            // the initialization at time 0 does.
            if (call.time > 0) call.W[0]++;
            modelPreUpdate(call, SectionEnd::simulation);
        },
        {.a = {Change::state}});
    model.settings.eventIterationLimit = 5;
    ASSERT_EQ(model.evaluate(Demand::initialization), 0);
    runs = 0;
    EXPECT_EQ(model.evaluateAnew(Demand::event, 2.5), Status::modelError);
    // Five iterations are allowed and one more is run for the log. Each adds 1, hence a = 6 in the
    // message.
    EXPECT_EQ(runs, 6);
    EXPECT_EQ(model.computedLevel, 0);
    EXPECT_EQ(messages,
              (std::vector<std::string>{
                  "", "On the final iteration for restart conditions we get:", "  Variable a = 6 at time 2.5",
                  "", "ERROR: Finding consistent restart conditions failed at time:  2.5", ""}));
    EXPECT_EQ(model.IUSER.trace, Trace::events);    // for the run's own row
    // The next call puts the trace back.
    model.evaluate(Demand::derivatives);
    EXPECT_EQ(model.IUSER.trace, 0);
}

TEST(Events, ARequestRunsThePassAgain) {
    for (const int requests : {1, 3, 100}) {
        ScriptedModel model([&](ModelCallArguments& call) {
            // With 3 requests, passes 1 to 3 ask for another and the fourth does not. Only then is
            // the second section reached, so it counts to 1 however many passes came before. With
            // 100 requests the limit comes first and it stays 0.
            sections(call, [&] { call.instance.restartRequest = ++runs <= requests; });
            sections(call, [&] { call.W[0]++; });    // not after a request
        });
        runs = 0;
        const bool ends = requests < 25;
        EXPECT_EQ(model.evaluate(Demand::derivatives), ends ? 0 : Status::modelError);
        EXPECT_EQ(model.a, ends);
    }
}

TEST(Events, TheModelMayEndTheRun) {
    collectMessages();
    const std::pair<void (*)(), int> ends[] = {{[] { modelTerminate("enough"); }, Status::terminate},
                                               {modelTerminatePending, Status::terminatePending}};
    for (const auto& [end, status] : ends) {
        ScriptedModel model([&](ModelCallArguments& call) {
            // Ending twice must report once: the list below holds a single pair of messages, and
            // the pending end adds none.
            sections(call, [&] { end(), end(); });
            sections(call, [&] { call.W[0] = 1; });
        });
        EXPECT_EQ(model.evaluate(Demand::derivatives), status);
        EXPECT_EQ(model.a, status == Status::terminate);    // the pass goes on to its end
    }
    EXPECT_EQ(messages, (std::vector<std::string>{"Simulation successfully terminated", "enough"}));
}

TEST(Calls, DelaysNeedAnInitialization) {
    ModelWithVectors echo(echoModel);
    // The buffers of the delays are set up by the initialization, so a call before it has to fail.
    EXPECT_EQ(echo.evaluate(Demand::derivatives), Status::modelError);
    ASSERT_EQ(echo.evaluate(Demand::initialization), 0);
    EXPECT_EQ(echo.evaluateAnew(Demand::derivatives), 0);
}

TEST(Calls, InsideACallOnlyAnInitializationRuns) {
    // Derivatives are refused with status 1, auxiliaries leave the status as it was, and an
    // initialization runs in two passes. The last number counts the passes of the inner call.
    for (const auto& [demand, status, inner] : {std::tuple{Demand::derivatives, 1, 0},
                                                {Demand::auxiliaries, 7, 0},
                                                {Demand::initialization, 0, 2}}) {
        int innerRuns = 0, innerStatus = -1;
        // The lambda needs the model that is still being built from it. The pointer is set before
        // the first evaluation, so it is never null when used.
        ScriptedModel* self = nullptr;
        ScriptedModel model([&](ModelCallArguments&) {
            runs++;
            if (innerStatus < 0) {
                // Both are set before the nested call, since an initialization runs these same
                // equations again: without the 0 it would nest without end. The counter then holds
                // only the inner passes.
                innerStatus = runs = 0;
                ModelCallArguments nested = self->arguments(demand, 0);
                // A mark that no status here equals, so that an untouched status can be told from
                // a written one.
                nested.statusWord = 7;
                modelEvaluate(self->model, nested);
                innerStatus = nested.statusWord;
                innerRuns = runs;
                // The inner call must not release the instance while the outer one is still at
                // work. Only after the outer call is the word 0 again.
                EXPECT_EQ(modelInstance().busyWord, 1);
            }
        });
        self = &model;
        EXPECT_EQ(model.evaluate(Demand::terminal), Status::nothingChanged);
        EXPECT_EQ(innerStatus, status);
        EXPECT_EQ(innerRuns, inner);
        EXPECT_EQ(modelInstance().busyWord, 0);
    }
}
