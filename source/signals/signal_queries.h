#pragma once
#include "signals/signal_table.h"

// The first record with this name, blanks aside, that is accepted; -1 without one.
template <class Accept> int sigFindRecord(SignalStore& t, std::string_view name, const Accept& accept) {
    t.index.reserve(t.records.size());
    while (t.index.size() < int(t.records.size())) t.index.add(t.records[t.index.size()].name);
    return t.index.find(name, [&](int i) { return !t.records[i].name.empty() && accept(t.records[i]); });
}

// Of the current instance. Group::none and index -1 stand for an unknown name, and for variables that are no
// numbers. The index counts within the group; that of the time is -1.
void sigFindByName(std::string_view name, int& group, int& index, int& sign);    // blanks do not count
void sigFindExact(std::string_view name, int& group, int& index);                // without aliases
std::string sigStateName(int i);
std::string sigInputName(int i);
std::string sigOutputName(int i);
int sigInputCount();
std::vector<std::string> sigParameterNames();
std::vector<std::string> sigXuyNames(bool skipFirst = false);    // states, inputs, outputs
std::vector<std::string> sigResultNames();                       // of the result columns, the time first

int sigDefinedCount();
struct SignalDetails {
    std::string_view name;
    int group = Group::none, index = -1, sign = 0, baseType = 0;
    bool notIndicator = false;
};
bool sigRecordInfo(int record, SignalDetails&);    // false: there is no such record

// For a host, of any instance. Results: 1, or 0 for nothing.
struct SignalInfo {
    int category = 0, index = -1;
    uint32_t flags = 0;
    std::string_view name;
};
int sigNextSignal(const SignalStore&, SignalInfo&, int& cursor);    // the cursor starts at 0
int sigNextAlias(const SignalStore&, SignalInfo& target, std::string_view& aliasName, int& sign, int& cursor);
int sigNextAny(const SignalStore&, SignalInfo&, std::string_view& aliasName, int& sign, int& cursor);
int sigFindInStore(SignalStore&, std::string_view name, SignalInfo&);
int sigFindNth(const SignalStore&, int category, int n, SignalInfo&);
std::string_view sigNthName(const SignalStore&, int category, int n);
int sigCategoryCount(const SignalStore&, int category);
std::string_view sigNthDescription(const SignalStore&, int category, int n);
// hint: the number of the record plus 1, where the caller knows it
std::string_view sigDescriptionByCategory(const SignalStore&, int category, int n, int hint);

double sigGetValue(const SignalStore&, int category, int index);
int sigSetValue(SignalStore&, int category, int index, double value);
