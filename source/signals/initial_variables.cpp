/*
 * Keeps the start values of the variables in tables built once from the signal records.
 * sigBuildInitialTables makes an entry for each record but aliases and indicators, and notes its
 * place in initialIndex; the other methods reach the entries through that index, by category and
 * number or by name. Until the tables are built, sigSetStartValues ignores what it is given.
 */
#include "signals/initial_variables.h"
#include "instance/sim_instance.h"
#include "signals/signal_queries.h"

// Only for records that have an entry: a negative initialIndex would reach outside the table.
static InitialVariable& entryOf(SignalStore& t, int group, int index) {
    return t.initialValues[t.records[t.recordOfGroup[group][index]].initialIndex];
}

int usualKind(int category) {
    const bool isComputed =
        category == Category::derivative || category == Category::output || category == Category::auxiliary;
    return isComputed ? InitialKind::free : InitialKind::fixed;
}

void sigBuildInitialTables() {
    SignalStore& t = simInstance().signals;
    if (!t.initialValues.empty()) return;
    t.initialNames.reserve(t.nSignals);
    t.initialDescriptions.reserve(t.nSignals);
    t.initialValues.reserve(t.nSignals);
    for (SignalRecord& record : t.records) {
        const int category = record.category;
        if (category == Category::indicator || category == Category::alias) continue;
        // The size before the entry is added becomes its index, the same in all three lists.
        record.initialIndex = int(t.initialValues.size());
        t.initialNames.push_back(record.name);
        t.initialDescriptions.push_back(record.description);
        t.initialValues.push_back({.kind = int8_t(usualKind(category)),
                                   .category = record.category,
                                   .flags = uint16_t(record.flags)});
    }
}

void sigSetStartValues(int category, int number, double value, double min, double max, double nominal,
                       int initialKind) {
    SignalStore& t = simInstance().signals;
    const int group = groupOfCategory(category);
    if (t.initialValues.empty() || group == Group::none || group == Group::Z) return;
    // Numbers start at 1, which means index 0. Those outside the group are ignored.
    if (number < 1 || number > int(t.recordOfGroup[group].size())) return;
    InitialVariable& v = entryOf(t, group, number - 1);
    // With an initialKind of 0 none of the three cases applies, and the kind stays as it was.
    if (initialKind == 1) v.kind = InitialKind::fixed;
    if (initialKind == 3) v.kind = InitialKind::free;
    if (initialKind == 2) {
        v.kind = InitialKind::desired;
        if (v.weight == 0) v.weight = 1;
    }
    v.value = value;
    v.min = min;
    v.max = max;
    v.nominal = nominal;
}

void sigDerivativeStartValues(double* XD) {
    SignalStore& t = simInstance().signals;
    for (int i = 0; i < t.count[Group::D]; i++) XD[i] = entryOf(t, Group::D, i).value;
}

int sigFindInitial(std::string_view name) {
    SignalStore& t = simInstance().signals;
    // Passes over records without an entry and asks for the exact name, spaces included.
    const int record =
        sigFindRecord(t, name, [&](const SignalRecord& r) { return r.initialIndex >= 0 && r.name == name; });
    return record < 0 ? -1 : t.records[record].initialIndex;
}
