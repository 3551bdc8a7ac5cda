/*
 * Reads a simulation input file into a SimInput record. readFile loads all matrices and checks the
 * version, variablesOf brings old and new layouts into one form, and then the variables either
 * update those the record already has or, if it has none, become its variables. The settings are
 * taken last, so a file that is refused leaves them as they were. Matrix data is moved out of the
 * InputFile when it is used, so each matrix has one consumer. A separate, lighter path reads the
 * output settings alone.
 */
#include "experiment/file_rows.h"
#include "experiment/sim_input.h"
#include "matrixfile/get.h"
#include "messages/log.h"
#include "messages/text_format.h"
#include <algorithm>
#include <cerrno>
#include <cmath>
#include <cstring>
#include <limits>
#include <new>

// The matrices that a file may hold. Files before version 1.2 know parameters and states only.

static std::vector<AmatReadSpec> expectedMatrices() {
    using Ints = std::vector<int>;
    using Doubles = std::vector<double>;
    using Texts = std::vector<std::string_view>;
    // Counted from 0 in the list below: experiment is 0, param_names 4, x_names 6, initialName 11.
    // A matrix inserted further up shifts these numbers.
    const int paramNames = 4, xNames = 6, initialNames = 11;    // places in the list
    // Ties the row count of a matrix to that of the names at the given place. Later code relies on
    // it when it uses one index for names and values.
    const auto likeNames = [](AmatMatrix matrix, int names) {
        return AmatReadSpec{
            .matrix = std::move(matrix), .rowDim = AmatReadSpec::Equal::rows, .rowIndex = names};
    };
    // The sizes 7, 27 and 13 of the first three are the row counts that the functions in
    // file_rows.cpp give for version 4. The vector type in each entry is the one that texts() and
    // numbers() later find in it.
    return {
        {.matrix = {"experiment", -7, 1, Doubles()}},
        {.matrix = {"method", -27, 1, Doubles()}},
        {.matrix = {"settings", -13, 1, Ints()}},
        {.matrix = {"dim", 4, 1, Ints()}},
        {.matrix = {"param_names", 0, 0, Texts()}},
        likeNames({"param", 0, 1, Doubles()}, paramNames),
        {.matrix = {"x_names", 0, 0, Texts()}},
        likeNames({"x0", 0, 1, Doubles()}, xNames),
        likeNames({"xd0", 0, 1, Doubles()}, xNames),
        likeNames({"xscale", 0, 1, Doubles()}, xNames),
        {.matrix = {"tgrid", 0, 1, Doubles()}},
        {.matrix = {"initialName", 0, 0, Texts()}},
        likeNames({"initialValue", 0, 6, Doubles()}, initialNames),
        likeNames({"initialDescription", 0, 0, Texts()}, initialNames),
    };
}

// A file whose matrices have been read. Numbers that it lacks are empty.
struct InputFile {
    std::string path;
    int version = 0;    // the digit behind "1."
    // Starts as the list of what is expected; amatReadAll fills it in.
    std::vector<AmatReadSpec> matrices = expectedMatrices();

    // The name has to be one from expectedMatrices, because the result of the search is
    // dereferenced without a test.
    AmatReadSpec& find(std::string_view name) {
        const auto isIt = [&](const AmatReadSpec& m) { return m.matrix.name == name; };
        return *std::ranges::find_if(matrices, isIt);
    }
    // Each can be had once.
    std::vector<double> numbers(std::string_view name) {
        // Only the data is moved out. The flag found and the row count stay, so takeSettings can
        // still ask whether settings was in the file after its numbers are gone.
        return amatToDouble({"", 0, 0, std::move(find(name).matrix.data)});
    }
    // Works for the matrices listed with Texts; std::get throws for one that holds numbers.
    std::vector<std::string_view> texts(std::string_view name) {
        return std::move(std::get<std::vector<std::string_view>>(find(name).matrix.data));
    }
};

static int readFile(const std::string& path, InputFile& file) {
    AmatGetFile stream;
    if (amatGetOpen(path, "Aqarvion", "", stream)) return 1;
    const std::string version = amatGetVersion(stream);
    // The length is tested first, so that the characters behind it may be looked at. Versions 1.0
    // to 1.4 pass.
    if (version.size() != 3 || !version.starts_with("1.") || version[2] < '0' || version[2] > '4')
        return amatFailed(1, clocSprintf("Wrong version number \"%.400s\" on qarvion input file "
                                         "\"%.400s\"\n(must be 1.0, 1.1, or 1.2).\n",
                                         version.c_str(), path.c_str()));
    file.path = path;
    // Set before anything else asks for it: \"1.3\" becomes 3, the number that the row functions
    // expect.
    file.version = version[2] - '0';
    if (amatReadAll(stream, file.matrices)) return 1;

    const AmatReadSpec& experiment = file.find("experiment");
    // Rows are assigned by position. With seven rows in a 1.2 file the sixth value, a maximum step
    // size by the newer layout, would become the algorithm. A file without this matrix is fine.
    if (file.version >= 3 || !experiment.found || experiment.matrix.nrow == 6) return 0;
    return amatFailed(1, clocSprintf("Matrix \"experiment\" on file \"%.400s\"\nhas %d instead of 6 rows "
                                     "(file version number < 1.3).\n",
                                     path.c_str(), experiment.matrix.nrow));
}

// A matrix that the file lacks yields no numbers, and setRows then leaves the settings in the
// record alone.
static void takeSettings(InputFile& file, SimInput& input) {
    setRows(experimentRows(input.experiment, file.version), file.numbers("experiment"));
    setRows(methodRows(input.method, file.version), file.numbers("method"));
    setRows(outputRows(input.output, file.version), file.numbers("settings"));
    // Has to follow the method rows, which may just have changed both values.
    const bool sharesMemory = input.method.grid == 5 && input.method.shared == 2;
    // Comes after the output rows, since they would overwrite it: the combination of grid 5 and
    // shared 2 wins over an lshare of 0 in the file. Version 0 has no such row and is left out.
    if (file.find("settings").found && file.version >= 1 && sharesMemory) input.output.lshare = 1;

    // An empty grid means that the file gives none, so the one in the record stays.
    std::vector<double> tgrid = file.numbers("tgrid");
    if (!tgrid.empty()) input.tgrid = std::move(tgrid);
}

// Initial variables

struct FileVariables {
    // Names and entries go by the same index. The descriptions may be missing altogether, as they
    // are for files before 1.2.
    std::vector<std::string_view> names, descriptions;
    std::vector<InitialVariable> entries;    // none: the file has no values
    std::vector<double> numbers;             // from which these were made, in six columns
};

// Appends one group of an old file, so calling it for parameters and then for states gives one
// common list.
static void addOldVariables(InputFile& file, const char* names, const char* values, int category,
                            FileVariables& v) {
    const std::vector<std::string_view> texts = file.texts(names);
    const std::vector<double> numbers = file.numbers(values);
    // Counts the values, not the names: names without a matrix of values add nothing. Kind, weight
    // and limits keep the defaults of InitialVariable.
    for (size_t i = 0; i < numbers.size(); i++) {
        v.names.push_back(texts[i]);
        v.entries.push_back({.value = numbers[i], .category = int8_t(category)});
    }
}

// Turns the number in column 1 into a kind: 0.5 is desired with weight 0.5, -1 is fixed, -2 is
// continuing.
static void setKind(InitialVariable& v, double firstColumn) {
    // About 2.2e-14. Anything closer to zero counts as zero, so rounding noise doesn't turn a free
    // variable into a fixed or desired one.
    const double bound = 100 * std::numeric_limits<double>::epsilon();
    // The order matters, since -2 is also below -bound and has to be caught first. NaN fails every
    // comparison and ends up as free.
    v.kind = firstColumn > bound    ? InitialKind::desired
             : firstColumn < -1.5   ? InitialKind::continuing
             : firstColumn < -bound ? InitialKind::fixed
                                    : InitialKind::free;
    v.weight = v.kind == InitialKind::desired ? firstColumn : 0;
}

// Columns 5 and 6 are not interpreted here. setCategories does that, and only for variables that
// are new to the record.
static FileVariables variablesOf(InputFile& file) {
    FileVariables v;
    if (file.version < 2) {
        addOldVariables(file, "param_names", "param", Category::parameter, v);
        addOldVariables(file, "x_names", "x0", Category::state, v);
        return v;
    }
    v.names = file.texts("initialName");
    v.descriptions = file.texts("initialDescription");
    v.numbers = file.numbers("initialValue");
    // Without a matrix of values there are no entries but the names remain; updateVariables can
    // still use them for the descriptions.
    v.entries.resize(v.numbers.size() / 6);
    const size_t n = v.entries.size();
    for (size_t i = 0; i < n; i++) {
        InitialVariable& entry = v.entries[i];
        // The matrix is stored column by column, so column c, from 0, of row i is at i + c * n.
        // With n = 3, row 1 has its kind at 1, its value at 4, its minimum at 7 and its maximum at
        // 10.
        setKind(entry, v.numbers[i]);
        entry.value = v.numbers[i + n];
        entry.min = v.numbers[i + 2 * n];
        entry.max = v.numbers[i + 3 * n];
    }
    return v;
}

// The variables that a record has already

// Where the record has the variables of the file; -1: nowhere.
static std::vector<int> findVariables(const SimInput& input, const FileVariables& file, bool sameCategory) {
    // Stays empty as long as the steps last; for files in the usual order it is never built.
    NameIndex index;
    std::vector<int> positions;
    const size_t count = input.names.size();
    // The steps are a budget for the whole file, not for each name. With a, b, c in the record
    // there are 6; a file with c, a spends 2 on c and none on a, as the search goes on behind the
    // last hit and wraps around. The record must have at least one name, as next is looked at and
    // the remainder taken by count.
    size_t next = 0, steps = 2 * count;    // so many cost less than the index
    for (size_t i = 0; i < file.names.size(); i++) {
        const auto same = [&](size_t k) {
            // The category is compared for old files only, whose entries are as many as their
            // names.
            return input.names[k] == file.names[i] &&
                   (!sameCategory || input.entries[k].category == file.entries[i].category);
        };
        // Files mostly have the order of the record, or this order for each category.
        for (; steps > 0 && !same(next); steps--) next = (next + 1) % count;
        int position = int(next);
        // Once the steps are used up, the next place is still tried before the index is asked, so
        // runs in the right order stay cheap.
        if (steps == 0 && !same(next)) {
            // Names are added in record order, which makes a position in the index a position in
            // the record. The loop does nothing once all are in.
            index.reserve(count);
            while (size_t(index.size()) < count) index.add(input.names[index.size()]);
            position = file.names[i].empty() ? -1 : index.find(file.names[i], same);
        }
        // After a miss the search stays where it was, so one unknown name doesn't disturb those
        // behind it.
        if (position >= 0) next = (position + 1) % count;
        positions.push_back(position);
    }
    return positions;
}

static void reportUnknown(const InputFile& file, const FileVariables& v, size_t i) {
    // The version is asked first because a newer file may have names but no entries; an old one
    // has an entry for every name.
    const char* const what = file.version >= 2                              ? "initial variable"
                             : v.entries[i].category == Category::parameter ? "parameter"
                                                                            : "state";
    // A string_view need not end with a zero, which %s needs, hence the std::string.
    simMessage(0, clocSprintf("... %s \"%.400s\" in file \"%.400s\" ignored (not in model).\n", what,
                              std::string(v.names[i]).c_str(), file.path.c_str()));
}

// Variables that the file doesn't mention keep their values, and unknown ones are reported but are
// no error. If a name occurs twice in the file and once in the record, the later row wins.
static void updateVariables(const InputFile& file, const FileVariables& v, SimInput& input) {
    const std::vector<int> positions = findVariables(input, v, file.version < 2);
    for (size_t i = 0; i < positions.size(); i++) {
        if (positions[i] < 0) {
            reportUnknown(file, v, i);
            continue;
        }
        InitialVariable& entry = input.entries[positions[i]];
        // Category and flags are not taken over; those of the record stand.
        if (!v.entries.empty()) {
            const InitialVariable& given = v.entries[i];
            entry.value = given.value;
            entry.kind = given.kind;
            entry.weight = given.weight;
            entry.min = given.min;
            entry.max = given.max;
        }
        if (entry.category != Category::stringParameter || v.descriptions.empty()) continue;
        // The list may still be empty, and describe is given a position in it. If it has the full
        // length already, this changes nothing.
        input.descriptions.resize(input.names.size());
        input.describe(positions[i], v.descriptions[i]);
    }
}

// The variables of the file alone

static int setCategories(const InputFile& file, FileVariables& v) {
    const size_t n = v.entries.size();
    for (size_t i = 0; i < n; i++) {
        // Rounded before the conversion, which cuts: 1.9999999 has to give 2, not 1.
        const int category = wholeNumber(std::round(v.numbers[i + 4 * n]));
        const int flags = wholeNumber(std::round(v.numbers[i + 5 * n]));
        // Checked while still an int, before it is narrowed to int8_t below.
        if (category < 1 || category > 8 || category == Category::alias)
            return amatFailed(1, clocSprintf("Matrix \"initial\" on file \"%.400s\"\nhas wrong variable type "
                                             "(= %d) in row %d.\n",
                                             file.path.c_str(), category, int(i + 1)));
        if (flags < 0)
            return amatFailed(1, clocSprintf("Matrix \"initial\" on file \"%.400s\"\nhas wrong variable base "
                                             "type (= %d) in row %d (must be >=0).\n",
                                             file.path.c_str(), flags, int(i + 1)));
        v.entries[i].category = int8_t(category);
        v.entries[i].flags = uint16_t(flags);
    }
    return 0;
}

static int checkCounts(const InputFile& file, const FileVariables& v) {
    // Reads the categories in the entries, so setCategories must have run before.
    const auto count = [&](int category) {
        return int(std::ranges::count(v.entries, category, &InitialVariable::category));
    };
    const std::string start =
        clocSprintf("Matrix \"initial\" on file \"%.400s\" is wrong.\n", file.path.c_str());
    const int states = count(Category::state), derivatives = count(Category::derivative);
    if (states != derivatives)
        return amatFailed(1, start + clocSprintf("number of states (=%d) is not equal to number of state "
                                                 "derivatives (=%d).\n",
                                                 states, derivatives));
    // Here names without values are refused, in contrast to an update, because there is nothing in
    // the record to fall back on.
    if (v.names.size() != v.entries.size())
        return amatFailed(1, start + clocSprintf("(unexpected error; ni=%d, ni_varType=%d).\n",
                                                 int(v.names.size()), int(v.entries.size())));
    return 0;
}

static int adoptVariables(const InputFile& file, FileVariables& v, SimInput& input) {
    // The order in the condition is needed, as checkCounts counts what setCategories has entered.
    // Old files have their categories from addOldVariables.
    if (file.version >= 2 && (setCategories(file, v) || checkCounts(file, v))) return 1;
    if (file.version < 2) {
        // Each state has a derivative.
        const auto states = std::ranges::count(v.entries, Category::state, &InitialVariable::category);
        // Old files don't list derivatives, so they are appended as free entries behind everything
        // else: 2 parameters and 3 states make 8 entries.
        v.entries.resize(v.entries.size() + states,
                         {.kind = InitialKind::free, .category = Category::derivative});
        // Keeps one name per entry; the names of the added derivatives are empty.
        v.names.resize(v.entries.size());
    }
    // The record is touched only after all checks, so a refused file leaves its variables as they
    // were. The names are views without characters of their own, so they pass through the text
    // store of the record.
    input.names = input.texts.keepAll(v.names);
    input.descriptions = input.texts.keepAll(v.descriptions);
    input.entries = std::move(v.entries);
    return 0;
}

static int readInput(const std::string& path, SimInput& input) {
    InputFile file;
    if (readFile(path, file)) return 1;
    FileVariables variables = variablesOf(file);
    // An empty record takes its variables from the file; otherwise the record decides which
    // variables exist, and the file only changes them.
    if (!input.entries.empty())
        updateVariables(file, variables, input);
    else if (adoptVariables(file, variables, input))
        return 1;
    takeSettings(file, input);
    return 0;
}

// Doesn't report a missing settings matrix: the defaults come back, as they do when the file can't
// be opened.
OutputSettings aqarvionOutput(const std::string& path) {
    OutputSettings output;
    AmatGetFile file;
    if (amatGetOpen(path, "Aqarvion", "", file)) return output;
    const std::string version = amatGetVersion(file);
    AmatMatrix matrix;
    while (amatGetNext(file, matrix) < 2 && matrix.name != "settings") matrix = {};
    // The loop also ends when no matrix is left, so the name is asked again. The length test
    // guards the access to the version digit.
    if (matrix.name == "settings" && version.size() == 3)
        setRows(outputRows(output, version[2] - '0'), amatToDouble(matrix));
    return output;
}

// Returns 0 when the file has been taken over. Lack of memory becomes an ordinary failure with a
// message; other exceptions pass through to the caller.
int aqarvionRead(const std::string& path, SimInput& input) {
    try {
        return readInput(path, input);
    } catch (const std::bad_alloc&) {
        return amatFailed(1,
                          clocSprintf("Not possible to allocate enough storage for qarvion input:\n%.400s\n",
                                      std::strerror(ENOMEM)));
    }
}
