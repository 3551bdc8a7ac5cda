/*
 * Runs methods 5 and 6 through the shared suites, checks their coefficient tables and then the way
 * their calls end. For the tables, Forest builds the rooted trees up to the order of a pair, and
 * expectOrder() holds both sets of weights against the conditions that these trees give. The Dopri
 * tests cover tolerances, warnings, failures and outputs that need no step.
 */
#include "integrators/dopri/tables.h"
#include "method_suites.h"

INSTANTIATE_TEST_SUITE_P(DOPRI5, AnyMethod, testing::Values(TestedMethod{5}));
INSTANTIATE_TEST_SUITE_P(DOPRI5, VariableSteps, testing::Values(TestedMethod{5}));
INSTANTIATE_TEST_SUITE_P(DOPRI8, AnyMethod, testing::Values(TestedMethod{6}));
INSTANTIATE_TEST_SUITE_P(DOPRI8, VariableSteps, testing::Values(TestedMethod{6}));

namespace {

// A rooted tree stands for one term in the expansion of a step.
struct Tree {
    int order;
    double density;
    std::vector<double> stageValues;
};

struct Forest {
    const RungeKuttaPair& pair;
    std::vector<Tree> trees = {};

    // Multiplies in one more branch: stage i gets the sum of its coefficients times the branch's
    // values at the stages before it. The sum stops before i because the methods are explicit.
    std::vector<double> joined(std::vector<double> values, const Tree& branch) const {
        for (int i = 0; i < pair.stages; i++) {
            double sum = 0;
            for (int j = 0; j < i; j++) sum += pair.coefficients[i][j] * branch.stageValues[j];
            values[i] *= sum;
        }
        return values;
    }

    // Hangs branches from the given one on under a root until no nodes are left.
    void grow(int order, int nodesLeft, size_t branch, double density, const std::vector<double>& values) {
        // The density is the order times the densities of the branches. A root with two leaves has
        // 3 * 1 * 1 = 3, a chain of three nodes 3 * 2 = 6.
        if (nodesLeft == 0) {
            trees.push_back({order, density * order, values});
            return;
        }
        // The trees lie in ascending order, so the loop can stop at the first that is too large;
        // this also keeps it off trees added meanwhile. Going on from the current branch instead
        // of the first builds each set of branches once and still lets a branch repeat.
        for (; branch < trees.size() && trees[branch].order <= nodesLeft; branch++)
            grow(order, nodesLeft - trees[branch].order, branch, density * trees[branch].density,
                 joined(values, trees[branch]));
    }
};

}    // namespace

static void expectOrder(const RungeKuttaPair& pair, size_t trees, size_t treesOfLowerOrder) {
    Forest forest{pair};
    for (int order = 1; order <= pair.order; order++)
        forest.grow(order, order - 1, 0, 1, std::vector<double>(pair.stages, 1));
    ASSERT_EQ(forest.trees.size(), trees);
    for (size_t k = 0; k < trees; k++) {
        double sum = 0, lowerSum = 0;
        for (int i = 0; i < pair.stages; i++) {
            sum += pair.weights[i] * forest.trees[k].stageValues[i];
            lowerSum += pair.lowerWeights[i] * forest.trees[k].stageValues[i];
        }
        EXPECT_NEAR(sum, 1 / forest.trees[k].density, 1e-13) << "tree " << k;
        // The trees are sorted by order, so the conditions for the lower weights are the first
        // ones.
        if (k >= treesOfLowerOrder) continue;
        EXPECT_NEAR(lowerSum, 1 / forest.trees[k].density, 1e-13) << "tree " << k;
    }
    // The second tree, a root with one leaf, has the row sums of the coefficients as its values,
    // and these must equal the nodes.
    for (int i = 0; i < pair.stages; i++)
        EXPECT_NEAR(pair.nodes[i], forest.trees[1].stageValues[i], 1e-13) << "stage " << i;
}

TEST(DormandPrince, FulfilsAllOrderConditions) {
    // There are 1, 1, 2, 4 and 9 trees of orders 1 to 5: 17 in all, 8 up to order 4. Orders 6 to 8
    // add 20, 48 and 115, which makes 85 up to order 7 and 200 up to order 8.
    expectOrder(DOPRI5, 17, 8);
    expectOrder(DOPRI8, 200, 85);
}

class Dopri : public testing::TestWithParam<int> {
protected:
    const int method = GetParam();
};
INSTANTIATE_TEST_SUITE_P(Methods, Dopri, testing::Values(5, 6));

TEST_P(Dopri, TakesTheTolerancesOfTheFirstState) {
    Integration run(method, oscillator, 1e-6, 1e-6), other(method, oscillator, 1e-6, 1e-6);
    other.call.RTOL[1] = other.call.ATOL[1] = 1;
    ASSERT_TRUE(run.advance(20));
    ASSERT_TRUE(other.advance(20));
    EXPECT_EQ(run.call.Y, other.call.Y);
}

TEST_P(Dopri, RaisesATooSmallTolerance) {
    Integration run(method, growth, 0, 1e-9);
    EXPECT_EQ(run.callOnce(1), CallStatus::tolerancesTooSmall);
    EXPECT_DOUBLE_EQ(run.call.RTOL[0], 3e-14);
    EXPECT_EQ(run.evaluations, 0);
    EXPECT_EQ(run.callOnce(1), CallStatus::reached);
    EXPECT_LT(run.error(growth.end, 1e-8, 0), 1);
}

TEST_P(Dopri, GoesOnAfterAWarningOfMuchWork) {
    Integration run(method, oscillator, 1e-10, 1e-10);
    EXPECT_EQ(run.callOnce(5000), CallStatus::muchWork);
    EXPECT_EQ(run.call.intControl.steps, 501);
    ASSERT_TRUE(run.advance(5000));
    EXPECT_NEAR(run.call.Y[0], std::cos(5000.), 1e-5);
    EXPECT_EQ(run.call.intControl.evaluations, run.evaluations);
}

TEST_P(Dopri, WarnsOnceOfOutputsThatLieTooClose) {
    Integration run(method, growth, 1e-3, 1e-3);
    int warnings = 0;
    // The same output is asked for again until it is reached, so the counter takes in every other
    // status.
    for (int i = 1; i <= 300; i++)
        while (run.callOnce(i * 1e-3) != CallStatus::reached) warnings++;
    EXPECT_EQ(warnings, 1);
    EXPECT_NEAR(run.call.Y[0], std::exp(0.3), 1e-4);
}

TEST_P(Dopri, GoesOnAfterAFailureOnlyWithLargerTolerances) {
    const Problem jump = {"jump", 0,     1,
                          {0},    {0.5}, [](double t, const double*, double* yp) {
                              yp[0] = t > 0.5; }};
    // Without ATOL a state of zero has a weight of zero.
    Integration run(method, jump, 1e-6, 0);
    EXPECT_EQ(run.callOnce(1), CallStatus::zeroWeight);
    EXPECT_FALSE(run.advance(1));

    // advance() does not set the state to resume after a failure, so the test does it. Without the
    // larger ATOL the call would fail again, as it just did.
    run.call.INFO.state = CallState::resume;
    run.call.ATOL[0] = 1e-6;
    ASSERT_TRUE(run.advance(1));
    EXPECT_LT(run.error(jump.end, 0, 1e-4), 1);
}

TEST_P(Dopri, ReachesAnOutputHereOrNearbyWithoutAStep) {
    Integration run(method, growth, 1e-6, 1e-6);
    EXPECT_EQ(run.callOnce(0), CallStatus::reached);
    EXPECT_EQ(run.evaluations, 1);
    ASSERT_TRUE(run.advance(1));
    const int evaluations = run.evaluations;
    ASSERT_TRUE(run.advance(1 + 1e-13));
    // The tiny distance costs one evaluation and no step.
    EXPECT_EQ(run.evaluations, evaluations + 1);
    EXPECT_FALSE(run.advance(run.call.T));    // no way to go
}
