/*
 * Opens, fills and closes matrix files, as text or binary, with an AmatPutFile carrying the state
 * from one call to the next. amatPutOpen or amatPutAttach sets the stream, the amatPutMatrix
 * functions all end in putMatrix, and amatPutClose flushes and resets the state. The layout
 * decides how a file is opened and closed and whether binary matrices are transposed. A failure
 * leaves its text in the message buffer and comes back as a result other than 0.
 */
#include "matrixfile/put.h"
#include "matrixfile/binary_matrix.h"
#include "matrixfile/text_matrix.h"
#include "messages/text_format.h"
#include <cerrno>
#include <cstring>

static const char* shownPath(const AmatPutFile& file) {
    return file.path.empty() ? "stdout" : file.path.c_str();
}

// Opening and closing

static int putClass(AmatPutFile& file, std::vector<std::string> rows) {
    // A binary file gets a fourth row that names its layout. The class matrix itself is written
    // untransposed in both layouts, so it can be read before the layout is known.
    if (file.binary) rows.push_back(file.layout == Layout::binTrans ? "binTrans" : "binNormal");
    const AmatMatrix matrix = amatTextMatrix("Aclass", rows);
    return file.binary ? writeBinaryMatrix(file.stream, matrix, false, ' ')
                       : writeTextMatrix(file.stream, matrix, "", {}, 0);
}

int amatPutOpen(const std::string& path, bool binary, Layout layout, const std::string& className,
                const std::string& version, const std::string& description, AmatPutFile& file,
                bool isPrecious) {
    // Drops whatever the object held before, so a file that is still open has to go through
    // amatPutClose first.
    file = {};
    file.path = path;
    file.binary = binary;
    file.isFile = !path.empty();
    file.layout = layout;
    file.stream = stdout;
    if (file.isFile) {
        // Others read a file while it grows.
        file.owned = layout == Layout::binTrans ? openAlone(path) : openWhole(path, isPrecious);
        file.stream = file.owned.get();
    }
    // errno must be looked at before another library call can change it.
    if (!file.stream && errno == EBUSY) return amatFailed(1, busyText(path) + '\n');
    if (!file.stream)
        return amatFailed(
            1, clocSprintf("Error opening file \"%.400s\": %.400s, please make sure it is a valid file "
                           "name and the running process have write access to the current working "
                           "directory\n",
                           path.c_str(), std::strerror(errno)));

    // A text file begins with the line "#1", a binary one directly with its first matrix. Without
    // a class name no class matrix is written.
    const bool written = (binary || std::fputs("#1\n", file.stream) >= 0) &&
                         (className.empty() || putClass(file, {className, version, description})) &&
                         std::fflush(file.stream) == 0;
    if (written) return 0;
    // The message comes before the reset, which clears the path that shownPath reads and may
    // change errno.
    amatFailed(
        1, clocSprintf("Error writing class description of class \"%.400s\" to\nfile \"%.400s\":\n%.400s\n",
                       className.c_str(), shownPath(file), std::strerror(errno)));
    file = {};
    return 1;
}

// The stream stays the caller's: owned is empty, so amatPutClose flushes it without closing it. As
// isFile stays false, amatPutRinit refuses such a file.
int amatPutAttach(std::FILE* stream, const std::string& name, AmatPutFile& file) {
    if (!stream) return amatFailed(4, "Unexpected null-pointer");
    file = {};
    file.path = name;
    file.stream = stream;
    return 0;
}

static int writeFailed(const AmatPutFile& file, const std::string& matrix, const char* reason) {
    return amatFailed(1, clocSprintf("Error when writing matrix \"%s\" to file \"%.400s\":\n%.400s\n",
                                     matrix.c_str(), shownPath(file), reason));
}

int amatPutClose(AmatPutFile& file) {
    // After a close the stream is null, so closing again does nothing and succeeds.
    if (!file.stream) return 0;
    bool written = std::fflush(file.stream) == 0;
    // closeWhole is reached only after a successful flush. Other owned files are closed even after
    // a failed flush, which is why fclose stands before "&& written".
    if (file.isFile && file.layout == Layout::binNormal)
        written = written && closeWhole(file.path, file.owned);
    else if (file.owned)
        written = std::fclose(file.owned.release()) == 0 && written;
    const int result = written ? 0 : writeFailed(file, file.latest, std::strerror(errno));
    file = {};
    return result;
}

// Whole matrices

static std::string withSize(const AmatMatrix& matrix) {
    return clocSprintf("%.400s(%d,%d)", matrix.name.c_str(), matrix.nrow, matrix.ncol);
}

// Remembers where the last value of the first column comes to stand.
static void placePatch(AmatPutFile& file, const AmatMatrix& matrix) {
    const MatrixType type = matrix.type();
    // Only a matrix of two rows is considered, so the last value of the first column is in the
    // second row. The patch stays armed until a matrix of reals fits.
    if (file.patch.state != FinalValuePatch::State::armed || matrix.nrow != 2) return;
    if (type != MatrixType::realMatrix && type != MatrixType::doubleMatrix) return;
    const long start = std::ftell(file.stream);
    // A stream without positions, such as a pipe, cannot be patched later.
    if (start < 0) return;
    // Elements that precede the value. For 2 rows and 3 columns it is element 3 when rows are
    // stored one after the other (binTrans), but element 1 when columns are.
    const long before = file.layout == Layout::binTrans ? matrix.ncol : 1;
    file.patch.position =
        start + long(sizeof(BinaryHeader) + matrix.name.size() + 1) + before * binaryElementSize(type);
    file.patch.type = type;
    file.patch.state = FinalValuePatch::State::placed;
}

// Whether the data are as many as rows and columns say.
template <class T> static bool isWhole(const AmatMatrix& matrix, const std::vector<T>& values) {
    return values.size() == size_t(matrix.nrow) * size_t(matrix.ncol);
}
static bool isWhole(const AmatMatrix& matrix, const std::vector<std::string_view>& rows) {
    return int(rows.size()) == matrix.nrow && amatLongestRow(rows) == matrix.ncol;
}
static bool isWhole(const AmatMatrix&, std::monostate) { return false; }

static int putMatrix(AmatPutFile& file, const AmatMatrix& matrix, std::string_view comment,
                     const std::vector<std::string_view>& rowNames, int pad, char padCharacter) {
    if (!file.stream) return amatFailed(4, "Unexpected null-pointer");
    if (matrix.type() == MatrixType::voidMatrix)
        return writeFailed(file, withSize(matrix),
                           "The datatype of the matrix is not specified (matrix.type = voidMatrix).");

    // For numbers the count must be nrow times ncol, because the writers index the data by these
    // sizes without another check.
    if (!std::visit([&](const auto& values) { return isWhole(matrix, values); }, matrix.data)) {
        const auto* rows = std::get_if<std::vector<std::string_view>>(&matrix.data);
        if (!rows || matrix.nrow < 0)
            return writeFailed(file, withSize(matrix), "The number of its elements is another one.");
        // Missing rows of a text are empty ones.
        std::vector<std::string_view> whole = *rows;
        // Rows beyond nrow are dropped here too. amatTextView then takes ncol from the rows, so
        // the second pass finds the matrix whole: nrow 3 with the single row "ab" becomes a (3,2)
        // matrix.
        whole.resize(matrix.nrow);
        return putMatrix(file, amatTextView(matrix.name, whole), comment, rowNames, pad, padCharacter);
    }

    // Must come before the writing, because the place is reckoned from the current position in the
    // file.
    if (file.binary) placePatch(file, matrix);
    file.latest = withSize(matrix);
    const bool written =
        file.binary ? writeBinaryMatrix(file.stream, matrix, file.layout == Layout::binTrans, padCharacter)
                    : writeTextMatrix(file.stream, matrix, comment, rowNames, pad);
    // The flush brings a full disk to light at the matrix that met it, not at a later one.
    if (written && std::fflush(file.stream) == 0) return 0;
    return writeFailed(file, file.latest, std::strerror(errno));
}

int amatPutMatrix(AmatPutFile& file, const AmatMatrix& matrix) {
    return putMatrix(file, matrix, "", {}, 0, ' ');
}
// Comment, row names and pad reach text files alone; putMatrix doesn't pass them to the binary
// writer.
int amatPutMatrixCommented(AmatPutFile& file, const AmatMatrix& matrix, std::string_view comment,
                           const std::vector<std::string_view>& rowNames, int pad) {
    return putMatrix(file, matrix, comment, rowNames, pad, ' ');
}
int amatPutMatrixSep(AmatPutFile& file, const AmatMatrix& matrix, char padCharacter) {
    return putMatrix(file, matrix, "", {}, 0, padCharacter);
}

// Whole files

int amatPutClassFile(const std::string& path, bool binary, const std::string& className,
                     const std::string& version, const std::string& description,
                     const std::vector<AmatPutItem>& items, bool isPrecious) {
    AmatPutFile file;
    if (amatPutOpen(path, binary, Layout::binNormal, className, version, description, file, isPrecious))
        return 1;
    // Stops at the first failure, so the buffer still names the matrix concerned. amatPutClose is
    // skipped then, and the stream is left to the destructor of file.
    for (const AmatPutItem& item : items)
        if (amatPutMatrixCommented(file, item.matrix, item.comment, item.rowNames, item.pad)) return 1;
    return amatPutClose(file);
}

int amatPutMatrixFile(const std::string& path, bool binary, const AmatMatrix& matrix) {
    AmatPutFile file;
    if (amatPutOpen(path, binary, Layout::binNormal, "", "", "", file) || amatPutMatrix(file, matrix))
        return 1;
    return amatPutClose(file);
}
