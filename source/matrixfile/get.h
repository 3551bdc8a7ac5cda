#pragma once
#include "matrixfile/matrix.h"
#include "platform/file.h"
#include <optional>

// Reading of matrix files. Results other than 0 come with the reason in amatMessageBuffer().

struct AmatGetFile {
    std::string path;
    File stream;
    bool binary = false, transposed = false;
    AmatMatrix classMatrix;
    std::optional<AmatMatrix> ahead;    // name, size and type of a matrix whose header was read already
    int aheadPrecision = 0;
    std::string line;    // of a text file, read up to a position
    size_t position = 0;
    int lineNumber = 0;
};

// A matrix that a file may hold.
struct AmatReadSpec {
    enum class Equal { free, rows, columns };    // to those of another matrix of the list
    AmatMatrix matrix;
    bool required = false;
    Equal rowDim = Equal::free, colDim = Equal::free;
    int rowIndex = 0, colIndex = 0;
    bool found = false;
};

// The class "NoClass" stands for a file without one; an empty version is not compared.
// 1: the class matrix holds no text, 2: another class, 3: another version, 4: no first matrix, 5: unreadable.
int amatGetOpen(const std::string& path, const std::string& className, const std::string& version,
                AmatGetFile&);
void amatGetClose(AmatGetFile&);
std::string amatGetClassName(const AmatGetFile&);
std::string amatGetVersion(const AmatGetFile&);
std::string amatGetDescription(const AmatGetFile&);

// The next matrix. What the record says already is a request: name, size and the kind of data, empty ones.
// 1: the matrix has no elements, 2: it is not the one requested, 3: there is none, 4: unreadable.
int amatGetNext(AmatGetFile&, AmatMatrix&);                              // as the file has it
int amatGetMatrixAs(AmatGetFile&, AmatMatrix&, MatrixType preferred);    // float and double data as preferred
std::optional<std::string> amatGetNextName(AmatGetFile&, bool& atEnd);

// All matrices of a file, which is closed then. 4: a header is unreadable, 5: any other failure.
int amatReadAll(AmatGetFile&, std::vector<AmatReadSpec>&);
int amatReadClassFile(const std::string& path, const std::string& className, const std::string& version,
                      std::vector<AmatReadSpec>&);
int amatReadMatrixFile(const std::string& path, AmatMatrix&);

// Rows of known that hold the requested names, -1 where none does; no result if each one must exist.
std::optional<std::vector<int>> amatFindNames(const AmatMatrix& known, const AmatMatrix& requested,
                                              bool mustExist);
