#pragma once
#include "late_text.h"
#include "model_call.h"

// Asks for an event at a time. Of several the earliest counts; times that differ by rounding are one event,
// at the last of them.
void modelNextTimeEvent(ModelCallArguments& call, double te);
void modelNextTimeEventDefault(double te);    // in the call that runs just now, if any

// The condition time >= te, which changes at an event of its own. The model keeps it in `reached`. A model
// that writes it the other way round says so for the event log.
enum class TimeCondition { from, before };
bool modelTimeEvent(ModelCallArguments& call, double te, int& reached,
                    TimeCondition written = TimeCondition::from);
// For components, in the call that runs just now. Outside of calls it is a plain comparison.
bool modelTimeEvent(double te, int& reached, TimeCondition written = TimeCondition::from);

// floor(time / a) with `divide`, else floor(time * a). The counter is one of the model's samples.
double modelTimeIntegerEvent(ModelCallArguments& call, bool divide, double a, int index, LateText text);

// Whether one of the times start, start + interval, ... is reached just now. At initialization `init` is set,
// at events `check`.
bool modelSampleEvent(ModelCallArguments& call, double start, double interval, int index, int init,
                      int check);
bool modelSampleEventPre(ModelCallArguments& call, double start, double interval, int index, int init,
                         int check);
bool modelSubSampleEvent(ModelCallArguments& call, double start, double interval, int shift, int factor,
                         int index, int init, int check);    // every factor-th one
double modelSampleIndex(double t, double start, double interval);

// The event is over: the counters go on from here.
void acceptSamples(ModelInstance& instance);
