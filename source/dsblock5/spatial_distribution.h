#pragma once
#include "delay_buffer.h"

// spatialDistribution(): what flows through a pipe of length 1. x is the position of its low end, which falls
// while the flow is positive.

// Fills the pipe with one value. About count / 10 points are made.
int spatialDistributionInit(std::vector<DelayBuffer>& buffers, int index, int count, double x0, double value);

// in0 flows in at the low end when the flow is positive, else in1 at the high end; it is taken in when store
// is set. out0 is what leaves, out1 the value at the other end.
void spatialDistributionStep(std::vector<DelayBuffer>& buffers, double in0, double in1, double x,
                             int positive, int index, double& out0, double& out1, int store);

double spatialDistributionValue(int index, const std::vector<DelayBuffer>& buffers,
                                int entry);    // a position
