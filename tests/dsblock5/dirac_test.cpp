/*
 * Lets small models with three states jump by impulses and compares the states afterwards with
 * results worked out by hand or with the conditions that a solution must meet. A model's
 * derivatives function first calls DiracAllocate with the number of its impulses, then asks for
 * each impulse by number and adds its effect to F. The impulses are solved for and applied to X
 * during start() or event(), so a test sets the states, makes that call and reads X. The
 * derivatives functions are template arguments and carry no data, so changing inputs reach them
 * through the states, the parameter "on" or the global stops.
 */
#include "dsblock/model_under_test.h"
#include "dsblock5/dirac.h"
#include "dsmodel/sections.h"
#include "models/record_flags.h"
#include <array>
#include <cmath>
#include <gtest/gtest.h>
#include <random>

namespace {

// Models with three states and a switch, which starts at 0.
template <void (*derivatives)(ModelCallArguments&, bool on)> const ModelDescription model{
    .variables =
        [] {
            // Static, because the returned span points into the table.
            static const ModelVariableRecord records[] = {
                {Flags::parameter, "on", "", 0, 0, 0, 0, 0},       {Flags::state, "x1", "", 0, 0, 0, 0, 0},
                {Flags::derivative, "der(x1)", "", 0, 0, 0, 0, 0}, {Flags::state, "x2", "", 0, 0, 0, 0, 1},
                {Flags::derivative, "der(x2)", "", 0, 0, 0, 0, 1}, {Flags::state, "x3", "", 0, 0, 0, 0, 2},
                {Flags::derivative, "der(x3)", "", 0, 0, 0, 0, 2}, {Flags::output, "y", "", 0, 0, 0, 0, 0},
            };
            return std::span<const ModelVariableRecord>(records);
        },
    .equations =
        [](ModelCallArguments& call) {
            sections(call, [&] {
                // y repeats x1, which lets a test see whether the outputs are computed again after
                // a jump.
                if (openLevel(call, 1)) call.Y[0] = call.X[0];
                if (openLevel(call, 2)) derivatives(call, call.DP[0]);
                call.instance.whenFired = call.instance.eventModeWord;
            });
        }};

struct Impulses : ModelUnderTest {
    Impulses(const ModelDescription& model, std::vector<double> states) : ModelUnderTest(model) {
        setUp();
        // Has to follow setUp, which fills X with the start values of the table.
        X = std::move(states);
    }
};

void carts(ModelCallArguments& call, bool) {
    DiracAllocate(1, 0);
    // Makes x1 and x2 equal. With masses 1 and 2 the momentum 3 * 1 + 0 * 2 is kept, so both end
    // at 3 / 3 = 1 with an impulse of 2.
    const double impulse = DiracSymmetricImpulse(1, call.X[0], call.X[1], 0);
    call.F[0] = -impulse / 1;
    call.F[1] = impulse / 2;
    call.F[2] = 0;
}
TEST(Dirac, CartsStickTogether) {
    Impulses m(model<carts>, {3, 0, 7});
    EXPECT_EQ(m.start(), 0);
    EXPECT_NEAR(m.X[0], 1, 1e-9);
    EXPECT_NEAR(m.X[1], 1, 1e-9);
    EXPECT_EQ(m.X[2], 7);
    EXPECT_EQ(blockVectors().Y[0], m.X[0]);    // follows the states
}

// Three balls of 2 kg above a stop, which only pushes.
void balls(ModelCallArguments& call, bool) {
    DiracAllocate(3, 0);
    // A ball at -4 needs the impulse 8, as -4 + 8 / 2 = 0. The one at 4 would need -8, which a
    // stop cannot give, so it keeps its speed. Gravity is finite and has no share in a jump.
    for (int i = 0; i < 3; i++) call.F[i] = -9.81 + DiracPositiveImpulse(1, call.X[i], i) / 2;
}
TEST(Dirac, AStopPushesOnly) {
    Impulses m(model<balls>, {-4, 4, 0});
    EXPECT_EQ(m.start(), 0);
    EXPECT_NEAR(m.X[0], 0, 1e-9);
    EXPECT_NEAR(m.X[1], 4, 1e-9);
    EXPECT_NEAR(m.X[2], 0, 1e-9);
    EXPECT_NE(m.messages.find("Negative Impulses ignored!"), std::string::npos);
}

void oneBall(ModelCallArguments& call, bool) {
    DiracAllocate(1, 1);
    call.F[0] = DiracPositiveImpulse(1, call.X[0], 0);
    call.F[1] = call.F[2] = 0;
}
TEST(Dirac, NothingLeftToPush) {
    Impulses m(model<oneBall>, {4, 0, 0});
    EXPECT_EQ(m.start(), 0);
    EXPECT_EQ(m.X[0], 4);
    // With its one impulse dropped, no equation is left, and that must not be reported as a
    // failure to solve.
    EXPECT_EQ(m.messages.find("Error solving"), std::string::npos);
    for (const char* line :
         {"PositiveImpulse v1=4 v2=0", "M[0,0]=1", "N1M[0,0]=1", "Lambda = {0}", "Xnew = {4, 0, 0}"})
        EXPECT_NE(m.messages.find(line), std::string::npos) << line << m.messages;
}

// A stop on the other side lowers the speed that it acts on.
void stopBehind(ModelCallArguments& call, bool) {
    DiracAllocate(1, 0);
    // The sign turns the stop round: from 2 the impulse 2 leads to 0, while from -2 it would have
    // to be -2 and is dropped. What decides is the sign of the impulse, not that of the speed.
    call.F[0] = -DiracPositiveImpulse(1, call.X[0], 0);
    call.F[1] = call.F[2] = 0;
}
TEST(Dirac, AStopMayPushTheOtherWay) {
    for (const auto& [before, after] : {std::pair{2.0, 0.0}, {-2.0, -2.0}}) {
        Impulses m(model<stopBehind>, {before, 0, 0});
        EXPECT_EQ(m.start(), 0);
        EXPECT_NEAR(m.X[0], after, 1e-9);
        EXPECT_EQ(m.messages.find("Negative Impulses ignored!") != std::string::npos, before < 0);
    }
}

// The first ball pulls the second one along by a rod. A stop in its way would only have to pull.
void ballsOnARod(ModelCallArguments& call, bool) {
    DiracAllocate(2, 0);
    // Solved together, the rod gets -1 and the stop -6, so the stop is dropped. The rod must then
    // be solved again without it: 5 - 2 = 1 + 2 = 3. Keeping its -1 would leave the speeds 6 and
    // 0.
    const double rod = DiracSymmetricImpulse(1, call.X[0], call.X[1], 0);
    const double stop = DiracPositiveImpulse(1, call.X[0], 1);
    call.F[0] = -rod + stop;
    call.F[1] = rod;
    call.F[2] = 0;
}
TEST(Dirac, OthersDoNotCountOnADroppedImpulse) {
    Impulses m(model<ballsOnARod>, {5, 1, 0});
    EXPECT_EQ(m.start(), 0);
    EXPECT_NEAR(m.X[0], 3, 1e-9);
    EXPECT_NEAR(m.X[1], 3, 1e-9);
}

// Each stop pushes on the other speed too; x3 tells how light the second body is. Together both stops would
// have to pull.
void coupledStops(ModelCallArguments& call, bool) {
    DiracAllocate(2, 0);
    const double first = DiracPositiveImpulse(1, call.X[0], 0);
    const double second = DiracPositiveImpulse(1, call.X[1], 1);
    const double lightness = call.X[2], coupling = -0.9 * std::sqrt(lightness);
    call.F[0] = first + coupling * second;
    call.F[1] = lightness * second + coupling * first;
    call.F[2] = 0;
}
TEST(Dirac, AStopActsAgainWithoutTheOneThatPullsMost) {
    // Case one: together the stops would need -1 and -0.5. Without the first, the second gives
    // 0.4, and x1 = 0.55 - 0.9 * 0.4 = 0.19. Case two: they would need about -0.84 and -0.34, yet
    // the second has to go, for x3 = 9 makes its impulse count threefold. The first then gives
    // 0.08, and x2 = 0.8 - 2.7 * 0.08 = 0.584.
    const struct {
        std::vector<double> before, after;
    } cases[] = {{{0.55, -0.4, 1}, {0.19, 0, 1}}, {{-0.08, 0.8, 9}, {0, 0.584, 9}}};
    for (const auto& c : cases) {
        Impulses m(model<coupledStops>, c.before);
        EXPECT_EQ(m.start(), 0);
        for (int i = 0; i < 3; i++) EXPECT_NEAR(m.X[i], c.after[i], 1e-9) << i;
    }
}

// The second stop pushes enough for the first one too, though it would have to pull if all three acted.
void threeStops(ModelCallArguments& call, bool) {
    DiracAllocate(3, 0);
    // From -1.75, -2 and 3 the three together would need 3.25, -4 and -3.5. The solution is the
    // second alone with 1: -1.75 + 2 = 0.25, -2 + 2 = 0 and 3 - 1 = 2. Dropping it for good
    // because of its -4 would miss this.
    const double first = DiracPositiveImpulse(1, call.X[0], 0);
    const double second = DiracPositiveImpulse(1, call.X[1], 1);
    const double third = DiracPositiveImpulse(1, call.X[2], 2);
    call.F[0] = 3 * first + 2 * second;
    call.F[1] = 2 * first + 2 * second - third;
    call.F[2] = -second + 2 * third;
}
// Nothing tells which of the two pushes.
void stopsInOnePlace(ModelCallArguments& call, bool) {
    DiracAllocate(2, 0);
    // Any two impulses with the sum 4 bring x1 from -4 to 0, so the equations have no single
    // solution; the speeds do.
    call.F[0] = DiracPositiveImpulse(1, call.X[0], 0) + DiracPositiveImpulse(1, call.X[0], 1);
    call.F[1] = call.F[2] = 0;
}
TEST(Dirac, NoStopIsLeftViolated) {
    const struct {
        const ModelDescription& model;
        std::vector<double> before, after;
    } cases[] = {{model<threeStops>, {-1.75, -2, 3}, {0.25, 0, 2}},
                 {model<stopsInOnePlace>, {-4, 1, 2}, {0, 1, 2}}};
    for (const auto& c : cases) {
        Impulses m(c.model, c.before);
        EXPECT_EQ(m.start(), 0);
        for (int i = 0; i < 3; i++) EXPECT_NEAR(m.X[i], c.after[i], 1e-9) << i;
    }
}

// Each stop keeps its speed on one side, and moves the others too.
struct Stops {
    // effects[i + 3 * j] is what impulse j does to speed i. A side is 1 or -1, the sign that its
    // speed may keep.
    std::array<double, 9> effects;
    std::array<double, 3> sides;
} stops;
void stopsOnBothSides(ModelCallArguments& call, bool) {
    DiracAllocate(3, 0);
    std::fill_n(call.F, 3, 0.);
    for (int j = 0; j < 3; j++) {
        const double impulse = stops.sides[j] * DiracPositiveImpulse(1, call.X[j], j);
        for (int i = 0; i < 3; i++) call.F[i] += stops.effects[i + 3 * j] * impulse;
    }
}
TEST(Dirac, StopsOnBothSidesPushOnlyAsMuchAsTheyMust) {
    // A fixed seed, so a trial number in a failure leads to the same case again.
    std::mt19937 random(1);
    const auto number = [&] { return std::uniform_real_distribution<>(-1, 1)(random); };
    for (int trial = 0; trial < 200; trial++) {
        std::array<double, 9> root;
        std::vector<double> before(3);
        for (double& r : root) r = number();
        for (double& x : before) x = number();
        for (int i = 0; i < 9; i++) {
            // Adds 0.1 on the diagonal to the product of root and its transpose. The matrix is
            // thus symmetric and positive definite, which guarantees exactly one solution.
            stops.effects[i] = i % 4 ? 0 : 0.1;
            for (int k = 0; k < 3; k++) stops.effects[i] += root[i % 3 + 3 * k] * root[i / 3 + 3 * k];
        }
        for (double& side : stops.sides) side = number() < 0 ? -1 : 1;

        Impulses m(model<stopsOnBothSides>, before);
        ASSERT_EQ(m.start(), 0);
        std::array<double, 9> effects = stops.effects;
        std::array<double, 3> impulses;
        // Holds the jumps of the speeds at first; DiracSolve turns them into the impulses that
        // caused them. It works on a copy of the matrix.
        for (int i = 0; i < 3; i++) impulses[i] = m.X[i] - before[i];
        ASSERT_EQ(DiracSolve(effects.data(), 3, impulses.data()), 0);
        for (int i = 0; i < 3; i++) {
            // The conditions of a stop: it does not pull, its speed ends on the permitted side,
            // and it pushes only where the speed ends at 0, so the product vanishes.
            const double push = stops.sides[i] * impulses[i], rest = stops.sides[i] * m.X[i];
            EXPECT_GT(push, -1e-7) << trial;
            EXPECT_GT(rest, -1e-7) << trial;
            EXPECT_NEAR(push * rest, 0, 1e-7) << trial;
        }
    }
}

// x1 jumps by 2 and back by 1; x2 and x3 take up products of the impulse with what changes meanwhile.
void edges(ModelCallArguments& call, bool on) {
    DiracAllocate(1, 1);
    // Gives 2 when the condition becomes true and -1 when it becomes false.
    const double impulse = DiracImpulseEdge(on, 2, -1, 0);
    call.F[0] = impulse;
    call.F[1] = impulse * call.X[0];
    call.F[2] = impulse * (DiracIntegral(on, 1, 0, 0) + DiracImpulseFraction(on, 10, 10, 0));
}
TEST(Dirac, EdgesOfACondition) {
    Impulses m(model<edges>, {3, 0, 0});
    const auto expectStates = [&](std::vector<double> expected) {
        for (int i = 0; i < 3; i++) EXPECT_NEAR(m.X[i], expected[i], 1e-9) << i;
    };
    EXPECT_EQ(m.start(), 0);
    expectStates({3, 0, 0});    // no edge at the start

    blockVectors().DP[0] = 1;
    EXPECT_EQ(m.event(), EventOutcome::restart);
    // x1 goes from 3 to 5 and is 4 on average during the jump, so x2 gains 2 * 4. The integral
    // averages 0.5 and the fraction of 10 averages 5, which gives x3 = 2 * 5.5 = 11.
    expectStates({5, 2 * 4, 2 * (0.5 + 5)});
    for (const char* line : {"Called Handle", "DiracImpulse size=2 edge=entering", "Updating Dirac 0 to 4",
                             "Dirac Integral 0 PreVal 0 fraction 0.5", "Handled dirac impulses by 64 steps"})
        EXPECT_NE(m.messages.find(line), std::string::npos) << line;
    EXPECT_EQ(m.event(), EventOutcome::restart);
    expectStates({5, 8, 11});    // handled already

    blockVectors().DP[0] = 0;
    EXPECT_EQ(m.event(), EventOutcome::restart);
    // On the way back x1 goes from 5 to 4 with the mean 4.5, and the impulse -1 takes this and 5.5
    // away again.
    expectStates({4, 8 - 4.5, 11 - 5.5});

    blockVectors().DP[0] = 1;    // another run knows nothing of this one
    EXPECT_EQ(m.start(), 0);
    expectStates({4, 8 - 4.5, 11 - 5.5});
}

void wrongNumber(ModelCallArguments&, bool) {
    DiracAllocate(1, 0);
    // With one impulse allocated, 0 is the only valid number. The failed start must leave the
    // states as they were.
    DiracSymmetricImpulse(1, 0, 0, 1);
}
// Nothing can make these values equal.
void noEffect(ModelCallArguments& call, bool) {
    DiracAllocate(1, 0);
    DiracSymmetricImpulse(1, call.X[0], call.X[1], 0);
    std::fill_n(call.F, 3, 0);
}
TEST(Dirac, Failures) {
    {
        Impulses m(model<wrongNumber>, {1, 2, 3});
        EXPECT_EQ(m.start(), Status::modelError);
        EXPECT_EQ(m.X, (std::vector<double>{1, 2, 3}));
        EXPECT_NE(m.messages.find("Assertion failed: impulseNr>=0 && impulseNr<Qarela_totalImpulses"),
                  std::string::npos);
    }
    Impulses m(model<noEffect>, {1, 2, 3});
    // Unlike a wrong number, a system without a solution is only reported: start still succeeds,
    // and the states stay.
    EXPECT_EQ(m.start(), 0);
    EXPECT_EQ(m.X, (std::vector<double>{1, 2, 3}));
    EXPECT_NE(m.messages.find(" Error solving Impulse-System! 1"), std::string::npos);
}

}    // namespace
