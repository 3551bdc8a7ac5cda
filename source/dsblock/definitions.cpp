/*
 * Checks the parameters and signals that a model defines against the numbers it announced. For
 * both, a start call stores the announced numbers, the definitions count up and go on to the
 * signal tables, and a check call at the end finds what is missing. An error sets failed, after
 * which counted definitions are skipped, so one mistake does not cause a chain of messages and the
 * caller can wait for the final check. The counts live in the block of the current instance.
 */
#include "dsblock/definitions.h"
#include "instance/sim_instance.h"
#include "messages/numbered_messages.h"

static const size_t mostDimensions = 6;

// Parameters

static ParameterDefinitions& parameterDefinitions() { return simInstance().block.parameterDefinitions; }

int BLO3PSTART(int parameters, int elements, int stringParameters) {
    ParameterDefinitions& d = parameterDefinitions();
    // Replaces all earlier counts. Parameters and elements differ for arrays: a 2 by 3 array is
    // one parameter with six elements.
    d = {.parameters = parameters, .elements = elements, .failed = parameters < 0};
    sigSetParameterCounts(elements, stringParameters);
    return d.failed;
}

void BLO3PD(std::string_view name, std::string_view description, const Dimensions& dims) {
    ParameterDefinitions& d = parameterDefinitions();
    if (d.failed) return;
    const auto refuse = [&](int message, const std::vector<int>& values) {
        dserru_(2, message, {}, values, {"DOUBLE", std::string(name)});
        d.failed = true;
    };
    if (dims.size() > mostDimensions) return refuse(1038, {int(dims.size())});
    // Each dimension must be at least 1 before elementsOf multiplies them; a zero or negative one
    // would spoil the count. The message numbers dimensions from 1.
    for (size_t i = 0; i < dims.size(); i++)
        if (dims[i] < 1) return refuse(1039, {int(i) + 1, dims[i]});
    if (d.definedParameters >= d.parameters) return refuse(1040, {d.parameters});
    const int elements = elementsOf(dims);
    // Compared with the room that is left: with 10 elements announced and 8 defined, a 2 by 2
    // array needs 4 where 2 remain and is refused.
    if (elements > d.elements - d.definedElements)
        return refuse(1041, {elements, d.definedElements, d.elements});

    d.definedParameters++;
    d.definedElements += elements;
    // The counts are raised already, but if the table refuses the definition, failed makes them
    // irrelevant.
    d.failed = aadcp_s__(name, description, 3, dims);
}

// String parameters take no part in the counts here, so BLO3PCHK does not notice missing ones.
void BLO3PS(std::string_view name, std::string_view value) { sigDefineStringParameter(name, value); }

void BLO3PFL(int flags) {
    // The flags come without a name and belong to the definition just made. After a failure there
    // may be none, so they are dropped.
    if (!parameterDefinitions().failed) sigSetFlags(flags);
}

int BLO3PCHK() {
    const ParameterDefinitions& d = parameterDefinitions();
    if (d.failed) return 1;
    // Too many were refused by BLO3PD, so a difference here means too few. The elements are
    // compared separately, because the number of parameters can be right while an array is smaller
    // than announced.
    if (d.definedParameters != d.parameters) {
        dserru_(2, 1042, {}, {d.definedParameters, d.parameters});
        return 1;
    }
    if (d.definedElements != d.elements) {
        dserru_(2, 1043, {}, {d.definedElements, d.elements});
        return 1;
    }
    return 0;
}

// Signals

static const char* const letters[] = {"X", "U", "Y", "Z", "W", "D", "A"};
// Position of "A" in letters, behind the groups X to D, and the index of the alias counts.
static const int aliases = 6;

static SignalDefinitions& signalDefinitions() { return simInstance().block.signalDefinitions; }

int BLO3SSTART(const std::array<int, 7>& signals, const std::array<int, 7>& elements) {
    SignalDefinitions& d = signalDefinitions();
    d = {.signals = signals, .elements = elements};
    // A nonzero result of sigCreateTable blocks all counted definitions that follow.
    d.failed = sigCreateTable(elements);
    return d.failed;
}

// Counts a definition. False: there is no room for it.
static bool admit(int group, std::string_view name, const Dimensions& dims) {
    SignalDefinitions& d = signalDefinitions();
    if (d.failed) return false;
    const auto refuse = [&](int message, const std::vector<int>& values) {
        dserru_(2, message, {}, values, {letters[group], std::string(name)});
        d.failed = true;
        return false;
    };
    if (dims.size() > mostDimensions) return refuse(1045, {int(dims.size())});
    for (size_t i = 0; i < dims.size(); i++)
        if (dims[i] < 1) return refuse(1046, {int(i) + 1, dims[i]});
    if (d.definedSignals[group] >= d.signals[group]) return refuse(1047, {d.signals[group]});
    const int elements = elementsOf(dims);
    if (elements > d.elements[group] - d.definedElements[group]) {
        // Message 1048 gets the name as its only text, so refuse, which puts the letter first, is
        // not used.
        dserru_(2, 1048, {}, {d.definedElements[group]}, {std::string(name)});
        d.failed = true;
        return false;
    }
    d.definedSignals[group]++;
    d.definedElements[group] += elements;
    return true;
}

static void defineSignal(int group, std::string_view name, std::string_view description,
                         const Dimensions& dims = {}) {
    // Groups count from 0 here and from 1 in the tables. admit must succeed first, since it
    // reserves the room in the counts.
    if (admit(group, name, dims)) signalDefinitions().failed = aadcs_s__(name, description, group + 1, dims);
}
void BLO3SX(std::string_view name, std::string_view text) { defineSignal(Group::X, name, text); }
void BLO3SD(std::string_view name, std::string_view text) { defineSignal(Group::D, name, text); }
void BLO3SU(std::string_view name, std::string_view text) { defineSignal(Group::U, name, text); }
void BLO3SY(std::string_view name, std::string_view text) { defineSignal(Group::Y, name, text); }
void BLO3SW(std::string_view name, std::string_view text) { defineSignal(Group::W, name, text); }
void BLO3TZ(std::string_view name, std::string_view text, const Dimensions& dims) {
    defineSignal(Group::Z, name, text, dims);
}

void BLO3TA(std::string_view name, std::string_view description, const Dimensions& dims, int typ, int first,
            int sign) {
    // Aliases are admitted against their own counts, not against those of the signal they refer
    // to.
    if (admit(aliases, name, dims))
        signalDefinitions().failed = aadcs_sa__(name, description, typ, first, sign, dims);
}
void BLO3SA(std::string_view name, std::string_view description, int typ, int index, int sign) {
    BLO3TA(name, description, {}, typ, index, sign);
}
void BLO3SAN(std::string_view name, std::string_view description, std::string_view referenceName, int sign) {
    if (admit(aliases, name, {}))
        signalDefinitions().failed = sigDefineAliasByName(name, description, referenceName, sign);
}

void blo3co(double value) {
    // Applies to the signal defined last, as the flags below do, so it has to come before the next
    // definition.
    if (!signalDefinitions().failed) sigMarkConstant(value);
}
void BLO3SFL(int flags) {
    if (!signalDefinitions().failed) sigSetFlags(flags);
}

int BLO3SCHK() {
    const SignalDefinitions& d = signalDefinitions();
    if (d.failed) return 1;
    // Stops at the first group that falls short, and names missing signals before missing
    // elements. The loop ends at D: fewer aliases than announced are accepted.
    for (int g = Group::X; g <= Group::D; g++) {
        const bool signalsMissing = d.definedSignals[g] != d.signals[g];
        if (!signalsMissing && d.definedElements[g] == d.elements[g]) continue;
        if (signalsMissing)
            dserru_(2, 1051, {}, {d.definedSignals[g], d.signals[g]}, {letters[g]});
        else
            dserru_(2, 1052, {}, {d.definedElements[g], d.elements[g]}, {letters[g]});
        return 1;
    }
    return 0;
}
