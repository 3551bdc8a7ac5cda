/*
 * Builds the signal table of the current instance from the declarations of a model. The counts
 * come first: sigSetParameterCounts, then sigCreateTable, which reserves the records and lays out
 * where each group has its values. Each definition then appends one record per element, takes the
 * next free positions of its group and notes which records it made. sigMarkConstant and
 * sigSetFlags work on that note, so they must follow the definition they mean. Definitions that do
 * not fit the declared counts are refused with a message, while an alias with a bad target is kept
 * without one.
 */
#include "signals/signal_table.h"
#include "instance/sim_instance.h"
#include "messages/numbered_messages.h"
#include "signals/signal_queries.h"
#include <numeric>

static SignalStore& table() { return simInstance().signals; }

// In the order of the groups, and the inverse of the list in groupOfCategory; a change to either
// enum must reach both.
static constexpr int categoryOfGroup[] = {Category::state,     Category::input,     Category::output,
                                          Category::indicator, Category::auxiliary, Category::derivative,
                                          Category::parameter};

int groupOfCategory(int category) {
    static constexpr int groups[] = {Group::Z, Group::P, Group::X, Group::D, Group::Y, Group::U, Group::W};
    return category >= 0 && category <= Category::auxiliary ? groups[category] : int(Group::none);
}

// Creating

void sigSetParameterCounts(int nReal, int nString) {
    table().nParameters = nReal;
    table().nStringParameters = nString;
}

int sigCreateTable(const std::array<int, 7>& elementCounts) {
    SignalStore t;
    // The new table replaces the old one as a whole, so the parameter counts must be set before
    // and are carried over here.
    t.nParameters = table().nParameters;
    t.nStringParameters = table().nStringParameters;
    t.nAliases = elementCounts[6];
    // The 1 is for the time. With the counts 2, 1, 1, 0, 0, 2, three aliases and four parameters,
    // there are 11 signals and room for 14 records.
    t.nSignals = std::accumulate(elementCounts.begin(), elementCounts.begin() + 6, 1) + t.nParameters +
                 t.nStringParameters;
    if (t.nSignals + t.nAliases < 1) {
        dserrFormat(2, "No signal elements defined.\n");
        return 1;
    }

    std::copy_n(elementCounts.begin(), 6, t.count.begin());
    t.count[Group::P] = t.nParameters;
    t.start[Group::X] = 1;
    // In the row of signals the groups follow each other behind the time. For the counts 2, 1, 1,
    // 0, 0, 2 they start at 1, 3, 4, 5, 5, 5. Parameters have their own array and keep the start
    // 0.
    for (int g = Group::U; g <= Group::D; g++) t.start[g] = t.start[g - 1] + t.count[g - 1];
    for (int g = 0; g < Group::count; g++) t.recordOfGroup[g].reserve(t.count[g]);

    t.records.reserve(t.nSignals + t.nAliases);
    t.records.push_back({.name = "Time", .description = "Time in [s]"});
    // Records hold views of these strings. A deque does not move its elements when it grows at the
    // end, so the views stay valid.
    t.elementNames = std::make_shared<std::deque<std::string>>();
    table() = std::move(t);
    return 0;
}

// Defining. An array is defined element by element, with the first index running fastest.

static bool hasRoom(int elements) {
    const SignalStore& t = table();
    return elements <= t.nSignals + t.nAliases - int(t.records.size());
}
int elementsOf(const Dimensions& dims) {
    // The product stops at the largest int instead of overflowing: 70000 by 70000 gives
    // 2147483647, which the checks for room then refuse. No dimensions give 1, and a size of 0
    // gives no elements.
    const auto product = [](int64_t n, int size) { return std::min<int64_t>(n * size, INT32_MAX); };
    return int(std::accumulate(dims.begin(), dims.end(), int64_t(1), product));
}

static std::string_view elementName(std::string_view name, int element, const Dimensions& dims) {
    if (dims.empty()) return name;
    std::string text(name);
    char separator = '(';
    for (const int size : dims) {
        // Element 3 of x with the sizes 2 and 3 gives 3 % 2 + 1 = 2, then 1 % 3 + 1 = 2, so its
        // name is x(2,2).
        text += separator + std::to_string(element % size + 1);
        element /= size;
        separator = ',';
    }
    return table().elementNames->emplace_back(text + ')');
}

static int wrongCounters(std::string_view name, int typ, int count, int filled, const Dimensions& dims) {
    std::string text = "Error should never occur. Wrong counters.\ntyp = %d, ndim = %d, idim = %d, ";
    std::vector<int> values{typ, count, filled};
    if (!dims.empty()) {
        text += "nelem = %d, ";
        values.push_back(elementsOf(dims));
    }
    return dserrFormat(2, text + "name = %s\n", {}, values, {std::string(name)}), 1;
}

// Appends the elements of one definition.
static void define(std::string_view name, const Dimensions& dims, SignalRecord record) {
    SignalStore& t = table();
    t.lastFirst = int(t.records.size());
    t.lastCount = elementsOf(dims);
    for (int k = 0; k < t.lastCount; k++) {
        SignalRecord& element = t.records.emplace_back(record);
        element.name = elementName(name, k, dims);
        // Elements take consecutive positions. An alias counts up in its target instead, and
        // without a target it keeps the index -1.
        if (record.category != Category::alias)
            element.valueIndex += k;
        else if (record.targetGroup != Group::none)
            element.targetIndex += k;
    }
}
static void defineInGroup(int group, std::string_view name, const Dimensions& dims, SignalRecord record) {
    SignalStore& t = table();
    std::vector<int>& records = t.recordOfGroup[group];
    record.category = int8_t(categoryOfGroup[group]);
    // The next free position of the group, so the order of definition decides where a value lies
    // in its array.
    record.valueIndex = t.start[group] + int(records.size());
    define(name, dims, record);
    t.lastGroup = group;
    for (int k = 0; k < t.lastCount; k++) records.push_back(t.lastFirst + k);
}

int aadcs_s__(std::string_view name, std::string_view description, int typ, const Dimensions& dims) {
    const SignalStore& t = table();
    const int group = typ - 1, filled = int(t.recordOfGroup[group].size()), elements = elementsOf(dims);
    // Comparing with the room that is left avoids a sum, which could overflow when elementsOf
    // returns the largest int.
    if (elements > t.count[group] - filled || !hasRoom(elements))
        return wrongCounters(name, typ, t.count[group], filled, dims);
    defineInGroup(group, name, dims, {.description = description});
    return 0;
}

int aadcp_s__(std::string_view name, std::string_view description, int type, const Dimensions& dims) {
    SignalStore& t = table();
    // Set before the checks, so that after a refused parameter sigSetFlags changes nothing instead
    // of reaching the definition before it.
    t.lastFirst = -1;
    t.lastGroup = Group::P;
    const int filled = int(t.recordOfGroup[Group::P].size()), elements = elementsOf(dims);
    if (type != 3 && type != 1 && type != -1)
        return dserrFormat(2, "Error should never occur, typ information of parameter is wrong.\n"), 1;
    if (!dims.empty() && (elements > t.nParameters - filled || !hasRoom(elements)))
        return wrongCounters(name, type, t.nParameters, filled, dims);
    if (filled >= t.nParameters) return dserrFormat(2, "Error should never occur, too many parameters.\n"), 1;
    if (!hasRoom(1))
        return dserrFormat(2, "Error should never occur, too many of something detected for parameters\n"), 1;
    const uint32_t flags = type == 3 ? 0 : type == 1 ? SignalFlag::integer : SignalFlag::boolean;
    defineInGroup(Group::P, name, dims, {.flags = flags, .constant = true, .description = description});
    return 0;
}

int sigDefineStringParameter(std::string_view name, std::string_view value) {
    SignalStore& t = table();
    t.lastFirst = -1;
    // A string parameter is in no group. X is noted so that sigMarkConstant refuses it with a
    // message.
    t.lastGroup = Group::X;
    if (t.nStringDefined >= t.nStringParameters)
        return dserrFormat(2, "Error should never occur, too many parameters.\n"), 1;
    if (!hasRoom(1))
        return dserrFormat(2, "Error should never occur, too many of something detected for parameters\n"), 1;
    // Made without a group, so it has no numeric value to look up. The flags include neverStored,
    // which keeps it out of the results, and its text is held as the description.
    define(name, {},
           {.flags = 0x21b,
            .category = Category::stringParameter,
            .constant = true,
            .valueIndex = t.nStringDefined++,
            .description = value});
    return 0;
}

// Aliases. One without a target stays in the table, but no result file has it.

static const int reportedAlready = 9999;

static bool isTarget(std::string_view name, int typ, int index, const Dimensions& dims) {
    // Only a scalar alias may refer to a parameter, type 7. An array of 3 from index 4 ends at 6,
    // so a group of 5 refuses it as a whole.
    const int types = dims.empty() ? 7 : 6, last = index + elementsOf(dims) - 1;
    if (typ < 1 || typ > types) {
        if (typ != reportedAlready)
            dserrFormat(1, "Type (= %d) of alias signal \"%s\" not in range 1..%d\n", {}, {typ, types},
                        {std::string(name)});
        return false;
    }
    // The declared count is used, not what is defined so far, so an alias given by index may come
    // before its target.
    const int count = table().count[typ - 1];
    if (index >= 1 && last <= count) return true;
    if (dims.empty())
        dserrFormat(1, "Index (= %d) of alias signal \"%s\" is not in\nrange 1..%d\n", {}, {index, count},
                    {std::string(name)});
    else
        dserrFormat(1, "Index (= %d..%d) of alias signal \"%s\" not in\nrange 1..%d\n", {},
                    {index, last, count}, {std::string(name)});
    return false;
}

int aadcs_sa__(std::string_view name, std::string_view description, int typ, int index, int sign,
               const Dimensions& dims) {
    // Checked before isTarget, which adds the number of elements to the index and needs it to be
    // small.
    if (!hasRoom(elementsOf(dims))) return wrongCounters(name, 7, table().nAliases, 0, dims);
    SignalRecord alias{.category = Category::alias, .description = description};
    if (isTarget(name, typ, index, dims)) {
        alias.targetGroup = int8_t(typ - 1);
        alias.targetIndex = index - 1;
        alias.sign = int8_t(sign);
    }
    // Reached with or without a target: a bad reference costs a message, but the name is defined
    // and the result is 0.
    define(name, dims, alias);
    return 0;
}

int sigDefineAliasByName(std::string_view name, std::string_view description, std::string_view referenceName,
                         int sign) {
    int group, index;
    // Finds only what is already defined, so here the target must come first. Aliases and string
    // parameters do not count as targets.
    sigFindExact(referenceName, group, index);
    if (group == Group::none) {
        dserrFormat(1, "Reference name \"%s\" for alias \"%s\" is unknown.\n", {}, {},
                    {std::string(referenceName), std::string(name)});
        // This type is out of range, so isTarget refuses it, but without a second message.
        return aadcs_sa__(name, description, reportedAlready, 0, sign);
    }
    // The time is found with index -1 and arrives as 0, which isTarget refuses as out of range.
    return aadcs_sa__(name, description, group + 1, index + 1, sign);
}

// What is said of the last definition

void sigMarkConstant(double value) {
    SignalStore& t = table();
    const int g = t.lastGroup;
    // These groups move to the constants of the result file. The value itself is not stored; it
    // only appears in the message for the others.
    if (g == Group::U || g == Group::Y || g == Group::Z || g == Group::W) {
        for (int k = 0; k < t.lastCount; k++) t.records[t.lastFirst + k].constant = true;
        return;
    }
    const std::string name(t.lastFirst >= 0 ? t.records[t.lastFirst].name : "");
    dserrFormat(1,
                "Function \"blo3co\" in DSblock is called to define a\nstate or state derivative constant "
                "(\"%s=%e\").\nThis is not possible.\n",
                {value}, {}, {name});
}

void sigSetFlags(int flags) {
    SignalStore& t = table();
    if (flags <= 0 || t.lastFirst < 0) return;
    // The flags are replaced, not added, so the new ones must include the type bits: 0x400 alone
    // would make an integer parameter lose its type.
    for (int k = 0; k < t.lastCount; k++) t.records[t.lastFirst + k].flags = uint32_t(flags);
}
