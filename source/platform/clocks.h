#pragma once

// In milliseconds. A signal handler may ask them.
double cpuMilliseconds();          // that this process has computed
double monotonicMilliseconds();    // since some moment before; never turned back
