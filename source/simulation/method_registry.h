#pragma once
#include <string>

// The numbers of the integration methods, the Algorithm of an experiment.
namespace Method {
enum {
    DEABM = 1,
    LSODE1,
    LSODE2,
    LSODAR,
    DOPRI5,
    DOPRI8,
    GRK4T,
    DASSL,
    ODASSL,
    MEXX,
    EULER,
    RKFIX2,
    RKFIX3,
    RKFIX4,
    IDASSL
};
}

// What is known of an integration method besides its code.
struct MethodProperties {
    const char *name, *description;
    int order;                   // negative: any up to it
    int modelType = 0;           // that it handles: 0 ODE, 1 DAE, 2 HDAE, 3 inline
    bool stateEvents = false;    // finds them
    bool honoursH0 = false;      // and HMAX and ORDMAX
    bool honoursHMIN = false;
    bool usesJacobian = false;    // of the model
    bool needsYP = false;         // start derivatives
    bool fixedStep = false;
};
const MethodProperties& integMethodProperties(int method);    // by its number; DEABM for unknown ones
int integMethodByName(std::string name);    // its number; 0 if the name, or its beginning, leads to none

// Of the current run
void integMethodDefault();       // the method for its model becomes the Algorithm
void integMethodInfo();          // all options and limits of the integrator, from the settings
void integMethodRestart();       // it begins anew
void integMethodStatistics();    // notes the performance indicators
