#pragma once
#include "integrators/core.h"

// The entries of the methods, called as callCore is.
int RPDOA1(CoreCall& call, const CoreCallbacks& model);           // DEABM
int RPDOB1(CoreCall& call, const CoreCallbacks& model);           // LSODE1, LSODE2
int RPDOC1(CoreCall& call, const CoreCallbacks& model);           // LSODAR
int RPDOL1(CoreCall& call, const CoreCallbacks& model);           // DOPRI5
int RPDOM1(CoreCall& call, const CoreCallbacks& model);           // DOPRI8
int RPDOR1(CoreCall& call, const CoreCallbacks& model);           // GRK4T
int RPDAB1(CoreCall& call, const CoreCallbacks& model);           // DASSL
int RPDAB1_odassl(CoreCall& call, const CoreCallbacks& model);    // ODASSL
int MEXX_entry(CoreCall& call, const CoreCallbacks& model);       // MEXX
int RPDOF1(CoreCall& call, const CoreCallbacks& model);           // EULER, RKFIX2, RKFIX3, RKFIX4
int RPDAA1_inline(CoreCall& call, const CoreCallbacks& model);    // IDASSL
