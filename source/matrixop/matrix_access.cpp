/*
 * Reads arrays from matrix files and writes them back. Files hold elements by columns while arrays
 * hold them by rows, so both directions go through eachByColumns. A read function finds the matrix
 * by name, checks its type and hands it to arrayOf, which asks sizes for the shape; where rows and
 * columns cannot express that, an integer matrix with the suffix .size does. Writing rebuilds the
 * whole file: the matrices to keep are read first, then written again before the new ones.
 */
#include "matrixop/matrix_access.h"
#include "matrixfile/get.h"
#include "matrixfile/put.h"
#include "matrixop/array_operations.h"
#include "matrixop/strings.h"
#include <cstring>
#include <filesystem>

// The file function runs while the condition is evaluated, so its message is in the buffer when
// the report reads it.
static void check(bool condition, const char* text) {
    modelAssert(condition, text, amatMessageBuffer().c_str());
}

// Reading

static void open(const std::string& fileName, AmatGetFile& file) {
    check(amatGetOpen(fileName, "NoClass", "", file) == 0, "ret==0");
}
// The next matrix as the file has it; false at the end. One without elements keeps its sizes.
static bool next(AmatGetFile& file, AmatMatrix& matrix) {
    bool atEnd;
    // A failure is accepted only together with atEnd, which marks the normal end of the file.
    check(amatGetNextName(file, atEnd) || atEnd, "ret<=1");
    if (atEnd) return false;
    // Taken from the look-ahead before the read moves on; they are put back below when result is
    // 1.
    const int rows = file.ahead->nrow, columns = file.ahead->ncol;
    matrix = {};
    const int result = amatGetNext(file, matrix);
    check(result <= 1, "ret<=1");
    if (result == 1) {
        matrix.nrow = rows;
        matrix.ncol = columns;
    }
    return true;
}
// Opens the file anew and reads from its start, so earlier searches have no influence. The first
// matrix of that name wins. On false, matrix may still hold the last one read.
static bool find(const std::string& fileName, const std::string& matrixName, AmatMatrix& matrix) {
    AmatGetFile file;
    open(fileName, file);
    while (next(file, matrix))
        if (matrix.name == matrixName) return true;
    return false;
}
static AmatMatrix read(const std::string& fileName, const std::string& matrixName) {
    AmatMatrix matrix;
    modelAssert(find(fileName, matrixName, matrix), "found", "Read of matrix failed");
    return matrix;
}

// The sizes of an array whose elements are those of a matrix. A text matrix counts as one column.
static std::vector<int> sizes(const std::string& fileName, const AmatMatrix& matrix, int ndims) {
    const bool isText = matrix.type() == MatrixType::charMatrix;
    const int columns = isText ? 1 : matrix.ncol;
    AmatMatrix size;
    // Up to two dimensions need no .size, but a text array asked for with two may have one,
    // because its texts are stored as a single column. Two sizes are returned here even for
    // ndims=1.
    if (ndims <= 2 && !(isText && ndims == 2 && find(fileName, matrix.name + ".size", size)))
        return {matrix.nrow, columns};

    // Here the .size matrix is required, and read makes its absence a model error.
    if (ndims > 2) size = read(fileName, matrix.name + ".size");
    const auto* dims = std::get_if<std::vector<int>>(&size.data);
    modelAssert(dims, "amatrix.type == integerMatrix", "Integer matrix required");
    // For a 2 by 3 text array the file has 6 rows and .size holds 2 and 3: two sizes, and 2*3
    // equals 6*1. The 1LL keeps the product from overflowing int.
    modelAssert(int(dims->size()) == ndims &&
                    arrays::nrElements({ndims, dims->data()}) == 1LL * matrix.nrow * columns,
                "rows==amatrix.nrow && cols==amatrix.ncol", "Matrix dimension incorrect");
    return *dims;
}

static double element(double x) { return x; }
static int element(int i) { return i; }
static const char* element(std::string_view text) {
    // A string_view need not end in a zero, which strcpy needs, hence the std::string in between.
    // The copy makes the result independent of the matrix, which is gone after reading.
    return strcpy(SimpleStringAlloc(text.size()), std::string(text).c_str());
}

template <class T> static ArrayOf<T> arrayOf(const std::string& fileName, const AmatMatrix& matrix, int ndims,
                                             const auto& values) {
    modelAssert(ndims >= 1, "(ndims >= 1)", "Current version can only read scalars, vectors, and matrices");
    const std::vector<int> dims = sizes(fileName, matrix, ndims);
    const ArrayOf<T> result = arrays::allocateDims<T>(int(dims.size()), dims.data());
    auto next = values.begin();
    // The values come by columns, and place says where each belongs by rows: for 2 by 3 they go to
    // 0, 3, 1, 4, 2, 5.
    arrays::eachByColumns(result, [&](long long place) { result.data[place] = element(*next++); });
    // sizes gave two dimensions, so 1 by 5 and 5 by 1 both become a vector of 5.
    return ndims == 1 ? arrays::vector(result) : result;
}

RealArray readRealArray(const std::string& fileName, const std::string& matrixName, int ndims) {
    const AmatMatrix matrix = read(fileName, matrixName);
    modelAssert(matrix.type() != MatrixType::charMatrix,
                "amatrix.type==doubleMatrix || amatrix.type==realMatrix || amatrix.type==integerMatrix",
                "No string matrices allowed");
    // Integer matrices are accepted too, as amatToDouble converts their elements.
    return arrayOf<double>(fileName, matrix, ndims, amatToDouble(matrix));
}
IntegerArray readIntegerArray(const std::string& fileName, const std::string& matrixName, int ndims) {
    const AmatMatrix matrix = read(fileName, matrixName);
    // get_if gives null for another type, so real matrices are refused rather than rounded.
    const auto* values = std::get_if<std::vector<int>>(&matrix.data);
    modelAssert(values, "amatrix.type==integerMatrix", "Integer matrix required");
    return arrayOf<int>(fileName, matrix, ndims, *values);
}
StringArray readStringArray(const std::string& fileName, const std::string& matrixName, int ndims) {
    const AmatMatrix matrix = read(fileName, matrixName);
    const auto* rows = std::get_if<std::vector<std::string_view>>(&matrix.data);
    modelAssert(rows, "amatrix.type==charMatrix", "Only string matrices allowed");
    return arrayOf<const char*>(fileName, matrix, ndims, *rows);
}

RealArray readRealMatrix(const std::string& fileName, const std::string& matrixName, int rows, int columns) {
    const RealArray result = readRealArray(fileName, matrixName, 2);
    modelAssert(rows == result.dims[0] && columns == result.dims[1],
                "rows==amatrix.nrow && cols==amatrix.ncol", "Matrix dimension incorrect");
    return result;
}
IntegerArray readIntegerMatrix(const std::string& fileName, const std::string& matrixName) {
    return readIntegerArray(fileName, matrixName, 2);
}
StringArray readStringVector(const std::string& fileName, const std::string& matrixName) {
    return readStringArray(fileName, matrixName, 1);
}

double readRealScalar(const std::string& fileName, const std::string& matrixName) {
    return arrays::scalar(readRealArray(fileName, matrixName, 2));
}
int readIntegerScalar(const std::string& fileName, const std::string& matrixName) {
    return arrays::scalar(readIntegerMatrix(fileName, matrixName));
}
const char* readStringScalar(const std::string& fileName, const std::string& matrixName) {
    // Read as a vector, which spares the search for a .size matrix that two dimensions would
    // bring.
    return arrays::scalar(readStringVector(fileName, matrixName));
}

// Writing

static void put(AmatPutFile& file, const AmatMatrix& matrix) {
    check(amatPutMatrix(file, matrix) == 0, "ret==0");
}

void writeArraySize(const std::string& matrixName, AmatPutFile& file, int ndims, const int* dims) {
    // One row of ndims integers, under the name that sizes looks for when reading.
    put(file, {matrixName + ".size", 1, ndims, std::vector<int>(dims, dims + ndims)});
}

// The counterpart of arrayOf. For texts, Stored is std::string_view, so the values refer to the
// texts of a, which must live until they are written.
template <class Stored, class T> static std::vector<Stored> columnsOf(const ArrayOf<T>& a) {
    std::vector<Stored> values;
    arrays::eachByColumns(a, [&](long long place) { values.push_back(a.data[place]); });
    return values;
}
template <class T> static void putArray(AmatPutFile& file, const std::string& name, const ArrayOf<T>& a) {
    // Relies on two dimensions, which writeMatrices has checked.
    put(file, {name, a.dims[0], a.dims[1], columnsOf<T>(a)});
}
// Texts form one column. If the array has more, its sizes stand before them.
static void putArray(AmatPutFile& file, const std::string& name, const StringArray& a) {
    if (a.dims[1] != 1) writeArraySize(name, file, a.ndims, a.dims);
    put(file, amatTextView(name, columnsOf<std::string_view>(a)));
}

// Everything that is in the file already, and whether it is a binary one.
static std::vector<AmatMatrix> readAll(const std::string& fileName, bool& binary) {
    std::vector<AmatMatrix> matrices;
    AmatGetFile file;
    open(fileName, file);
    // Lets the rewritten file keep its form, whatever its name ends in.
    binary = file.binary;
    for (AmatMatrix matrix; next(file, matrix);) matrices.push_back(matrix);
    return matrices;
}

void writeMatrices(const std::string& fileName, int append, std::initializer_list<NamedArray> matrices) {
    // Checked before the file is touched, so that a wrong array leaves it as it was.
    for (const NamedArray& matrix : matrices)
        std::visit(
            [](const auto& mat) { modelAssert(mat.ndims == 2, "mat.ndims==2", "Only writing of matrices"); },
            matrix.array);

    bool binary = !fileName.ends_with(".txt");
    std::vector<AmatMatrix> old;
    std::error_code ignored;    // opening it fails for the same reason
    // The old matrices must be in memory before amatPutOpen opens the same file for writing.
    if (append && std::filesystem::exists(fileName, ignored)) old = readAll(fileName, binary);
    std::erase_if(old, [&](const AmatMatrix& matrix) {
        // The .size of a replaced array goes as well: a new text array with one column writes
        // none, and the old sizes would then be found with it.
        return std::ranges::any_of(matrices, [&](const NamedArray& newer) {
            return matrix.name == newer.name || matrix.name == newer.name + ".size";
        });
    });

    AmatPutFile file;
    modelAssert(amatPutOpen(fileName, binary, Layout::binNormal, "", "", "", file) == 0, "false",
                "failed to open output file");
    for (const AmatMatrix& matrix : old) put(file, matrix);
    for (const NamedArray& matrix : matrices)
        std::visit([&](const auto& array) { putArray(file, matrix.name, array); }, matrix.array);
    // A failure on closing is a model error too, like one while writing.
    check(amatPutClose(file) == 0, "ret==0");
}
