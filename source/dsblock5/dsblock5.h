#pragma once
// Signals with a history.
#include "dsblock5/delay.h"
#include "dsblock5/dirac.h"
#include "dsblock5/spatial_distribution.h"
