#include "integrators/core.h"
#include "integrators/methods.h"
#include <array>

using MethodEntry = int (*)(CoreCall&, const CoreCallbacks&);

// By the numbers of the experiment file.
static constexpr std::array<MethodEntry, 16> methods = {
    RPDOA1, RPDOA1,        RPDOB1,     RPDOB1, RPDOC1, RPDOL1, RPDOM1, RPDOR1,
    RPDAB1, RPDAB1_odassl, MEXX_entry, RPDOF1, RPDOF1, RPDOF1, RPDOF1, RPDAA1_inline};

int callCore(CoreCall& call, const CoreCallbacks& model) {
    const bool known = call.method > 0 && call.method < int(methods.size());
    return methods[known ? call.method : 0](call, model);
}
