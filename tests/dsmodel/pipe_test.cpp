/*
 * Checks the transport of a profile through a pipe that is stored in a delay buffer. Each test
 * sets up buffer 0 with points and values and then asks what leaves, or expects the setup to fail.
 */
#include "dsblock5/delay.h"
#include "dsmodel/pipe.h"
#include "matrixop/model_errors.h"
#include "matrixop/real_arrays.h"

namespace {

struct Pipe : testing::Test {
    std::vector<DelayBuffer> buffers{1};
    Pipe() { delayAllocate(buffers, 2000); }
    ~Pipe() { ResetMarks(); }
};

TEST_F(Pipe, GivesBackItsProfile) {
    const double x0 = 0;
    spatialDistributionSetup(buffers, 0, 100, x0, RealVectorConstruct({0, 0.5, 1}),
                             RealVectorConstruct({1, 2, 3}));
    // It flows forward with 7 coming in. What leaves was that far from the high end.
    const std::pair<double, double> leaving[] = {{0, 3}, {0.25, 2.5}, {0.5, 2}, {0.9, 1.2}, {1.1, 7}};
    for (const auto& [x, value] : leaving)
        EXPECT_NEAR(spatialDistributionOutputs(buffers, 0, 7, 0, x, 1, 1).out0, value, 0.01) << x;
}

TEST_F(Pipe, WithoutPointsIsEmpty) {
    spatialDistributionSetup(buffers, 0, 100, 2, RealAllocate({0}), RealAllocate({0}));
    // The result is 0 although 7 is given at both ends.
    EXPECT_EQ(spatialDistributionOutputs(buffers, 0, 7, 7, -2, 1, 0).out0, 0);
}

TEST_F(Pipe, NeedsAValueForEachPoint) {
    const RealArray matrix = RealAllocate({2, 1}), two = RealAllocate({2}), three = RealAllocate({3});
    const auto setup = [&](const RealArray& points, const RealArray& values) {
        // The inner function runs after setup has returned. Its references stay good because they
        // lead to the arrays named above, so no temporary may be passed.
        return [&] { spatialDistributionSetup(buffers, 0, 100, 0, points, values); };
    };
    // The matrix has as many elements as the vector of two, so only its number of dimensions can
    // be at fault.
    expectFailure("initialPoints.ndims==1", "Initial Points should be a vector", setup(matrix, two));
    expectFailure("initialValues.ndims==1", "Initial Values should be a vector", setup(two, matrix));
    expectFailure("initialPoints.dims[0]==initialValues.dims[0]",
                  "Initial Points and Values should have size", setup(two, three));
}

}    // namespace
