/*
 * Fills the buffers behind spatialDistribution() and steps them. The coordinate of
 * spatialDistributionStep falls while the flow is positive, so the outputs hand it -x, and the
 * setup runs from the last point down to the first.
 */
#include "dsmodel/pipe.h"
#include "dsblock5/spatial_distribution.h"
#include "dsmodel/model_error.h"

PipeOutputs spatialDistributionOutputs(std::vector<DelayBuffer>& buffers, int index, double in0, double in1,
                                       double x, int positive, int store) {
    PipeOutputs outputs{};
    spatialDistributionStep(buffers, in0, in1, -x, positive, index, outputs.out0, outputs.out1, store);
    return outputs;
}

int spatialDistributionSetup(std::vector<DelayBuffer>& buffers, int index, int count, double x0,
                             const RealArray& initialPoints, const RealArray& initialValues) {
    modelAssert(initialPoints.ndims == 1, "initialPoints.ndims==1", "Initial Points should be a vector");
    modelAssert(initialValues.ndims == 1, "initialValues.ndims==1", "Initial Values should be a vector");
    modelAssert(initialPoints.dims[0] == initialValues.dims[0],
                "initialPoints.dims[0]==initialValues.dims[0]", "Initial Points and Values should have size");
    const int n = initialPoints.dims[0];
    // Without points there is no last value to begin with, so the pipe starts with 0.
    if (n < 1) return spatialDistributionInit(buffers, index, count, x0, 0);

    // The values flow in one after the other, the last one first.
    const double* const points = initialPoints.data;
    const auto flowIn = [&](double point, double value) {
        PipeOutputs outputs;
        spatialDistributionStep(buffers, value, value, x0 + point, 1, index, outputs.out0, outputs.out1, 1);
    };
    const int result =
        spatialDistributionInit(buffers, index, count, x0 + points[n - 1], initialValues.data[n - 1]);
    for (int i = n - 2; i >= 0; i--) {
        // A first point at exactly 0 flows in twice, at 1e-13 and at 0. The points 0, 0.5, 1 give
        // x0 plus 1, 0.5, 1e-13, 0; the check of points[1] keeps this order falling. That element
        // exists, as the loop runs only for n >= 2.
        if (i == 0 && points[0] == 0 && points[1] > 1e-13) flowIn(1e-13, initialValues.data[0]);
        flowIn(points[i], initialValues.data[i]);
    }
    return result;
}
