#pragma once
#include "model_description.h"
#include <vector>

// What the runtime asks of the model. Every function but blockV returns 0, or the status of the call.

enum class EventOutcome { noRestart, restart, failure, terminate };
struct ModelSetup {
    int NX = 0, NU = 0, NY = 0, NZ = 0, NW = 0, modelType = 0;
    std::vector<double> X, XD, xScale;
    DefaultExperiment experiment;
};
int dsblockSetup(int NBLOCK, ModelSetup&);    // sizes, start values X, XD, xScale, experiment defaults

int blockS(int NBLOCK, double T, double* X, double* XD, double* U, double& TEVENT, int* HCROSS);
int blockG(int NBLOCK, CallInfo&, double T, double* X, double* XD, double* U, double* Y);
int blockF(int NBLOCK, CallInfo&, double T, double* X, double* XD, double* U, double* F);
int blockP(int NBLOCK, CallInfo&, double T, double* X, double* XD, double* U, double* W);
int blockH(int NBLOCK, CallInfo&, double T, double* X, double* XD, double* U, double* Z);
EventOutcome blockV(int NBLOCK, CallInfo&, double T, double* X, double* XD, double* U, double& TEVENT);
int blockT(int NBLOCK, int IFLAG, double T, double* X, double* XD, double* U, double* Y);
int blockJ(int NBLOCK, CallInfo&, double T, double* X, double* XD, double* U, JacobianRequest&);
void blockAfterStep(int NBLOCK, double T, double* X, double* XD, double* U);

struct BlockVectors {
    std::vector<double> DP, F, Y, W, Z, DUSER;
    std::vector<int> IUSER;
};
BlockVectors& blockVectors();    // of the current instance
