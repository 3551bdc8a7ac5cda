/*
 * Reads and writes matrices of MAT files through matio and chooses between these and text files
 * for tables. A read opens the file, follows the path to a variable, checks its kind and only then
 * fetches the values, which matio gives column by column and which leave here row by row. Messages
 * of matio gather in one string per thread that openMat empties; readData takes anything in it for
 * a failure, so older messages must be removed before the values are read. Reading and writing end
 * in a model error when they fail, while the checks for existence mostly answer with a message and
 * false.
 */
#include "tables/table_file.h"
#include "dsmodel/model_error.h"
#include "dsmodel/model_messages.h"
#include "matrixop/matrixop.h"
#include "tables/matio_calls.h"
#include "tables/table_text.h"
#include <algorithm>
#include <bit>
#include <climits>
#include <filesystem>
#include <memory>
#include <utility>

// Files and variables of matio

namespace {

struct CloseMat {
    void operator()(mat_t* file) const { matio::Close(file); }
};
struct FreeVariable {
    void operator()(matvar_t* variable) const { matio::VarFree(variable); }
};
using MatFile = std::unique_ptr<mat_t, CloseMat>;
using Variable = std::unique_ptr<matvar_t, FreeVariable>;

// A variable that was found; it lies within the first one of its path.
struct MatVariableRef {
    // The order of the members matters: they are destroyed from the last to the first, so the
    // variable is freed before its file is closed.
    MatFile file;
    Variable root;
    // Points to root itself or to a field inside it, so it is never freed on its own. Moving the
    // whole record keeps it valid, because the structure that root owns stays at its address.
    matvar_t* variable = nullptr;

    // Both sizes rely on rank 2, which matFindVariable checks before it hands out a reference.
    size_t rows() const { return variable->dims[0]; }
    size_t columns() const { return variable->dims[1]; }
};

// Besides the messages of matio it holds the reason why openMat refused a file. Each text ends
// with a line break, so it can be put in front of other text as it is.
thread_local std::string report;    // what matio has said since a file was opened

// Nothing is thrown through matio, except for errors from which it would not return.
void keepReport(int level, char* message) {
    // An error becomes a model error at once, also during calls from functions that otherwise only
    // answer false.
    if (level == MATIO_LOG_LEVEL_ERROR) modelError(std::string(message) + "\n");
    report += std::string(message) + "\n";
}

// Null without a report: there is no such file.
MatFile openMat(const std::string& fileName, int mode) {
    matio::LogInitFunc("tables", keepReport);    // the host program may have set its own since
    report.clear();
    // A refused file is closed on return, since the pointer owns it from here on.
    MatFile file(matio::Open(fileName.c_str(), mode));
    if (!file || matio::GetVersion(file.get()) != MAT_FT_MAT73) return file;
    report = "Files of version 7.3 are not supported.\n";
    return nullptr;
}

// Splits a path at its points and drops empty parts: "engine.friction" gives "engine" and
// "friction", and "a..b" gives "a" and "b". A path without any part, such as "" or ".", comes back
// whole, so callers may use front() without a check.
std::vector<std::string> componentsOf(const std::string& path) {
    std::vector<std::string> components;
    for (size_t begin = 0, end; begin < path.size(); begin = end + 1) {
        end = std::min(path.find('.', begin), path.size());
        if (end > begin) components.push_back(path.substr(begin, end - begin));
    }
    if (components.empty()) components.push_back(path);
    return components;
}

// The rank is tested before the sizes, so that two sizes are known to exist when they are read.
bool isSingleStructure(const matvar_t& v) {
    return v.class_type == MAT_C_STRUCT && v.rank == 2 && v.dims[0] == 1 && v.dims[1] == 1;
}
// The name is taken by value because matio wants a pointer to characters that are not const. The
// index 0 is the only element of a 1x1 structure, and the field found still belongs to that
// structure.
matvar_t* fieldOf(matvar_t* structure, std::string name) {
    return matio::VarGetStructField(structure, name.data(), MAT_BY_NAME, 0);
}

// Depends on the order of the classes in matio, where double, single and the integers from 8 to 64
// bits follow each other. Characters, structures, cells and sparse matrices lie outside this
// range.
bool isNumeric(const matvar_t& v) { return v.class_type >= MAT_C_DOUBLE && v.class_type <= MAT_C_UINT64; }

}    // namespace

// Reading

[[noreturn]] static void readError(const std::string& fileName, const std::string& path,
                                   const std::string& reason) {
    // The reason must end with a line break, as the place of the error follows on a line of its
    // own.
    modelError(reason + "(reading \"" + path + "\" from file \"" + fileName + "\")\n");
}

// Why a variable on the way to a field has none.
static std::string whyNoFields(const matvar_t& v) {
    // The answer completes a sentence that ends in "is not". The tests run in the order of
    // isSingleStructure, so the first demand that fails is named: a 2x1 structure passes the first
    // two and gives "a 1x1 struct array".
    if (v.class_type != MAT_C_STRUCT) return "a struct array";
    return v.rank != 2 ? "a struct array of rank 2" : "a 1x1 struct array";
}

// Gives an open file together with the variable at the end of the path, of which only the
// description has been read. It returns only for a variable of rank 2.
static MatVariableRef matFindVariable(const std::string& fileName, const std::string& path) {
    MatVariableRef ref;
    ref.file = openMat(fileName, MAT_ACC_RDONLY);
    if (!ref.file && report.empty())
        modelError("Not possible to open file \"" + fileName + "\": No such file or directory\n");
    if (!ref.file) readError(fileName, path, report);

    const std::vector<std::string> components = componentsOf(path);
    const std::string& first = components.front();
    // The name is shortened for messages only; the search uses all of it.
    const std::string shown = first.size() > 63 ? first.substr(0, 63) + "..." : first;
    ref.root.reset(matio::VarReadInfo(ref.file.get(), first.c_str()));
    ref.variable = ref.root.get();
    if (!ref.root) modelError("Variable \"" + shown + "\" not found on file \"" + fileName + "\".\n");
    // Each round needs a 1x1 structure in hand before it takes a field from it. For "a.b.c" the
    // first round checks a and takes b, the second checks b and takes c; c itself may be of any
    // class here.
    for (size_t i = 1; i < components.size(); i++) {
        if (!isSingleStructure(*ref.variable))
            readError(fileName, path,
                      "Variable \"" + shown + "\" of \"" + path + "\" is not " + whyNoFields(*ref.variable) +
                          ".\n");
        ref.variable = fieldOf(ref.variable, components[i]);
        if (!ref.variable) modelError("Variable \"" + path + "\" not found on file \"" + fileName + "\".\n");
    }
    if (ref.variable->rank != 2) readError(fileName, path, "Variable \"" + path + "\" is not of rank 2.\n");
    return ref;
}

// Narrows matFindVariable to real numbers, and leaves the reference ready for readData: class set
// to double and report empty.
static MatVariableRef matFindNumericMatrix(const std::string& fileName, const std::string& path) {
    MatVariableRef ref = matFindVariable(fileName, path);
    if (!isNumeric(*ref.variable))
        readError(fileName, path, "Matrix \"" + path + "\" is not a numeric array.\n");
    if (ref.variable->isComplex) readError(fileName, path, "Matrix \"" + path + "\" must not be complex.\n");
    ref.variable->class_type = MAT_C_DOUBLE;    // matio converts to it
    // What matio said while the variable was found is passed on as a warning and taken out of the
    // report. If it stayed there, readData would count it as a failure of its own. The exchanged
    // text lives until the call is over, so its characters may be handed on.
    if (!report.empty()) ModelicaWarning(std::exchange(report, {}).c_str());
    return ref;
}

// For a table "tab" of 3 rows and 2 columns this gives "tab(3,2)" within quotes.
static std::string withSizes(const std::string& name, size_t rows, size_t columns) {
    return "\"" + name + "(" + std::to_string(rows) + "," + std::to_string(columns) + ")\"";
}

// Reads the values column by column. Nobody reports a file that ends too early, so they are filled with a
// number first that no file holds.
static bool readData(mat_t* file, matvar_t* variable, std::vector<double>& values) {
    constexpr auto missing = 0x7ff8'5ab1'e000'dead;
    values.assign(variable->dims[0] * variable->dims[1], std::bit_cast<double>(missing));
    // A matrix with no rows or no columns is a success without a call to matio.
    if (values.empty()) return true;
    int start[] = {0, 0}, stride[] = {1, 1}, edge[] = {int(variable->dims[0]), int(variable->dims[1])};
    const int result = matio::VarReadData(file, variable, values.data(), start, stride, edge);
    // Compares the bits, because a value that is not a number does not even equal itself.
    const auto isMissing = [](double x) { return std::bit_cast<long>(x) == missing; };
    // A result of 0 alone is not enough: matio may have reported something, or some values may
    // still be the filler because the file ended before them.
    return result == 0 && report.empty() && std::none_of(values.begin(), values.end(), isMissing);
}

// The values come back row by row. The sizes are taken from the file, so they are compared with
// its length before memory is reserved for them.
static std::vector<double> readMatrix(const MatVariableRef& ref, const std::string& fileName,
                                      const std::string& name) {
    const size_t rows = ref.rows(), columns = ref.columns();
    // Compressed data take a 1032nd of their size at least.
    const size_t most = 1032 * std::filesystem::file_size(fileName);
    // A value takes one byte or more when stored, so a file of 1000 bytes can hold 1032000 values
    // at most. The limits on rows and columns come first: they keep the product within 64 bits and
    // let readData turn both sizes into int.
    const bool fits = rows <= INT_MAX && columns <= INT_MAX && rows * columns <= most;
    std::vector<double> values;
    if (!fits || !readData(ref.file.get(), ref.variable, values))
        modelError("Error when reading numeric data of matrix " + withSizes(name, rows, columns) +
                   " from file \"" + fileName + "\"\n");
    transposeInPlace(rows, columns, values.data());
    return values;
}

static void reportLoading(const std::string& fileName, const std::string& tableName, int verbose) {
    if (verbose == 1)
        ModelicaFormatMessage("... loading \"%s\" from \"%s\"\n", tableName.c_str(), fileName.c_str());
}

// The last point decides, so "a.b.mat" is a MAT file. Only the spellings in small or in capital
// letters count; ".Mat" leads to the reader for text.
static bool isMatFile(const std::string& fileName) {
    const size_t point = fileName.rfind('.');
    if (point == std::string::npos) return false;
    const std::string extension = fileName.substr(point, 4);
    return extension == ".mat" || extension == ".MAT";
}

TableFileMatrix tableFileRead(const std::string& fileName, const std::string& tableName, int verbose) {
    reportLoading(fileName, tableName, verbose);
    // Memory that runs out in either reader becomes a model error too. No value is returned after
    // the handler, which relies on modelError not coming back.
    try {
        if (!isMatFile(fileName)) return tableFileReadText(fileName, tableName);
        const MatVariableRef ref = matFindNumericMatrix(fileName, tableName);
        return {ref.rows(), ref.columns(), readMatrix(ref, fileName, tableName)};
    } catch (const std::bad_alloc&) {
        modelError("Memory allocation error\n");
    }
}

// Needs only the description of the variable, so no values are read. A variable that is not a real
// numeric matrix is an error here as well.
void matReadMatrixSizes(const std::string& fileName, const std::string& matrixName, int* sizes) {
    const MatVariableRef ref = matFindNumericMatrix(fileName, matrixName);
    sizes[0] = int(ref.rows());
    sizes[1] = int(ref.columns());
}

void matReadRealMatrix(const std::string& fileName, const std::string& matrixName, const RealArray& matrix,
                       int verbose) {
    reportLoading(fileName, matrixName, verbose);
    const MatVariableRef ref = matFindNumericMatrix(fileName, matrixName);
    const auto checkSize = [&](size_t wanted, size_t found, const std::string& what) {
        if (wanted != found)
            modelError("Cannot read " + std::to_string(wanted) + " " + what + " of array " +
                       withSizes(matrixName, ref.rows(), ref.columns()) + " from file \"" + fileName +
                       "\"\n");
    };
    // Both sizes must agree before anything is read, since the caller's array has room for just
    // its own number of values and the copy below does not check it.
    checkSize(RealSize(matrix, 1), ref.rows(), "rows");
    checkSize(RealSize(matrix, 2), ref.columns(), "columns");
    std::ranges::copy(readMatrix(ref, fileName, matrixName), matrix.data);
}

// Writing

// matio does not notice a full disk.
static bool holds(const std::string& fileName, const std::string& matrixName,
                  const std::vector<double>& values) {
    const MatFile file = openMat(fileName, MAT_ACC_RDONLY);
    const Variable variable(file ? matio::VarReadInfo(file.get(), matrixName.c_str()) : nullptr);
    std::vector<double> stored;
    return variable && readData(file.get(), variable.get(), stored) &&
           std::ranges::equal(stored, values, {}, std::bit_cast<long, double>, std::bit_cast<long, double>);
}

// The version decides two things: "4" gives the older format, all others the format of version 5,
// and a version that starts with 7 compresses the data. When appending, the file has its format
// already and the version only decides the compression.
int matWriteRealMatrix(const std::string& fileName, const std::string& matrixName, RealArray matrix,
                       bool append, const std::string& version) {
    const mat_ft type = version == "4" ? MAT_FT_MAT4 : MAT_FT_MAT5;
    const auto compression = version.starts_with('7') ? MAT_COMPRESSION_ZLIB : MAT_COMPRESSION_NONE;
    if (version != "4" && version != "6" && version != "7" && version != "7.3")
        modelError("Invalid version " + version + " for file \"" + fileName + "\"\n");

    // Without append, "7.3" passes the check above but creates no file, so the pointer stays null
    // and the error below tells of it.
    MatFile file;
    if (append)
        file = openMat(fileName, MAT_ACC_RDWR);
    else if (version != "7.3")
        file.reset(matio::CreateVer(fileName.c_str(), nullptr, type));
    if (!file)
        modelError(append ? "Not possible to open file \"" + fileName + "\"\n"
                          : "Not possible to newly create file \"" + fileName +
                                "\"\n(maybe version 7.3 not supported)\n");
    // An older variable of this name is removed first, so that the new one replaces it. There may
    // be none, which is why the result is not looked at.
    if (append) matio::VarDelete(file.get(), matrixName.c_str());

    size_t sizes[] = {size_t(RealSize(matrix, 1)), size_t(RealSize(matrix, 2))};
    // Works on a copy, because the values are put into the order of matio in place and the
    // caller's array must stay as it is.
    std::vector<double> values(matrix.data, matrix.data + sizes[0] * sizes[1]);
    transposeInPlace(sizes[1], sizes[0], values.data());
    // matio uses the values where they lie instead of copying them. They must therefore outlive
    // the variable, which they do by being declared before it.
    const Variable variable(matio::VarCreate(matrixName.c_str(), MAT_C_DOUBLE, MAT_T_DOUBLE, 2, sizes,
                                             values.data(), MAT_F_DONT_COPY_DATA));
    const bool written = variable && matio::VarWrite(file.get(), variable.get(), compression) == 0;
    // The order matters: the file is closed first, even after a failed write, so that everything
    // is on disk when holds opens it again. Ownership is released beforehand, or the file would be
    // closed twice. The values read back are compared bit by bit, so those that are not numbers
    // match as well.
    if (matio::Close(file.release()) != 0 || !written || !holds(fileName, matrixName, values))
        modelError("Cannot write variable \"" + matrixName + "\" to \"" + fileName + "\"\n");
    return 1;
}

// Tables that may be missing

static bool isTable(const matvar_t& v, const std::string& tableName, bool checkType) {
    if (!checkType) return true;
    if (v.rank != 2)
        ModelicaFormatMessage("Table array \"%s\" has not the required rank 2.\n", tableName.c_str());
    else if (v.class_type != MAT_C_DOUBLE)
        ModelicaFormatMessage("Table matrix \"%s\" has not the required double precision class.\n",
                              tableName.c_str());
    else if (v.isComplex)
        ModelicaFormatMessage("Table matrix \"%s\" must not be complex.\n", tableName.c_str());
    else
        return true;
    return false;
}

// Follows the path like matFindVariable, but tells what is missing in a message and returns false.
static bool tableExistsMat(const std::string& tableName, const std::string& fileName, bool checkType) {
    const MatFile file = openMat(fileName, MAT_ACC_RDONLY);
    if (!file) {
        // The format has no line break at its end because both texts that can be inserted bring
        // one.
        ModelicaFormatMessage("Not possible to open file \"%s\": %s", fileName.c_str(),
                              report.empty() ? "No such file or directory\n" : report.c_str());
        return false;
    }
    const std::vector<std::string> components = componentsOf(tableName);
    const Variable root(matio::VarReadInfo(file.get(), components.front().c_str()));
    if (!root) {
        ModelicaFormatMessage("Table variable \"%s\" not found on file \"%s\".\n", components.front().c_str(),
                              fileName.c_str());
        return false;
    }
    matvar_t* variable = root.get();
    for (size_t i = 1; i < components.size() && isSingleStructure(*variable); i++) {
        variable = fieldOf(variable, components[i]);
        if (!variable) {
            ModelicaFormatMessage("Table matrix \"%s\" not found on file \"%s\".\n", tableName.c_str(),
                                  fileName.c_str());
            return false;
        }
    }
    return isTable(*variable, tableName, checkType);
}

bool tableExists(const std::string& tableName, const std::string& fileName, bool checkType) {
    // "NoName" in either place means that there is no table, which needs no message and no look at
    // a file.
    if (tableName == "NoName" || fileName == "NoName") return false;
    ModelicaFormatMessage("... checking for existence of table \"%s\" in \"%s\"\n", tableName.c_str(),
                          fileName.c_str());
    return isMatFile(fileName) ? tableExistsMat(tableName, fileName, checkType)
                               : tableExistsText(tableName, fileName);
}

void tableReadSizesOrDefault(const std::string& fileName, const std::string& tableName,
                             const int* defaultSizes, bool useDefaults, int* sizes) {
    // With useDefaults the file is not touched at all. Otherwise a table that is missing or not of
    // double precision also leads to the default sizes.
    if (useDefaults || !tableExists(tableName, fileName, true)) {
        std::copy_n(defaultSizes, 2, sizes);
        return;
    }
    const TableFileMatrix table = tableFileRead(fileName, tableName, 1);
    sizes[0] = int(table.nRow);
    sizes[1] = int(table.nCol);
}

void tableReadDataOrDefault(const std::string& fileName, const std::string& tableName, size_t nRow,
                            size_t nCol, const double* defaultData, bool mayBeMissing, double* data) {
    // If the table may not be missing, the check is skipped and tableFileRead raises a model error
    // for it.
    if (mayBeMissing && !tableExists(tableName, fileName, true)) {
        std::copy_n(defaultData, nRow * nCol, data);
        return;
    }
    const TableFileMatrix table = tableFileRead(fileName, tableName, 1);
    // With fewer values than asked for, the copy below would read past the end of the table.
    if (table.values.size() < nRow * nCol) modelError("Failed to read file");
    std::copy_n(table.values.data(), nRow * nCol, data);
}
