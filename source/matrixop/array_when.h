#pragma once
#include "array_records.h"

// A when-clause with several conditions: 1 if one of them fires, that is, becomes true after it was false.
// eval tells which may fire, armed gets that for the next time. Without enable none fires.
int ArrayWhen(const IntegerArray& cond, const IntegerArray& eval, const IntegerArray& armed, int enable,
              int& fired);
