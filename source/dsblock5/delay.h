#pragma once
#include "delay_buffer.h"
#include <span>

// delay(): the value that a signal had some time ago.

int delayAllocate(std::vector<DelayBuffer>& buffers, int bufferSize);    // 1: no memory, none is allocated
void delayFree(std::vector<DelayBuffer>& buffers);

// Start the history anew: the signal always had this value.
int delayInit(std::vector<DelayBuffer>& buffers, int index, double delayTime, double time, double value);

// Start it with what is known of the delay time before: at least two values in equal steps, the last one of
// now.
void delayInit(std::vector<DelayBuffer>& buffers, int index, double delayTime, double time,
               std::span<const double> values);

// Stores the value of a continuous signal and returns the delayed one. The name is for reports.
double delayContinuous(std::vector<DelayBuffer>& buffers, int index, double delayTime, double delayMax,
                       double time, double value, const char* name);

// The same for a signal that changes at events only. It stores when store is set. The two crossing functions
// change their sign when the delayed value changes; changed is set when it did.
double delayDiscreteEvent(std::vector<DelayBuffer>& buffers, double value, double delayTime, int index,
                          double time, int store, double& crossing, double* crossingPair, int& changed);

// The same with a time event at the next change; hasNext is set when there is one.
double delayDiscreteTimed(std::vector<DelayBuffer>& buffers, double value, double delayTime, int index,
                          double time, int store, int& hasNext);
