/*
 * Turns a SimInput into a list of named matrices and writes them as one class file, in the current
 * layout or the old one. Both begin with the settings; then the current layout puts the selected
 * variables into one table of six columns, while the old one has separate names and values for
 * parameters and for states. Names and values are picked through the same list of indices, which
 * keeps their rows in step. A common function builds the list, writes it and turns a lack of
 * memory into a failure result.
 */
#include "experiment/file_rows.h"
#include "experiment/sim_input.h"
#include "matrixfile/put.h"
#include "messages/log.h"
#include "platform/paths.h"
#include <algorithm>
#include <new>

// Matrices with one setting in each row

static std::vector<std::string> commentsOf(std::span<const FileRow> rows, int indent) {
    std::vector<std::string> comments;
    for (const FileRow& row : rows) {
        // The += returns the new element itself, so text refers to the string in the vector and
        // the loop below extends it in place.
        std::string& text = comments.emplace_back(indent, ' ') += "# ";
        for (const char c : row.comment) {
            text += c;
            // A comment of several lines goes on below its first one: each further line starts
            // with 27 blanks and a #, whatever the indent is.
            if (c == '\n') text.append(27, ' ') += '#';
        }
    }
    return comments;
}

static AmatPutItem commented(AmatMatrix matrix, const char* heading, std::span<const FileRow> rows,
                             int indent) {
    // The texts are kept in the memory of the matrix, because the strings from commentsOf end with
    // this statement while the views go on into the item. This has to happen before the matrix is
    // moved.
    std::vector<std::string_view> comments = matrix.texts.keepAll(commentsOf(rows, indent));
    return {.matrix = std::move(matrix), .rowNames = std::move(comments), .comment = heading};
}
static AmatPutItem reals(const char* name, const char* heading, std::span<const FileRow> rows) {
    return commented({name, int(rows.size()), 1, rowValues(rows)}, heading, rows, 3);
}
static AmatPutItem integers(const char* name, const char* heading, std::span<const FileRow> rows,
                            int indent) {
    // The values arrive as doubles and are converted to int, so that the matrix gets integer
    // elements.
    const std::vector<double> values = rowValues(rows);
    return commented({name, int(rows.size()), 1, std::vector<int>(values.begin(), values.end())}, heading,
                     rows, indent);
}

static std::vector<AmatPutItem> settings(const SimInput& input, int version) {
    // Local copies, since the input is const and a row holds the address of its value. They have
    // to live until the values are read, which happens while the list below is built.
    ExperimentValues experiment = input.experiment;
    MethodValues method = input.method;
    OutputSettings output = input.output;
    std::vector<AmatPutItem> items{
        reals("experiment", "\n#    Experiment parameters", experimentRows(experiment, version)),
        reals("method", "\n#    Method tuning parameters", methodRows(method, version)),
        integers("settings", "\n#    Output parameters", outputRows(output, version), 25),
    };
    const int points = int(input.tgrid.size());
    // The points are written whenever there are some, even if method.grid is not 2. Without points
    // the matrix is left out.
    if (points > 0)
        items.push_back(
            {.matrix = {"tgrid", points, 1, input.tgrid}, .comment = "\n#    Grid points, if grid = 2"});
    return items;
}

// Initial variables

template <class Accept> static std::vector<int> select(const SimInput& input, const Accept& accept) {
    std::vector<int> selected;
    // Gives indices into entries in ascending order. There must be a name for each entry, and a
    // variable whose name is empty does not get into the file.
    for (size_t i = 0; i < input.entries.size(); i++)
        if (!input.names[i].empty() && accept(input.entries[i].category)) selected.push_back(int(i));
    return selected;
}
static std::vector<std::string_view> textsOf(const std::vector<std::string_view>& texts,
                                             std::span<const int> selected) {
    std::vector<std::string_view> result;
    result.reserve(selected.size());
    for (const int i : selected) result.push_back(texts[i]);
    return result;
}

// Folds kind and weight into one number: three kinds have a fixed code, and any other kind shows
// its weight instead.
static double firstColumn(const InitialVariable& v) {
    switch (v.kind) {
    case InitialKind::fixed: return -1;
    case InitialKind::free: return 0;
    case InitialKind::continuing: return -2;
    default: return v.weight;
    }
}

static void addVariables(std::vector<AmatPutItem>& items, const SimInput& input) {
    const std::vector<int> written = select(input, [](int category) { return category != 0; });
    const size_t n = written.size();
    // The table is stored column by column: with n = 3 variables, the min (column 2) of row 1
    // lands at 1 + 2 * 3 = 7.
    std::vector<double> values(6 * n);
    for (size_t row = 0; row < n; row++) {
        const InitialVariable& v = input.entries[written[row]];
        const double columns[] = {firstColumn(v), v.value, v.min, v.max, double(v.category), double(v.flags)};
        for (int column = 0; column < 6; column++) values[row + column * n] = columns[column];
    }

    std::vector<std::string_view> names = textsOf(input.names, written);
    items.push_back(
        {.matrix = amatTextView("initialName", names), .comment = "\n#    Names of initial variables"});
    // The names are moved away here, so the matrix of names above has to be made first.
    items.push_back(
        {.matrix = {"initialValue", int(n), 6, std::move(values)}, .pad = 4, .rowNames = std::move(names)});
    // If there are descriptions, there must be one for each entry, as they are picked with the
    // indices of the entries.
    if (input.descriptions.empty()) return;
    items.push_back({.matrix = amatTextView("initialDescription", textsOf(input.descriptions, written)),
                     .comment = initialVariablesComment});
}

// What old files say of the variables of one category.
struct OldMatrices {
    const char *names, *namesHeading, *values, *valuesHeading;
};
static void addOldVariables(std::vector<AmatPutItem>& items, const SimInput& input,
                            std::span<const int> written, const OldMatrices& m) {
    // Takes the start values alone: kind, limits and flags have no place in the old layout.
    std::vector<double> values;
    for (const int i : written) values.push_back(input.entries[i].value);
    std::vector<std::string_view> names = textsOf(input.names, written);
    items.push_back({.matrix = amatTextView(m.names, names), .comment = m.namesHeading});
    items.push_back({.matrix = {m.values, int(written.size()), 1, std::move(values)},
                     .pad = 4,
                     .rowNames = std::move(names),
                     .comment = m.valuesHeading});
}

static std::vector<AmatPutItem> oldItems(const SimInput& input) {
    std::vector<AmatPutItem> items = settings(input, 1);
    const auto parameters = select(input, [](int category) { return category == Category::parameter; });
    const auto states = select(input, [](int category) { return category == Category::state; });

    // All parameters are counted as double here, so the integer and logical counts stay 0. With 5
    // parameters and 2 states the rows read 5, 0, 0, 2.
    int ndp = int(parameters.size()), nip = 0, nlp = 0, nx = int(states.size());
    const FileRow dimensions[] = {{&ndp, "ndp      number of double  parameters"},
                                  {&nip, "nip      number of integer parameters"},
                                  {&nlp, "nlp      number of logical parameters"},
                                  {&nx, "nx       number of state variables"}};
    items.push_back(integers("dim", "\n#    Dimension parameters", dimensions, 24));
    addOldVariables(items, input, parameters,
                    {"param_names", "\n#    Names of model parameters", "param",
                     "\n#    dp/ip/lp  actual values of model parameters"});
    addOldVariables(
        items, input, states,
        {"x_names", "\n#    Names of state variables", "x0", "\n#    x0  initial state variables"});
    return items;
}

// Files

template <class Items> static int write(const std::string& path, bool binary, const SimInput& input,
                                        const char* version, const std::string& description,
                                        const Items& items) {
    try {
        const bool isSource = std::ranges::any_of(
            input.sources, [&](const std::string& source) { return sameFile(path, source); });
        // The items are built inside the try, so that running out of memory while the matrices are
        // put together is caught as well.
        return amatPutClassFile(path, binary, "Aqarvion", version, description, items(), isSource);
    } catch (const std::bad_alloc&) {
        simMessage(2, "Not enough memory to write data on file\n");
        return amatFailed(1, "Not enough memory to write data on file\n");
    }
}

int dsinWrite(const std::string& path, bool binary, const SimInput& input, const std::string& description) {
    return write(path, binary, input, "1.4", description, [&] {
        // The settings rows have a version number of their own: 4 goes with the file version 1.4,
        // and 1 with 1.1.
        std::vector<AmatPutItem> items = settings(input, 4);
        addVariables(items, input);
        return items;
    });
}

int dsinWriteOld(const std::string& path, bool binary, const SimInput& input,
                 const std::string& description) {
    // This does not stop the writing: the file is still made, with the parameters and states among
    // the variables.
    if (std::ranges::any_of(input.entries, [](const auto& v) { return v.kind == InitialKind::continuing; }))
        simMessage(
            1, "The old format keeps parameters and states only: models with more can't go on from it.\n");
    return write(path, binary, input, "1.1", description, [&] { return oldItems(input); });
}
