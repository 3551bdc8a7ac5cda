/*
 * Builds, checks and stores the tables that are later called by ID. makeBuiltinTable checks the
 * arguments, lets valuesOf fetch a private copy of the matrix from the caller's data, a file or
 * the program's own tables, checks sizes and abscissas, and prepares curves or a surface.
 * registerBuiltinTable then appends the entry, and its place becomes the ID. The two steps are
 * separate so that tables over time can set their state in between. Files are read once and kept
 * by name until qarTableFreeFiles.
 */
#include "tables/builtin_tables.h"
#include "matrixfile/get.h"
#include "messages/log.h"
#include "messages/text_format.h"
#include "tables/builtin_error.h"
#include "tables/user_tables.h"
#include <algorithm>
#include <climits>
#include <cmath>
#include <unordered_map>

// Highest number of entries, so IDs run from 0 to 799.
static constexpr int mostTables = 800;

std::vector<qarTableEntry>& qarTables() {
    static std::vector<qarTableEntry> tables;
    return tables;
}

// Halves round away from zero: 2.5 gives 3. NaN and huge numbers cannot be cast to int, so they
// become INT_MIN or the nearest limit, which the range checks for IDs, columns, nipo and nipoType
// refuse.
int nearestInteger(double x) {
    return std::isnan(x) ? INT_MIN : int(std::clamp<double>(std::round(x), INT_MIN, INT_MAX));
}

// Files

static std::unordered_map<std::string, std::vector<AmatMatrix>> files;

static const std::vector<AmatMatrix>& qarTableLoadFile(const std::string& fileName) {
    // The key is the name as given, so two spellings of one path are read separately. References
    // to the stored matrices hold until files is cleared.
    if (const auto known = files.find(fileName); known != files.end()) return known->second;
    modelMessage("... \"" + fileName + "\" loading (tables for interpolation)");
    AmatGetFile file;
    if (amatGetOpen(fileName, "NoClass", "", file) != 0) modelError(amatMessageBuffer());
    std::vector<AmatMatrix> matrices(1);
    // Each matrix is read into the last element, and a new empty one follows each success. A file
    // with two matrices ends with three elements, the spare one being dropped below.
    int result;
    while ((result = amatGetNext(file, matrices.back())) == 0) matrices.emplace_back();
    // Result 3 is the regular end of the file; any other nonzero result is an error. The file is
    // stored only after this, so a failed reading leaves no entry.
    if (result != 3) modelError(amatMessageBuffer());
    matrices.pop_back();
    return files[fileName] = std::move(matrices);
}

static const AmatMatrix& qarTableFindMatrix(const std::string& fileName, const std::string& name) {
    const std::vector<AmatMatrix>& matrices = qarTableLoadFile(fileName);
    const auto found = std::ranges::find(matrices, name, &AmatMatrix::name);
    if (found == matrices.end())
        builtinTableError("Matrix \"" + name + "\" not found on file \"" + fileName + "\".\n");
    // valuesOf takes the data out as doubles with std::get, which would throw for another type.
    if (found->type() != MatrixType::doubleMatrix)
        builtinTableError("Table matrix \"" + name + "\" has not the required datatype\n");
    return *found;
}

// Registration

static TableFileMatrix copyOf(const double* data, int rows, int columns, bool byColumns) {
    // The data are not touched, as there may be none when the table comes from elsewhere. The
    // sizes are kept for checkSizes, which refuses them if this matrix is used.
    if (rows < 1 || columns < 1) return {size_t(std::max(rows, 0)), size_t(std::max(columns, 0)), {}};
    TableFileMatrix table{size_t(rows), size_t(columns), {data, data + size_t(rows) * columns}};
    // The rest of the code expects rows one after another. A matrix of 2 rows and 3 columns that
    // arrives as 11 21 12 22 13 23 becomes 11 12 13 21 22 23.
    if (byColumns) transposeInPlace(table.nRow, table.nCol, table.values.data());
    return table;
}

static std::shared_ptr<const TableFileMatrix>
valuesOf(const std::string& tableName, const std::string& fileName, int nipo, const TableFileMatrix& own) {
    // The two names decide the source: neither means the caller's data, a table name alone the
    // tables of the program, both a matrix on a file. A file name alone is an error.
    const bool onFile = tableNameIsValid(fileName);
    if (!tableNameIsValid(tableName)) {
        if (onFile)
            builtinTableError("The file name for a table (= \"" + fileName +
                              "\") is defined,\nbut not the corresponding table name (tableName).\n");
        return std::make_shared<TableFileMatrix>(own);
    }
    if (!onFile) return std::make_shared<TableFileMatrix>(usertabGetTable(tableName, nipo));
    const AmatMatrix& matrix = qarTableFindMatrix(fileName, tableName);
    // Matrices from files lie column by column whatever colWise says. The copy keeps the table
    // independent of the stored files.
    return std::make_shared<TableFileMatrix>(
        copyOf(std::get<std::vector<double>>(matrix.data).data(), matrix.nrow, matrix.ncol, true));
}

static void checkSizes(const TableSource& source, int nipo) {
    const char* const purposes[] = {"time", "1D", "2D"};
    // With two inputs the first row and the first column hold the abscissas, so values begin at
    // the second row.
    const size_t minRows = nipo == qarTableEntry::twoInputs ? 2 : 1;
    if (source.matrix->nRow < minRows || source.matrix->nCol < 2)
        builtinTableError("Table matrix " + withSizes(source) +
                          " does not have appropriate\ndimensions for " + purposes[nipo] +
                          " interpolation.\n");
}

void notIncreasing(const TableSource& source, bool inRow, size_t place, bool strictly) {
    // Places count from 0 but are printed from 1: place 1 in a column names the elements (2,1) and
    // (3,1). Fifteen decimals keep nearly equal values apart. The element after place must exist.
    const auto element = [&](size_t i) {
        const double value = inRow ? tableRow(*source.matrix, 0)[i] : tableColumn(*source.matrix, 0)[i];
        const std::string number = std::to_string(i + 1);
        return "   " + nameOf(source) + (inRow ? "(1," + number : "(" + number + ",1") +
               clocSprintf(") (=%23.15e)", value);
    };
    builtinTableError("The values of the first " + std::string(inRow ? "row" : "column") + " of table " +
                      withSizes(source) + " are\nNOT " + (strictly ? "STRICT " : "") +
                      "monotonically increasing because\n" + element(place) + (strictly ? " >=\n" : " >\n") +
                      element(place + 1) + ".\n");
}
static void checkAbscissas(const TableSource& source, int nipo) {
    // Only tables over time may repeat an abscissa, which makes a jump.
    const bool strictly = nipo != qarTableEntry::overTime, twoInputs = nipo == qarTableEntry::twoInputs;
    const auto check = [&](const TableLine& x, bool inRow) {
        // With two inputs the count starts at 1, because the corner element is not an abscissa.
        for (size_t i = twoInputs; i + 1 < x.count; i++)
            if (x[i + 1] < x[i] || (strictly && x[i + 1] == x[i])) notIncreasing(source, inRow, i, strictly);
    };
    check(tableColumn(*source.matrix, 0), false);
    if (twoInputs) check(tableRow(*source.matrix, 0), true);
}

// A time that stands twice ends one curve and begins another.
static std::vector<Cubic> splinesBetweenJumps(const TableLine& x, const TableLine& y) {
    std::vector<Cubic> splines;
    for (size_t first = 0, next; first < x.count; first = next) {
        // next becomes the end of a strictly increasing run. A run of a single point has no
        // interval and gets no spline.
        next = first + 1;
        while (next < x.count && x[next] > x[next - 1]) next++;
        if (next - first > 1) {
            const std::vector<Cubic> piece =
                table1DAkimaSpline({&x.first[first * x.stride], next - first, x.stride},
                                   {&y.first[first * y.stride], next - first, y.stride});
            splines.insert(splines.end(), piece.begin(), piece.end());
        }
        // The interval of length 0 at a jump gets an empty cubic, so that the index of a cubic
        // stays the index of its interval. Times 0, 1, 1, 2, 3 give 1 + 1 + 2 = 4 cubics for 4
        // intervals.
        if (next < x.count) splines.push_back({});
    }
    return splines;
}

static void prepareCurves(qarTableEntry& entry, Smoothness smoothness) {
    const TableFileMatrix& matrix = *entry.source.matrix;
    entry.curves = {tableColumn(matrix, 0), {}, smoothness, Extrapolation::LastTwoPoints};
    // Columns count from 1 and the first holds the abscissas, so output 0 is column 2, as outputOf
    // assumes.
    for (size_t column = 2; column <= matrix.nCol; column++) entry.curves.cols.push_back(int(column));
    if (smoothness == Smoothness::LinearSegments) return;
    // The cubics of all outputs stand in one vector, output after output, each with one cubic per
    // interval.
    for (size_t output = 0; output < entry.curves.cols.size(); output++) {
        const std::vector<Cubic> one = splinesBetweenJumps(entry.curves.x, entry.curves.y(output));
        entry.curves.splines.insert(entry.curves.splines.end(), one.begin(), one.end());
    }
}

qarTableEntry makeBuiltinTable(double nipo, double nipoType, const std::string& tableName,
                               const std::string& fileName, const double* table, int rows, int columns,
                               double colWise) {
    const int inputs = nearestInteger(nipo), type = nearestInteger(nipoType);
    if (inputs < 0 || inputs > 2)
        builtinTableError(
            "Argument 1 (nipo=" + std::to_string(inputs) +
            ") of function \"qarTableInit\"\n"
            "has to be 0 (time-interpolation), 1 (1D-interpolation)\nor 2 (2D-interpolation).\n");
    if (type != 0 && type != 1)
        builtinTableError("Argument 1 (nipoType=" + std::to_string(type) +
                          ") of function \"qarTableInit\"\nhas to be 0 (linear), or 1 (spline)\n");
    // This comes before the data are fetched, so a full list causes no file to be read.
    if (qarTables().size() >= mostTables)
        builtinTableError("The maximum number of tables (= " + std::to_string(mostTables) +
                          ") is reached.\nNo more table memory is available\n");

    qarTableEntry entry{{fileName, tableName}, qarTableEntry::Dimension(inputs)};
    entry.source.matrix =
        valuesOf(tableName, fileName, inputs, copyOf(table, rows, columns, nearestInteger(colWise) != 0));
    // The sizes come first, since checkAbscissas reads the first column and row.
    checkSizes(entry.source, inputs);
    checkAbscissas(entry.source, inputs);
    const Smoothness smoothness = type == 1 ? Smoothness::AkimaSpline : Smoothness::LinearSegments;
    if (inputs == qarTableEntry::twoInputs)
        entry.surface = makeTable2D(entry.source, smoothness, Extrapolation::LastTwoPoints);
    else
        prepareCurves(entry, smoothness);
    return entry;
}
// An entry arrives here after its checks, so a refused table uses up no ID. Appending may move the
// other entries and end references to them.
int registerBuiltinTable(qarTableEntry entry) {
    qarTables().push_back(std::move(entry));
    return int(qarTables().size()) - 1;
}
double qarTableInit(double nipo, double nipoType, const std::string& tableName, const std::string& fileName,
                    const double* table, int rows, int columns, double colWise) {
    return registerBuiltinTable(
        makeBuiltinTable(nipo, nipoType, tableName, fileName, table, rows, columns, colWise));
}

// The next table gets ID 0 again, so IDs handed out before must not be used any longer.
void qarTableResetCount() { qarTables().clear(); }
void qarTableFreeFiles() {
    qarTableResetCount();
    files.clear();
}

// List

void qarTableList() {
    // The widths start at the length of the heading "file name" and at 1, and the first pass
    // widens them to the longest names so that the columns line up.
    size_t fileWidth = 9, tableWidth = 1;
    for (const qarTableEntry& entry : qarTables()) {
        fileWidth = std::max(fileWidth, entry.source.fileName.size());
        tableWidth = std::max(tableWidth, entry.source.tableName.size());
    }
    const std::string header = clocSprintf(" %-*s  table", int(fileWidth), "file name");
    modelMessage(header);
    // The line leaves out the leading blank of the header, hence one character less.
    modelMessage(" " + std::string(header.size() - 1, '_') + "\n");
    for (const qarTableEntry& entry : qarTables())
        modelMessage(clocSprintf(" %-*s  %-*s(%zu,%zu)", int(fileWidth), entry.source.fileName.c_str(),
                                 int(tableWidth), entry.source.tableName.c_str(), entry.source.matrix->nRow,
                                 entry.source.matrix->nCol));
    modelMessage(" ");
}
