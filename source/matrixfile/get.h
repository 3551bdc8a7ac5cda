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
int amatGetOpen(const std::string& path, const std::string& className, const std::string& version,
                AmatGetFile&);
void amatGetClose(AmatGetFile&);
std::string amatGetClassName(const AmatGetFile&);
std::string amatGetVersion(const AmatGetFile&);
std::string amatGetDescription(const AmatGetFile&);

int amatGetNext(AmatGetFile&, AmatMatrix&);                              // as the file has it
int amatGetMatrixAs(AmatGetFile&, AmatMatrix&, MatrixType preferred);    // float and double data as preferred
std::optional<std::string> amatGetNextName(AmatGetFile&, bool& atEnd);

int amatReadAll(AmatGetFile&, std::vector<AmatReadSpec>&);
int amatReadClassFile(const std::string& path, const std::string& className, const std::string& version,
                      std::vector<AmatReadSpec>&);
int amatReadMatrixFile(const std::string& path, AmatMatrix&);

// Rows of known that hold the requested names, -1 where none does; no result if each one must exist.
std::optional<std::vector<int>> amatFindNames(const AmatMatrix& known, const AmatMatrix& requested,
                                              bool mustExist);
