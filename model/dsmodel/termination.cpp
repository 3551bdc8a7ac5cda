/*
 * Leaves the wish to end in the error code of the running instance, where takeErrorCode finds it;
 * both functions need a running call.
 */
#include "dsmodel/termination.h"
#include "dsmodel/evaluate.h"
#include "dsmodel/model_error.h"
#include "messages/log.h"

void modelTerminate(const std::string& message) {
    int& errorCode = runningCall()->instance.errorCode;
    // Repeated requests add no further messages.
    if (errorCode == Status::terminate) return;
    modelMessage("Simulation successfully terminated");
    modelMessage(message);
    errorCode = Status::terminate;
}
void modelTerminatePending() { runningCall()->instance.errorCode = Status::terminatePending; }
