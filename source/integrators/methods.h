#pragma once
#include "integrators/core.h"
#include <span>

// An explicit Runge-Kutta rule with up to four stages.
struct RungeKuttaRule {
    int stages = 0;
    double nodes[4] = {}, coefficients[4][3] = {}, weights[4] = {};
};

// All that there is to know of an integration method. A new one is a number in core.h and a row in
// methods.cpp.
struct MethodProperties {
    int number;
    const char *name, *description;
    int order;                   // negative: any up to it
    int modelType = 0;           // that it handles: 0 ODE, 1 DAE, 2 HDAE, 3 inline
    bool stateEvents = false;    // finds them
    bool honoursH0 = false;      // and HMAX and ORDMAX
    bool honoursHMIN = false;
    bool usesJacobian = false;    // of the model
    bool needsYP = false;         // start derivatives
    bool fixedStep = false;
    RungeKuttaRule rule = {};                                    // of the steps of RPDOF1
    int (*entry)(CoreCall& call, const CoreCallbacks& model);    // called as callCore is
};
std::span<const MethodProperties> integMethods();    // from number 1 on
bool integHasMethod(int method);
const MethodProperties& integMethodProperties(int method);    // by its number; DEABM for unknown ones

// The entries
int RPDOA1(CoreCall& call, const CoreCallbacks& model);           // DEABM
int RPDOB1(CoreCall& call, const CoreCallbacks& model);           // LSODE1, LSODE2
int RPDOC1(CoreCall& call, const CoreCallbacks& model);           // LSODAR
int RPDOL1(CoreCall& call, const CoreCallbacks& model);           // DOPRI5
int RPDOM1(CoreCall& call, const CoreCallbacks& model);           // DOPRI8
int RPDOR1(CoreCall& call, const CoreCallbacks& model);           // GRK4T
int RPDAB1(CoreCall& call, const CoreCallbacks& model);           // DASSL
int RPDAB1_odassl(CoreCall& call, const CoreCallbacks& model);    // ODASSL
int MEXX_entry(CoreCall& call, const CoreCallbacks& model);       // MEXX
int RPDOF1(CoreCall& call, const CoreCallbacks& model);           // fixed steps
int RPDAA1_inline(CoreCall& call, const CoreCallbacks& model);    // IDASSL
