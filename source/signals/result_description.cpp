/*
 * Chooses the signals that a result file shows and builds its description: names, column numbers,
 * constants and the positions of the values that grow. The rows are chosen first, each with the
 * record that has its values, so that aliases share a column with their target. Columns are then
 * numbered for each of the two matrices, and the later steps rely on those numbers. The settings
 * and signals come from the current instance, whose list of column names is replaced on the way.
 */
#include "signals/result_description.h"
#include "instance/sim_instance.h"
#include <algorithm>
#include <limits>
#include <new>

// The two storage bits are compared as a pair. Flags 0x200 alone keep a signal out, 0x400 alone do
// so without lperf, and 0x600 matches neither test and goes on to the marks.
bool sigResultExcluded(const SignalRecord& r, bool lperf, bool markMode) {
    const uint32_t storage = r.flags & (SignalFlag::neverStored | SignalFlag::isProtected);
    if (storage == SignalFlag::neverStored) return true;
    if (storage == SignalFlag::isProtected && !lperf) return true;
    const bool needsMark = r.category == Category::derivative || r.category == Category::auxiliary ||
                           r.category == Category::alias;
    return markMode && needsMark && !(r.flags & SignalFlag::marked);
}

// Gets the category of the record that has the values, so an alias is judged by its target.
// Indicators and string parameters end in the default and get no row.
static bool isWanted(int category, const OutputSettings& output) {
    switch (category) {
    case Category::parameter: return true;
    case Category::state: return output.lx == 1;
    case Category::derivative: return output.lxd == 1;
    case Category::output: return output.ly == 1;
    case Category::input: return output.lu == 1;
    case Category::auxiliary: return output.lw == 1;
    default: return false;
    }
}

namespace {

// A name in the result file, and the record that has its values.
struct Row {
    int record, target;
    bool isAlias() const { return record != target; }
};

struct Columns {
    std::vector<int> constants{0}, growing{0};    // records; the first one is the time
    std::vector<int> ofRecord;                    // column of each record, from 1; 0 without one
};

}    // namespace

static std::vector<Row> describedRows(const SignalStore& t, const OutputSettings& output) {
    const auto isMarked = [](const SignalRecord& r) { return (r.flags & SignalFlag::marked) != 0; };
    // Without any mark in the table the marks are ignored, or all derivatives, auxiliaries and
    // aliases would drop out.
    const bool markMode = output.lz == 0 && std::any_of(t.records.begin(), t.records.end(), isMarked);
    std::vector<Row> rows;
    for (int i = 1; i < int(t.records.size()); i++) {
        const SignalRecord& r = t.records[i];
        const bool isAlias = r.category == Category::alias;
        if (r.name.empty() || sigResultExcluded(r, output.lperf == 1, markMode)) continue;
        // An alias without a target must leave here, as its group of -1 cannot be looked up below.
        if (isAlias && (output.la != 1 || r.targetGroup == Group::none)) continue;
        // The target's group must be filled by now. A target excluded under its own name can still
        // be shown by its alias.
        const int target = isAlias ? t.recordOfGroup[r.targetGroup][r.targetIndex] : i;
        if (isWanted(t.records[target].category, output)) rows.push_back({i, target});
    }
    return rows;
}

// Signals first, then those that only an alias shows.
static Columns assignColumns(const SignalStore& t, const std::vector<Row>& rows) {
    Columns columns;
    columns.ofRecord.resize(t.records.size());
    for (const bool aliases : {false, true}) {
        for (const Row& row : rows) {
            int& column = columns.ofRecord[row.target];
            // Take growing rows a, b as an alias of a, and c as an alias of a hidden d. The first
            // pass gives a column 2, after the time; the second skips b, whose target has a
            // column, and gives d column 3.
            if (row.isAlias() != aliases || column) continue;
            std::vector<int>& records = t.records[row.target].constant ? columns.constants : columns.growing;
            records.push_back(row.target);
            column = int(records.size());
        }
    }
    return columns;
}

static double valueOf(const SignalStore& t, const SignalRecord& r) {
    const double* values = r.category == Category::parameter ? t.values.DP : t.values.row;
    return values ? values[r.valueIndex] : 0;
}

static std::vector<float> inSinglePrecision(const std::vector<double>& values) {
    std::vector<float> rounded;
    const double largest = std::numeric_limits<float>::max();
    // Converting a double beyond the range of float is undefined, so it is held at the largest
    // finite value: 1e300 becomes about 3.4e38.
    for (const double value : values) rounded.push_back(float(std::clamp(value, -largest, largest)));
    return rounded;
}

// The constants, at the start and at the end of the run.
static void fillConstants(AmatMatrix& data, const SignalStore& t, const Columns& columns,
                          const ExperimentValues& experiment) {
    if (columns.constants.size() == 1) return;
    data.nrow = experiment.StopTime > experiment.StartTime ? 2 : 1;
    data.ncol = int(columns.constants.size());
    // The matrix is filled column by column. A run from 0 to 10 with one constant 5 gives 0, 10,
    // 5, 5. If the stop time is not after the start, only one row is left, here 0, 5.
    std::vector<double> values{experiment.StartTime, experiment.StopTime};
    values.resize(data.nrow);
    for (int i = 1; i < data.ncol; i++)
        values.insert(values.end(), data.nrow, valueOf(t, t.records[columns.constants[i]]));
    if (data.type() == MatrixType::realMatrix)
        data.data = inSinglePrecision(values);
    else
        data.data = std::move(values);
}

// Names, and where each has its values.
static void describeRows(Atrajectory& result, const SignalStore& t, const std::vector<Row>& rows,
                         const Columns& columns, const char* timeName) {
    const int n = int(rows.size()) + 1;
    std::vector<std::string_view> names{timeName}, descriptions{t.records[0].description};
    names.reserve(n);
    descriptions.reserve(n);
    // A table of n rows and 4 columns, stored column by column; the third column keeps its zeros.
    std::vector<int> dataInfo(4 * n);
    const auto inform = [&](int row, int matrix, int column, int extrapolation) {
        dataInfo[row] = matrix;
        dataInfo[n + row] = column;
        dataInfo[3 * n + row] = extrapolation;
    };
    inform(0, 0, 1, -1);
    for (const Row& row : rows) {
        const SignalRecord &r = t.records[row.record], &target = t.records[row.target];
        // The sign is carried by the column number: an alias with sign -1 of the signal in column
        // 3 gets -3, so negated values need no column of their own.
        const int column = columns.ofRecord[row.target] * (row.isAlias() ? r.sign : 1);
        inform(int(names.size()), target.constant ? 1 : 2, column, target.constant ? 0 : -1);
        names.push_back(r.name);
        descriptions.push_back(r.description);
    }
    result.name = amatTextView("name", std::move(names));
    result.descriptions = amatTextView("description", std::move(descriptions));
    result.dataInfo.nrow = n;
    result.dataInfo.data = std::move(dataInfo);
}

// A column bears the name of its signal, or of the first alias that shows it.
static std::vector<std::string_view> columnNames(const SignalStore& t, const std::vector<Row>& rows,
                                                 const Columns& columns) {
    std::vector<std::string_view> names(columns.growing.size());
    names[0] = t.records[0].name;
    for (const Row& row : rows) {
        // Constants are numbered in the other matrix, so their numbers would pick a wrong name
        // here.
        if (t.records[row.target].constant) continue;
        std::string_view& name = names[columns.ofRecord[row.target] - 1];
        // The first alias fills an empty name and later ones leave it, while the signal's own row
        // replaces it in either order.
        if (name.empty() || !row.isAlias()) name = t.records[row.record].name;
    }
    return names;
}

static std::unique_ptr<Atrajectory> describe(std::vector<int>& resultValueIndex, bool nameItIndex) {
    SimInstance& instance = simInstance();
    SignalStore& t = instance.signals;
    const std::vector<Row> rows = describedRows(t, instance.output);
    const Columns columns = assignColumns(t, rows);
    t.resultNames = columnNames(t, rows, columns);
    resultValueIndex.clear();
    // Parameters are defined as constant, so what grows lies in the row of signals. The first
    // position is 0, the time.
    for (const int record : columns.growing) resultValueIndex.push_back(t.records[record].valueIndex);

    const bool isDouble = instance.output.lprec == 1;
    auto result = atrajNew(2, isDouble ? MatrixType::doubleMatrix : MatrixType::realMatrix);
    describeRows(*result, t, rows, columns, nameItIndex ? "Index" : "Time");
    fillConstants(result->data[0], t, columns, instance.experiment);
    result->data[1].ncol = int(columns.growing.size());
    return result;
}

std::unique_ptr<Atrajectory> sigResultDescription(std::vector<int>& resultValueIndex, bool nameItIndex) {
    try {
        return describe(resultValueIndex, nameItIndex);
    } catch (const std::bad_alloc&) {
        // The column names and the caller's list may have been changed before memory ran out, so
        // neither counts after a null result.
        simMessage(2, "Not enough storage for result data\n");
        return nullptr;
    }
}
