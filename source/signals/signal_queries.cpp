/*
 * Answers questions about a filled signal table: where a name has its value, what the nth signal
 * of a category is, and what a value is now. The first functions work on the current instance, the
 * later ones on a store that a host passes in. Name lookups go through the index of the store,
 * which sigFindRecord extends to new records first, so they need a store that can be changed. Both
 * kinds of lookup turn a record into group and index by the same function, while values are
 * reached by category and index.
 */
#include "signals/signal_queries.h"
#include "instance/sim_instance.h"

static SignalStore& table() { return simInstance().signals; }

// Where a record has its value: group and index within it. The time stands right before the states.
static void locate(const SignalStore& t, const SignalRecord& r, int& group, int& index, int& sign) {
    // The time is recognized by its address, so the record must be the one in the table and not a
    // copy. Its value index 0 less the start of the states, 1, gives the index -1.
    const bool isAlias = r.category == Category::alias, isTime = &r == t.records.data();
    group = isTime ? int(Group::X) : isAlias ? int(r.targetGroup) : groupOfCategory(r.category);
    sign = isAlias ? int(r.sign) : 1;
    index = isAlias ? r.targetIndex : group == Group::none ? -1 : r.valueIndex - t.start[group];
}

// Names of the current instance

void sigFindByName(std::string_view name, int& group, int& index, int& sign) {
    SignalStore& t = table();
    group = Group::none;
    index = -1;
    const int record =
        sigFindRecord(t, name, [&](const SignalRecord& r) { return sigNamesEqual(r.name, name); });
    if (record >= 0) locate(t, t.records[record], group, index, sign);
}

void sigFindExact(std::string_view name, int& group, int& index) {
    SignalStore& t = table();
    group = Group::none;
    index = -1;
    // The index disregards blanks, so it may offer \"a b\" for \"ab\"; the exact comparison here
    // rejects that and lets the search go on.
    const int record = sigFindRecord(
        t, name, [&](const SignalRecord& r) { return r.category != Category::alias && r.name == name; });
    int sign;
    if (record >= 0) locate(t, t.records[record], group, index, sign);
}

static std::string nameOf(int group, int i) {
    const SignalStore& t = table();
    const std::vector<int>& records = t.recordOfGroup[group];
    // A position outside the group gives an empty name, as does one that is declared but not yet
    // defined.
    return i >= 0 && i < int(records.size()) ? std::string(t.records[records[i]].name) : "";
}
std::string sigStateName(int i) { return nameOf(Group::X, i); }
std::string sigInputName(int i) { return nameOf(Group::U, i); }
std::string sigOutputName(int i) { return nameOf(Group::Y, i); }
int sigInputCount() { return table().count[Group::U]; }

static void appendNames(std::vector<std::string>& names, int group, int first = 0) {
    for (int i = first; i < int(table().recordOfGroup[group].size()); i++) names.push_back(nameOf(group, i));
}
std::vector<std::string> sigParameterNames() {
    std::vector<std::string> names;
    appendNames(names, Group::P);
    return names;
}
std::vector<std::string> sigXuyNames(bool skipFirst) {
    std::vector<std::string> names;
    // skipFirst serves as the first position: true becomes 1 and leaves out state 0.
    appendNames(names, Group::X, skipFirst);
    appendNames(names, Group::U);
    appendNames(names, Group::Y);
    return names;
}
std::vector<std::string> sigResultNames() {
    // Filled by sigResultDescription, and empty before its first call for this table.
    const std::vector<std::string_view>& names = table().resultNames;
    return {names.begin(), names.end()};
}

int sigDefinedCount() { return int(table().records.size()); }
bool sigRecordInfo(int record, SignalDetails& details) {
    if (record < 0 || record >= sigDefinedCount()) return false;
    const SignalRecord& r = table().records[record];
    details.name = r.name;
    details.baseType = r.flags & SignalFlag::typeMask;
    // The time has category 0 like the indicators, so it gives false here too.
    details.notIndicator = r.category != Category::indicator;
    locate(table(), r, details.group, details.index, details.sign);
    return true;
}

// For a host

static SignalInfo infoOf(const SignalStore& t, const SignalRecord& r) {
    int group, index, sign;
    locate(t, r, group, index, sign);
    // String parameters belong to no group, so their index is the position among the string
    // parameters.
    return {r.category, group == Group::none ? r.valueIndex : index, r.flags, r.name};
}

// Describes the next record that is wanted, an alias by its target.
static int next(const SignalStore& t, bool signals, bool aliases, SignalInfo& info,
                std::string_view& aliasName, int& sign, int& cursor) {
    while (cursor >= 0 && cursor < int(t.records.size())) {
        // The cursor moves on before the record is tested, so the next call resumes behind the one
        // returned. At the end the result is 0 and the other outputs keep their former values.
        const SignalRecord& r = t.records[cursor++];
        const bool isAlias = r.category == Category::alias;
        if (!(isAlias ? aliases : signals)) continue;
        aliasName = isAlias ? r.name : std::string_view();
        sign = isAlias ? int(r.sign) : 1;
        // An alias without a target is still reported by its name, with an empty description of
        // the target whose index is -1.
        const bool lost = isAlias && r.targetGroup == Group::none;
        info = lost      ? SignalInfo{}
               : isAlias ? infoOf(t, t.records[t.recordOfGroup[r.targetGroup][r.targetIndex]])
                         : infoOf(t, r);
        return 1;
    }
    return 0;
}
int sigNextSignal(const SignalStore& t, SignalInfo& info, int& cursor) {
    std::string_view aliasName;
    int sign;
    return next(t, true, false, info, aliasName, sign, cursor);
}
int sigNextAlias(const SignalStore& t, SignalInfo& target, std::string_view& aliasName, int& sign,
                 int& cursor) {
    return next(t, false, true, target, aliasName, sign, cursor);
}
int sigNextAny(const SignalStore& t, SignalInfo& info, std::string_view& aliasName, int& sign, int& cursor) {
    return next(t, true, true, info, aliasName, sign, cursor);
}

int sigFindInStore(SignalStore& t, std::string_view name, SignalInfo& info) {
    const int record = sigFindRecord(
        t, name, [&](const SignalRecord& r) { return r.category != Category::alias && r.name == name; });
    if (record >= 0) info = infoOf(t, t.records[record]);
    return record >= 0;
}

static const SignalRecord* nthRecord(const SignalStore& t, int category, int n) {
    if (n < 0) return nullptr;
    // Indicators are counted over all records instead of their group. The time shares their
    // category, so it is number 0 and the first real indicator is number 1.
    const int group = category == Category::indicator ? int(Group::none) : groupOfCategory(category);
    if (group != Group::none) {
        const std::vector<int>& records = t.recordOfGroup[group];
        return n < int(records.size()) ? &t.records[records[n]] : nullptr;
    }
    // n goes down only at records of the category, so n = 2 passes over two matches and returns
    // the third.
    for (const SignalRecord& r : t.records)
        if (r.category == category && n-- == 0) return &r;
    return nullptr;
}
int sigFindNth(const SignalStore& t, int category, int n, SignalInfo& info) {
    // Aliases are refused here, though sigNthDescription does accept them.
    const SignalRecord* r = category == Category::alias ? nullptr : nthRecord(t, category, n);
    if (r) info = infoOf(t, *r);
    return r != nullptr;
}
std::string_view sigNthName(const SignalStore& t, int category, int n) {
    SignalInfo info;
    sigFindNth(t, category, n, info);
    return info.name;
}
std::string_view sigNthDescription(const SignalStore& t, int category, int n) {
    const SignalRecord* r = nthRecord(t, category, n);
    return r ? r->description : std::string_view();
}
std::string_view sigDescriptionByCategory(const SignalStore& t, int category, int n, int hint) {
    // The hint counts from 1, so 0 can mean unknown. It is used only if that record has the right
    // category, and then n is not looked at.
    const bool known = hint >= 1 && hint <= int(t.records.size()) && t.records[hint - 1].category == category;
    return known ? t.records[hint - 1].description : sigNthDescription(t, category, n);
}

int sigCategoryCount(const SignalStore& t, int category) {
    switch (category) {
    case Category::parameter:
    case Category::state:
    case Category::output:
    case Category::input:
    case Category::auxiliary: return t.count[groupOfCategory(category)];
    default: return 0;    // state derivatives too: a host counts them by the states
    }
}

// Values

static double* valueOf(const SignalStore& t, int category, int index) {
    // Indicators have a group but are turned away here, so a host can neither read nor set them by
    // category.
    const int group = category >= Category::parameter ? groupOfCategory(category) : int(Group::none);
    if (group == Group::none || index < 0 || index >= t.count[group]) return nullptr;
    double* values = group == Group::P ? t.values.DP : t.values.row;
    return values ? values + t.start[group] + index : nullptr;
}

double sigGetValue(const SignalStore& t, int category, int index) {
    // Further codes of value references: an input, a parameter, and the time.
    if (category == 15 && index == 0xffffff) return t.values.row ? t.values.row[0] : 0;
    if (category == 10) category = Category::input;
    if (category == 14) category = Category::parameter;
    const double* value = valueOf(t, category, index);
    return value ? *value : 0;
}

int sigSetValue(SignalStore& t, int category, int index, double value) {
    double* place = valueOf(t, category, index);
    // Called before the value is stored, so the receiver can still read the old one. It is not
    // called if there is no place for the value.
    if (place && t.values.changed) t.values.changed(category, index, value);
    if (place) *place = value;
    if (t.values.started) return place != nullptr;

    // Before the start the value is a start value as well.
    const int group = category >= Category::parameter ? groupOfCategory(category) : int(Group::none);
    // A start value can be set even before the rows are laid out, when place is null. The group
    // and index are therefore checked again, on their own.
    if (group == Group::none || index < 0 || index >= t.count[group] || t.initialValues.empty()) return 0;
    // The record must have an entry among the start values, since its initialIndex is used as it
    // is.
    t.initialValues[t.records[t.recordOfGroup[group][index]].initialIndex].value = value;
    return 1;
}
