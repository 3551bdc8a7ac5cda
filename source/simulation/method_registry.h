#pragma once

// What is known of an integration method besides its code.
struct MethodProperties {
    const char *name, *description;
    int modelType;       // that it handles: 0 ODE, 1 DAE, 2 HDAE, 3 inline
    bool stateEvents;    // finds them
    bool honoursH0;      // and HMAX and ORDMAX
    bool honoursHMIN;
    bool usesJacobian;    // of the model
    int order;            // negative: any up to it
    bool needsYP;         // start derivatives
    bool fixedStep;
};
const MethodProperties& integMethodProperties(int method);    // by its number; DEABM for unknown ones

// Of the current run
void integMethodDefault();       // the method for its model becomes the Algorithm
void integMethodInfo();          // all options and limits of the integrator, from the settings
void integMethodRestart();       // it begins anew
void integMethodStatistics();    // notes the performance indicators
