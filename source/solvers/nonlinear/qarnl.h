#pragma once

// A system of nonlinear equations F(x) = 0. As long as mode comes back positive, the caller evaluates what it
// asks for at x and calls again. Everything that the solver keeps lies in the caller's arrays.
struct QarNLargs {
    int* mode = nullptr;
    int method = 1;
    int n = 0;
    double* x = nullptr;
    double* f = nullptr;
    double* jac = nullptr;
    double* altJac = nullptr;
    double* altF = nullptr;
    int altRows = 0;
    double tolerance = 0, strictTolerance = 0;
    int* info = nullptr;
    double* work = nullptr;
    int lwork = 0;
    int* iwork = nullptr;
    int trace = 0, fullStep = 0, systemNumber = 0;
    double time = 0;
    int* residualCounts = nullptr;
    int* jacobianCounts = nullptr;
    int capacity = 0;
    const char* const* names = nullptr;
    const double* nominals = nullptr;
    int* failed = nullptr;
    const char* tag = nullptr;
    int demandLevel = 2;
    int* firstFailureShown = nullptr;
    int strictFallback = 0;
};
void QarNL(QarNLargs& system);

// The same without reports. Without pivots the columns of the Jacobian stay in their order.
void QarNLsolve(const QarNLargs& system, int* pivots);

// QarNLsolve for callers without a record. See also short_entries.h.
int QarNLref(int& mode, int method, int n, double* x, double* f, double* jac, double tolerance,
             double strictTolerance, int& info, double* work, int lwork, int* iwork);

// One line for each value, or a list of them when there are no names.
void QarNLprintValues(int n, const double* values, const char* const* names, int indentation);
