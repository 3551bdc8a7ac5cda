#pragma once
#include "matrixfile/matrix.h"
#include "platform/output_file.h"

// Matrix files are written as text or in the binary form of MATLAB version 4. Results: 0, or 1 with the
// reason in amatMessageBuffer().

enum class Layout { binNormal, binTrans };

// A value in an earlier matrix that is known only when the rows are complete.
struct FinalValuePatch {
    enum class State { none, armed, placed, waiting } state = State::none;
    long position = 0;
    double value = 0;
    MatrixType type = MatrixType::doubleMatrix;
};

// The matrix that grows row by row.
struct RowWiseMatrix {
    std::string name;
    long headerPosition = 0, end = 0;    // in the file; end is 0 while no matrix grows
    MatrixType type = MatrixType::doubleMatrix;
    int nrow = 0, ncol = 0;
    std::string text;    // the row on its way to a text file
};

struct AmatPutFile {
    std::string path;    // empty: standard output
    File owned;          // closes a file that was opened by its path
    std::FILE* stream = nullptr;
    bool binary = false, isFile = false;
    Layout layout = Layout::binNormal;
    std::string latest;    // the matrix written last, for messages
    RowWiseMatrix rows;
    FinalValuePatch patch;
};

struct AmatPutItem {
    AmatMatrix matrix;
    int pad = 0;    // where the comments begin; 0: just the names, without "#"
    std::vector<std::string_view> rowNames = {};    // comments behind the rows; matrix.texts can keep them
    std::string_view comment = {};                  // before the matrix
};

int amatPutOpen(const std::string& path, bool binary, Layout, const std::string& className,
                const std::string& version, const std::string& description, AmatPutFile&,
                bool isPrecious = false);    // the old text
int amatPutAttach(std::FILE* stream, const std::string& name, AmatPutFile&);
int amatPutClose(AmatPutFile&);

int amatPutMatrix(AmatPutFile&, const AmatMatrix&);
int amatPutMatrixCommented(AmatPutFile&, const AmatMatrix&, std::string_view comment,
                           const std::vector<std::string_view>& rowNames, int pad);
int amatPutMatrixSep(AmatPutFile&, const AmatMatrix&, char padCharacter);
int amatPutMatrixFile(const std::string& path, bool binary, const AmatMatrix&);
int amatPutClassFile(const std::string& path, bool binary, const std::string& className,
                     const std::string& version, const std::string& description,
                     const std::vector<AmatPutItem>& items, bool isPrecious = false);

// One matrix may grow row by row, in a file with the layout binTrans. After every row the file is complete:
// others can read it while it grows.
int amatPutRinit(AmatPutFile&, const std::string& name, int ncol, MatrixType);
int amatPutRfloat(AmatPutFile&, const float* row);
int amatPutRdouble(AmatPutFile&, const double* row);
int amatPutRclose(AmatPutFile&);
