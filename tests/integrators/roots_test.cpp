/*
 * Tests the search for zeros of crossing functions inside a single step, without an integrator:
 * the interpolation writes the time itself into Y[0], so the expected roots can be read from G.
 * run checks the start at 0 and then searches the step to its end, and resume goes on from where
 * the last search stopped. Both work on the same call, search state and step, so resume needs a
 * run before it. The tests then look at the result, at T0, at JROOT and at what the model was
 * asked or told.
 */
#include "integrators/roots.h"
#include <cmath>
#include <gtest/gtest.h>

namespace {

// A step from 0 to its end, whose solution is the time itself.
struct Search {
    CoreCall call;
    CoreCallbacks model;
    RootSearch s;
    SearchedStep step;
    // Times at which G was called, in order, including calls that failed.
    std::vector<double> evaluated;

    // The lambdas in step and model capture this, so a Search has to stay where it was built;
    // those in a copy would still write to the first object.
    Search(std::vector<int> directions, std::function<Evaluation(double t, double* G)> G, double end = 1)
        : step{0, end, 6e-14, [this](double t) { call.Y[0] = t; }} {
        call.NG = int(directions.size());
        call.JCROSS = directions;
        call.Y = {0};
        // Far behind the step in its own direction, also for a negative end, so that TOUT doesn't
        // cut the search unless a test moves it.
        call.TOUT = 100 * end;
        model.G = [this, G](double t, const double* Y, double* GOUT) {
            // The solution must have been interpolated to t before G is called there; otherwise Y
            // would still belong to another time.
            EXPECT_EQ(Y[0], t);
            evaluated.push_back(t);
            return G(t, GOUT);
        };
    }
    RootResult run() {
        const RootResult start = startRootSearch(call, model, s, step);
        if (start != RootResult::none) return start;
        // The step begins at 0, so its length H is also the time at its end. A start that fails
        // returns before this line and leaves TN as it was.
        step.TN = step.H;
        return searchRoots(call, model, s, step);
    }
    RootResult resume() {
        // The last search ended at T0, so the rest of the step is searched from there.
        s.TLAST = s.T0;
        return resumeRootSearch(call, model, s, step);
    }
};

}    // namespace

using Marks = std::vector<int>;

TEST(Roots, FindsTheFirstChangeInADirectionThatCounts) {
    // G[0] falls through zero at 0.3 and G[1] rises through it at 0.7, as 0.7 cubed is 0.343. With
    // directions {1, 0} the fall at 0.3 doesn't count and the root is 0.7; with {1, -1} neither
    // change counts. A root of -1 stands for none, as for the step that already ends at 0.2.
    const struct {
        Marks directions;
        double end, root;
        Marks marks;
    } cases[] = {{{0, 0}, 1, 0.3, {1, 0}}, {{0, 1}, 1, 0.3, {1, 0}},   {{1, 0}, 1, 0.7, {0, 1}},
                 {{1, -1}, 1, -1, {0, 0}}, {{-1, -1}, 1, 0.3, {1, 0}}, {{0, 0}, 0.6, 0.3, {1, 0}},
                 {{0, 0}, 0.2, -1, {0, 0}}};
    for (const auto& c : cases) {
        Search search(
            c.directions,
            [](double t, double* G) {
                G[0] = std::exp(0.3) - std::exp(t);
                G[1] = std::pow(t, 3) - 0.343;
                return Evaluation::done;
            },
            c.end);
        EXPECT_EQ(search.run(), c.root < 0 ? RootResult::none : RootResult::root);
        EXPECT_EQ(search.call.JROOT, c.marks);
        // Without a root, T0 has to arrive at the end of the step.
        EXPECT_NEAR(search.s.T0, c.root < 0 ? c.end : c.root, 2e-12);
        EXPECT_EQ(search.call.Y[0], search.s.T0);
        // Halving an interval of 1 down to 2e-12 would take nearly 40 evaluations, so the search
        // has to converge faster than that.
        EXPECT_LT(search.evaluated.size(), 20u);
        EXPECT_EQ(search.call.intControl.crossings, int(search.evaluated.size()));
    }
}

TEST(Roots, GoesBackInTimeToo) {
    Search search(
        {0},
        [](double t, double* G) {
            // Seen backwards from 0 to -1, this falls from 0.25 to -0.75 and passes zero at -0.25.
            G[0] = t + 0.25;
            return Evaluation::done;
        },
        -1);
    EXPECT_EQ(search.run(), RootResult::root);
    EXPECT_NEAR(search.s.T0, -0.25, 2e-12);
    EXPECT_EQ(search.resume(), RootResult::none);
    EXPECT_EQ(search.s.T0, -1);
}

TEST(Roots, LeavesWhatLiesBehindTOUTToTheNextCall) {
    Search search({0}, [](double t, double* G) {
        G[0] = t - 0.5;
        return Evaluation::done;
    });
    search.call.TOUT = 0.4;
    EXPECT_EQ(search.run(), RootResult::none);
    // The step reaches to 1, but the search must stop at TOUT exactly and leave the root at 0.5
    // unreported.
    EXPECT_EQ(search.s.T0, 0.4);
    // The root now lies 1e-14 before TOUT. It is reported, but at TOUT itself and not at a
    // separate time just before it.
    search.call.TOUT = 0.5 + 1e-14;
    EXPECT_EQ(search.resume(), RootResult::root);
    EXPECT_EQ(search.s.T0, search.call.TOUT);    // a rounding error away
}

TEST(Roots, RefusesAFunctionThatStaysZeroAtTheStart) {
    Search touches({0}, [](double t, double* G) {
        // Zero at the start is allowed if the function leaves it: t is 0 there and positive
        // afterwards, so neither an error nor a root is reported.
        G[0] = t;
        return Evaluation::done;
    });
    EXPECT_EQ(touches.run(), RootResult::none);
    Search stays({0}, [](double, double* G) {
        G[0] = 0;
        return Evaluation::done;
    });
    EXPECT_EQ(stays.run(), RootResult::staysZero);
}

TEST(Roots, ReportsAFunctionAgainThatStaysZeroBehindItsRoot) {
    Search search({0}, [](double t, double* G) {
        // Negative before 0.5 and exactly 0 from there on, so no change of sign follows the first
        // root. The second search must still report a root, at a later time, because the value has
        // stayed zero.
        G[0] = std::min(t - 0.5, 0.0);
        return Evaluation::done;
    });
    EXPECT_EQ(search.run(), RootResult::root);
    const double first = search.s.T0;
    EXPECT_EQ(search.resume(), RootResult::root);
    EXPECT_GT(search.s.T0, first);
    EXPECT_EQ(search.call.JROOT, Marks{1});
}

// The model has no crossing functions behind 0.6.
TEST(Roots, GetsRoundAFailure) {
    // A root at 0.2 lies before the part that fails and must be found as usual, although G can't
    // be evaluated at the end of the step. A root at 0.9 lies inside that part and can't be
    // located.
    for (double root : {0.2, 0.9}) {
        Search search({0}, [root](double t, double* G) {
            // Written before the failure is returned, so that a search which used the value all
            // the same would be spoiled by it.
            G[0] = NAN;
            if (t > 0.6) return Evaluation::failed;
            G[0] = t - root;
            return Evaluation::done;
        });
        const RootResult result = search.run();
        if (root == 0.2) {
            EXPECT_EQ(result, RootResult::root);
            EXPECT_NEAR(search.s.T0, root, 2e-12);
            EXPECT_EQ(search.call.JROOT, Marks{1});
        } else {
            EXPECT_EQ(result, RootResult::rootAfterFailure);
            EXPECT_EQ(search.s.T0, 0.5);    // the first point that works
            // Up to 0.5 the function t - 0.9 is negative throughout, so no crossing may be marked.
            EXPECT_EQ(search.call.JROOT, Marks{0});
        }
    }
}

TEST(Roots, FailsAtTheStartAndBehindARootWithTheModel) {
    // Captured by reference, so the test can switch the model off and on between calls on the same
    // search.
    bool works = false;
    Search search({0}, [&](double t, double* G) {
        G[0] = t - 0.5;
        return works ? Evaluation::done : Evaluation::failed;
    });
    EXPECT_EQ(search.run(), RootResult::failed);
    works = true;
    // A failed start doesn't use up the search: the same object can be started again once the
    // model works.
    EXPECT_EQ(search.run(), RootResult::root);
    works = false;
    EXPECT_EQ(search.resume(), RootResult::failed);
}

// DASSL tells the model which times are accepted; a model with algebraic equations hears of trials as well.
TEST(Roots, AnnouncesAcceptedTimes) {
    using Announcements = std::vector<std::pair<double, int>>;
    // Each announcement is a time with its kind. The expected ones in first must open what the
    // model hears and those in last must close it; what comes between is left open. A root of 2
    // lies outside the step, so those rows expect the end of the step, 1, as the accepted time.
    const struct {
        int method, modelType;
        double root;
        Announcements first, last;
    } cases[] = {{8, 0, 0.5, {}, {{0.5, 1}}},
                 {8, 0, 2, {}, {{1, 1}}},
                 {8, 1, 0.5, {{1, 15}, {1, 15}}, {{0.5, -2}}},
                 {8, 1, 2, {}, {{1, 1}}},
                 {9, 1, 0.5, {}, {}}};
    for (const auto& c : cases) {
        Search search({0}, [&](double t, double* G) {
            G[0] = t - c.root;
            return Evaluation::done;
        });
        search.call.method = c.method;
        search.call.modelType = c.modelType;
        Announcements heard;
        search.model.stepAccepted = [&](double t, int kind) { heard.emplace_back(t, kind); };
        search.run();
        // Enough entries for both lists, so that the comparisons below neither overlap nor read
        // past the end of heard.
        ASSERT_GE(heard.size(), c.first.size() + c.last.size());
        EXPECT_TRUE(std::equal(c.first.begin(), c.first.end(), heard.begin()));
        // Compared from the back, which lines up the ends of both lists whatever their lengths.
        EXPECT_TRUE(std::equal(c.last.rbegin(), c.last.rend(), heard.rbegin()));
    }
}

TEST(Roots, ShowTheSearchedIntervalToAWatcher) {
    Search search({0, 0}, [](double t, double* G) {
        G[0] = t - 0.5;
        G[1] = t + 1;
        return Evaluation::done;
    });
    // Counted because the expectations inside the callback would go unnoticed if it were never
    // called.
    int searches = 0;
    search.model.searched = [&](double T0, const double* G0, double T1, const double* G1, const int* marks,
                                bool found) {
        searches++;
        EXPECT_EQ(T0, 0);
        EXPECT_EQ(G0[0], -0.5);
        // The interval ends at the root and not at the end of the step, so G[1] is 0.5 + 1 = 1.5
        // there.
        EXPECT_NEAR(T1, 0.5, 2e-12);
        EXPECT_NEAR(G1[1], 1.5, 2e-12);
        EXPECT_EQ(marks[0], 1);
        EXPECT_EQ(marks[1], 0);
        EXPECT_TRUE(found);
    };
    search.run();
    EXPECT_EQ(searches, 1);
}
