#pragma once
#include "initial/linearize.h"
#include "instance/host_state.h"
#include "messages/log.h"

// How a host program runs the model inside itself: it creates an instance, sets values (sigSetValue), steps
// forward, reads values (sigGetValue) and frees the instance. Each call acts on its instance alone. Without
// an instance nothing happens, and the result is 0 or null. The model is the one of useModel.
// All instances belong to one thread, since they take turns with the model: calls from several threads at
// once crash or give wrong numbers. Who wants to use more processors starts more processes. A parameter that
// is set during a run counts at once, but what the start computed from it stays until the next one.

using MessageCallback = decltype(MessageLog::messageCallback);

// Null after a failure. Without a resultPath there is no result file. With programName messages go to the log
// file, so without a logPath nowhere, else to the streams of the host; the callback takes all of them.
// suppress: no messages, no status files. runControl: 1 obeys "request." at every output point, 2 also hands
// its lines on at events, where runctlApplyCommands can set values.
SimInstance* simApiCreate(const HostHeader* hostHeader, const char* logPath, const char* resultPath,
                          const char* programName, std::FILE* infoStream, std::FILE* errorStream,
                          MessageCallback messageCallback, int runControl, const char* dllDirectory,
                          int suppress);
SimInstance* simApiCreateDefault(const HostHeader* hostHeader, const char* logPath, const char* resultPath,
                                 const char* programName, std::FILE* infoStream, std::FILE* errorStream,
                                 MessageCallback messageCallback, int runControl);
// status 0: the host has failed. Returns the status, or 2 without an instance.
int simApiFree(SimInstance*, int status, int word1 = 0, int word2 = 0);

// Settings, which the next start takes. Bit 3 of MethodValues::grid lets steps go beyond the StopTime; that
// counts at once.
void simApiGetExperiment(ExperimentValues& out, const SimInstance*);
void simApiSetExperiment(SimInstance*, const ExperimentValues&);
void simApiGetMethod(MethodValues& out, const SimInstance*);
void simApiSetMethod(SimInstance*, const MethodValues&);
void simApiGetOutput(OutputSettings& out, const SimInstance*);
void simApiSetOutput(SimInstance*, const OutputSettings&);

SimInstance* simApiSetHostPointerA(SimInstance*, void*);
SimInstance* simApiSetHostPointerB(SimInstance*, void*);
void* simApiGetHostPointerA(const SimInstance*);
void* simApiGetHostPointerB(const SimInstance*);
void simApiMessage(SimInstance*, int level, const std::string& text);
double simApiTime(const SimInstance*);

// Experiment files. 1, or 0 after a message. What is written of a run leads on from where it is.
int simApiReadInput(SimInstance*, const std::string& path);
int simApiWriteInput(SimInstance*, const std::string& path);
// Which variables the search for initial values may change. 1: too late, the run has begun.
int simApiSetInitialKinds(SimInstance*, int useDesired, int desiredCount);

// Start. The first step does it as well. 1, or 0 after a message.
int simApiInitialize(SimInstance*);
void simApiInitializeOnly(SimInstance*);

// Steps. An ended run gives its answer again.
namespace StepAnswer {
enum {
    failed,
    ended,          // before the target
    reached,        // the target, or the StopTime on the way there
    outputPoint,    // before the target; only with returnEarly
    terminated      // by the model
};
}
int simApiDoStep(SimInstance*, double stepSize);
// time is the target, and after outputPoint that point.
int simApiAdvance(SimInstance*, double& time, int returnEarly);
int simApiAdvanceTo(SimInstance*, double time);

int simApiLinearize(SimInstance*, AlinearSystem& out);    // where the run is. 1, or 0 after a message

// Ends the run; another one may follow, with other settings. flag: whether all went well, so far and then.
int simApiTerminate(SimInstance*, int& flag);    // 1

// Whole characters only. Those that need it become two units.
std::u16string utf8ToUtf16(const std::string& text);
