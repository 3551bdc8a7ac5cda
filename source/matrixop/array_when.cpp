/*
 * Updates the armed flags of the conditions and reports whether one fires; eval as passed by the
 * caller, not armed, decides which may.
 */
#include "matrixop/array_when.h"
#include "matrixop/array_operations.h"

int ArrayWhen(const IntegerArray& cond, const IntegerArray& eval, const IntegerArray& armed, int enable,
              int& fired) {
    const char* const message = "Internal error in array when.";
    modelAssert(arrays::matchingSizes(cond, eval), "IntegerMatchingSizes(cond,eval)", message);
    modelAssert(arrays::matchingSizes(cond, armed), "IntegerMatchingSizes(cond,armed)", message);
    int any = 0;
    const long long n = arrays::nrElements(cond);
    for (long long i = 0; i < n; i++) {
        if (!cond.data[i])
            armed.data[i] = 1;
        else if (enable && eval.data[i]) {
            armed.data[i] = 0;
            // fired is set here but not cleared, so several calls can share it.
            any = fired = 1;
        }
    }
    return any;
}
