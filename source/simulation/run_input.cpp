/*
 * Carries settings and start values between an experiment and the current instance, both ways. A
 * table of pointers, one for each category, says where values stand; eachValue walks the entries
 * and moves the pointer of an entry's category on, so that reading and writing share one walk. The
 * start vectors serve simInputFromInstance and simInputApply, while simInputFinalValues reads the
 * present row. Texts go through eachText, and the inputs reach the row in simInputSignals.
 */
#include "simulation/run_input.h"
#include "instance/sim_instance.h"
#include "messages/text_format.h"
#include "simulation/run_setup.h"
#include <array>
#include <cmath>

// Where the values of a category stand, in the order of its entries; null for those that are not wanted.
using ValuePlaces = std::array<double*, Category::stringParameter + 1>;

// Inputs, outputs and auxiliaries have no place here, so eachValue passes over them and their
// entries keep the values they have.
static ValuePlaces startValues(SimInstance& instance) {
    ValuePlaces places{};
    places[Category::parameter] = instance.block.vectors.DP.data();
    places[Category::state] = instance.run.x0.data();
    places[Category::derivative] = instance.run.xd0.data();
    return places;
}
static ValuePlaces presentValues(SimInstance& instance) {
    SignalRow& row = instance.run.row;
    ValuePlaces places{};
    places[Category::parameter] = instance.block.vectors.DP.data();
    places[Category::state] = row.X();
    places[Category::derivative] = row.XD();
    places[Category::input] = row.U();
    places[Category::output] = row.Y();
    places[Category::auxiliary] = row.W();
    return places;
}

template <class Visit>
static void eachValue(std::vector<InitialVariable>& entries, ValuePlaces next, const Visit& visit) {
    // The table comes by value, so moving its pointers on leaves the caller's alone. With
    // startValues, entries for a parameter, a state and a parameter meet DP[0], x0[0] and DP[1]. A
    // vector must hold as many values as its category has entries.
    for (InitialVariable& v : entries)
        if (double*& place = next[v.category]) visit(v, *place++);
}
static void take(InitialVariable& v, double value) { v.value = value; }

// The text of a string parameter stands among the descriptions.
template <class Visit> static void eachText(const std::vector<InitialVariable>& entries,
                                            std::vector<std::string>& texts, const Visit& visit) {
    size_t next = 0;
    for (size_t i = 0; i < entries.size(); i++)
        if (entries[i].category == Category::stringParameter) visit(i, texts[next++]);
}
static void takeTexts(SimInstance& instance, SimInput& input) {
    eachText(input.entries, instance.block.vectors.strings,
             [&](size_t i, const std::string& text) { input.describe(i, text); });
}

SimInput simInputFromInstance() {
    SimInstance& instance = simInstance();
    const SignalStore& signals = instance.signals;
    SimInput input;
    input.experiment = instance.experiment;
    input.method = instance.method;
    input.output = instance.output;
    input.tgrid = instance.run.tgrid;
    input.names = signals.initialNames;
    input.descriptions = signals.initialDescriptions;
    input.entries = signals.initialValues;
    eachValue(input.entries, startValues(instance), take);
    takeTexts(instance, input);
    return input;
}

void simInputApply(const SimInput& input) {
    SimInstance& instance = simInstance();
    instance.experiment = input.experiment;
    instance.method = input.method;
    instance.output = input.output;
    instance.run.tgrid = input.tgrid;
    instance.signals.initialValues = input.entries;
    // The walk goes over the instance's own copy, because eachValue wants entries that can be
    // changed and input is const.
    eachValue(instance.signals.initialValues, startValues(instance),
              [](const InitialVariable& v, double& value) { value = v.value; });
    eachText(input.entries, instance.block.vectors.strings,
             [&](size_t i, std::string& text) { text = input.descriptions[i]; });
}

int simInputSignals(const SimInput& input, const std::string& path, bool printWarnings, bool& indexAbscissa) {
    RunState& run = simInstance().run;
    double* U = run.row.U();
    for (const InitialVariable& v : input.entries)
        if (v.category == Category::input) *U++ = v.value;

    const double T = integStartTime();
    dsuLoad(path, T, printWarnings, indexAbscissa);
    dsuEvaluate(T, run.row.U());
    run.inputEventPending = false;
    dsuNextEvent(run.nextInputEvent, run.inputEventPending);
    // An event exactly at T passes; one before T ends in the message.
    if (!run.inputEventPending || run.nextInputEvent >= T) return 0;
    simMessage(2, clocSprintf("Next discontinuous point (=%e) of input signals before\ncurrent time instant "
                              "=%e\n",
                              run.nextInputEvent, T));
    return 1;
}

void simInputFinalValues(SimInput& input) {
    SimInstance& instance = simInstance();
    ExperimentValues& experiment = input.experiment;
    const double T = instance.run.core.T;
    // The given points move so that the first falls on T: 0, 1, 3 become 3, 4, 6 when the run has
    // reached 3.
    if (input.method.grid == 2 && !input.tgrid.empty()) {
        const double passed = T - input.tgrid.front();
        for (double& point : input.tgrid) point += passed;
    }
    // StopTime comes first because it needs the old StartTime: 0 to 10, left at T = 10, becomes 10
    // to 20.
    experiment.StopTime = T + (experiment.StopTime - experiment.StartTime);
    experiment.StartTime = T;

    eachValue(input.entries, presentValues(instance), take);
    takeTexts(instance, input);
    for (InitialVariable& v : input.entries) {
        const bool isGiven = v.category == Category::parameter || v.category == Category::input ||
                             v.category == Category::stringParameter;
        if (!isGiven) v.kind = InitialKind::continuing;
    }
}

void simFixStateScaleSigns(const SimInput& input) {
    double* xScale = simInstance().run.xScale.data();
    for (const InitialVariable& v : input.entries) {
        if (v.category != Category::state) continue;
        // Negating the absolute value keeps the sign right when this runs twice. setTolerances
        // reads the sign and removes it, so this has to come before integPrepare.
        if (v.nominal < 0) *xScale = -std::abs(*xScale);
        xScale++;
    }
}
