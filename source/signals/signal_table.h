#pragma once
#include "signals/name_index.h"
#include "visit_fields.h"
#include <array>
#include <deque>
#include <functional>
#include <memory>
#include <string>

// All that a model declares: its signals, parameters and the other names of both.

namespace Category {
enum { indicator, parameter, state, derivative, output, input, auxiliary, alias, stringParameter };
}
namespace Group {
enum { X, U, Y, Z, W, D, P, count, none = -1 };
}
int groupOfCategory(int category);    // Group::none without one

namespace SignalFlag {
enum { boolean = 1, integer = 2, typeMask = 3, neverStored = 0x200, isProtected = 0x400, marked = 0x800 };
}

struct SignalRecord {
    uint32_t flags = 0;
    int8_t category = 0;
    bool constant = false;
    int8_t targetGroup = Group::none, sign = 0;    // of an alias
    int targetIndex = -1;
    int valueIndex = 0;       // in a row of signals, in DP, or among the string parameters
    int initialIndex = -1;    // in the tables of start values
    std::string_view name = {}, description = {};
};

// An entry of the table that an experiment file holds.
struct InitialVariable {
    double value = 0, weight = 0, min = 0, max = 0, nominal = 0;
    int8_t kind = 0, category = 0;
    uint16_t flags = 0;
};
// Category and flags never change.
void visitFields(InitialVariable& v, auto&& visitor) {
    visitEach(v, visitor, v.value, v.weight, v.min, v.max, v.nominal, v.kind, leftOut(v.category, v.flags));
}
namespace InitialKind {
enum { fixed, free, desired, continuing };
}

// The values of a run that has been laid out.
struct SignalValues {
    double* row = nullptr;    // time, X, U, Y, Z, W, XD
    double* DP = nullptr;
    bool started = false;
    std::function<void(int category, int index, double value)> changed;    // by a host: numbers just before
};

struct SignalStore {
    std::vector<SignalRecord> records;    // the first one is the time
    std::array<int, Group::count> count{}, start{};
    std::array<std::vector<int>, Group::count> recordOfGroup;
    int nSignals = 0, nAliases = 0, nParameters = 0, nStringParameters = 0, nStringDefined = 0;

    // The records of the last definition.
    int lastFirst = 0, lastCount = 0, lastGroup = Group::none;

    // Start values, in the order of the records that have some.
    std::vector<std::string_view> initialNames, initialDescriptions;
    std::vector<InitialVariable> initialValues;

    SignalValues values;
    std::vector<std::string_view> resultNames;    // of the columns that grow
    NameIndex index;
    std::shared_ptr<std::deque<std::string>> elementNames;    // copies of the table share them
};
// Of the table only start values change in a run.
void visitFields(SignalValues& v, auto&& visitor) {
    visitEach(v, visitor, v.started, leftOut(v.row, v.DP, v.changed));
}
void visitFields(SignalStore& t, auto&& visitor) {
    visitEach(t, visitor, t.initialValues, t.values,
              leftOut(t.records, t.count, t.start, t.recordOfGroup, t.nSignals, t.nAliases, t.nParameters,
                      t.nStringParameters, t.nStringDefined, t.lastFirst, t.lastCount, t.lastGroup,
                      t.initialNames, t.initialDescriptions, t.resultNames, t.index, t.elementNames));
}

// Definitions for the table of the current instance. Names and descriptions must live as long as the table.
// Results: 0, or 1 after a message. Elements are counted by the groups X, U, Y, Z, W, D and for the aliases;
// typ is Group + 1.
void sigSetParameterCounts(int nReal, int nString);
int sigCreateTable(const std::array<int, 7>& elementCounts);
using Dimensions = std::vector<int>;    // none: a scalar
int elementsOf(const Dimensions& dims);
int aadcs_s__(std::string_view name, std::string_view description, int typ, const Dimensions& dims = {});
int aadcs_sa__(std::string_view name, std::string_view description, int typ, int index, int sign,
               const Dimensions& dims = {});    // index counts from 1
int sigDefineAliasByName(std::string_view name, std::string_view description, std::string_view referenceName,
                         int sign);
int aadcp_s__(std::string_view name, std::string_view description, int type, const Dimensions& dims = {});
int sigDefineStringParameter(std::string_view name, std::string_view value);
void sigMarkConstant(double value);
void sigSetFlags(int flags);
