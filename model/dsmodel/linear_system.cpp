#include "dsmodel/linear_system.h"
#include "solvers/qarlin.h"

bool LinearSystem::solve(ModelCallArguments& call, const double* A, std::array<double, 3> b) {
    unknowns.prepare(call, numbers.simulation);
    const int n = unknowns.count();
    const bool initializes = call.computedLevel == 0;
    std::array<double, 3> accepted{};
    for (int i = 0; i < n; i++) {
        const Solution* last = unknowns.last(call, i);
        if (last && !initializes) accepted[i] = last->newer;
    }

    constexpr int options = 3;    // QR factors of the scaled matrix
    double work[27];
    int iwork[7], mode = 0, failed = 0;
    QARLIN(initializes ? numbers.initialization : numbers.simulation, options, A, n, n, b.data(),
           accepted.data(), call.instance.modelTime, call.instance.eventModeWord, &call.IUSER[Iuser::trace],
           work, iwork, mode, unknowns.names(), failed, nullptr, nullptr);
    if (failed) {
        call.statusWord = Status::modelError;
        return false;
    }
    unknowns.set(b);
    return true;
}
