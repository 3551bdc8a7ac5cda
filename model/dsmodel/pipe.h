#pragma once
#include "array_records.h"
#include "delay_buffer.h"

// spatialDistribution() as the model writes it: x grows while the flow is positive.

// Fills a pipe whose low end is at x0. The values hold at the points, which go from 0 to 1.
int spatialDistributionSetup(std::vector<DelayBuffer>& buffers, int index, int count, double x0,
                             const RealArray& initialPoints, const RealArray& initialValues);

struct PipeOutputs {
    double out0, out1;    // what leaves the pipe, and the value at its other end
};
PipeOutputs spatialDistributionOutputs(std::vector<DelayBuffer>& buffers, int index, double in0, double in1,
                                       double x, int positive, int store);
