/*
 * Reports an upper limit below its lower one, with both values in the message.
 */
#include "functions/limits.h"
#include "dsmodel/model_error.h"
#include "matrixop/strings.h"

static std::string text(const Real& x) { return RealToString(x, 1, 0); }

void checkLimits(const Real& uMax, const Real& uMin) {
    // Equal limits pass and leave a single value.
    if (uMax >= uMin) return;
    failedAssertion(Expression("%1 >= %2", uMax, uMin),
                    "Limiter: Limits must be consistent. However, uMax (=" + text(uMax) +
                        ") < uMin (=" + text(uMin) + ")");
}
