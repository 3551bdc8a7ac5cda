#pragma once
#include <functional>

struct SimInstance;

// A call of a host on its instance, which is the current one meanwhile. What goes wrong within ends here,
// after a message. Returns what the work returns; 0 after a failure, and without an instance.
int hostCall(SimInstance*, const std::function<int(SimInstance&)>& work);

bool startInstance(SimInstance&);    // unless it has started; false after a message
