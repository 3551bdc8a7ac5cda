#pragma once
#include "experiment/sim_input.h"
#include "visit_fields.h"
#include <functional>

struct SimInstance;

// What a host says of itself.
struct HostHeader {
    int version = 0;
    void (*reset)(SimInstance*) = nullptr;    // called when a run has been terminated, from version 2 on
    std::vector<std::string> libraries = {};
};

// What an instance knows of the host program that runs it.
struct HostState {
    bool libraryStyle = false;    // the host gives the inputs and ends each step; false: the program runs it
    HostHeader hostHeader;
    void *hostPointerA = nullptr, *hostPointerB = nullptr;
    std::function<void(SimInput&)> recordHook;    // sees experiments that were read or will be written
    std::string resultPath;                       // empty: there are no results on file

    // What the host asks for. The next start takes it.
    ExperimentValues experimentBlock;
    MethodValues methodBlock;
    OutputSettings outputBlock;
    bool hostFlag = false;    // steps may lead beyond the StopTime

    // The run
    bool initialized = false, loopEntered = false;
    uint64_t startNumber = 0;    // of the model's tables and other objects; 0: it has not started
    int answer = 0;              // of the last step
    double stepAnchor = 0;       // where the next one begins, as the host counts
    int stepAnchorState = 0;     // 2, 3: its steps are multiples of the fixed ones, or not; below: not known
};
// Settings, files and pointers are no part of a run.
void visitFields(HostState& h, auto&& visitor) {
    visitEach(h, visitor, h.initialized, h.loopEntered, h.answer, h.stepAnchor, h.stepAnchorState,
              leftOut(h.libraryStyle, h.hostHeader, h.hostPointerA, h.hostPointerB, h.recordHook,
                      h.resultPath, h.experimentBlock, h.methodBlock, h.outputBlock, h.hostFlag,
                      h.startNumber));
}
