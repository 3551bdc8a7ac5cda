/*
 * Writes one matrix row by row into a file opened with binTrans. amatPutRinit writes a header with
 * 0 rows and notes where it stands, amatPutRfloat and amatPutRdouble append a row and then correct
 * the header, and amatPutRclose moves the stream behind the matrix for what follows. The state is
 * in file.rows, where end is both the place of the next row and the sign that a matrix is growing.
 * A waiting final value for an earlier matrix goes out along with the binary header.
 */
#include "matrixfile/binary_matrix.h"
#include "matrixfile/put.h"
#include "matrixfile/text_matrix.h"
#include "messages/text_format.h"
#include "platform/file_position.h"
#include <cerrno>
#include <cstring>

static int headerFailed(const AmatPutFile& file) {
    return amatFailed(
        1, clocSprintf("Error when writing matrix \"%.400s\" row-wise to file \"%.400s\":\n%.400s\n",
                       file.rows.name.c_str(), file.path.c_str(), std::strerror(errno)));
}

// Begin

static int refusal(const AmatPutFile& file, const std::string& name, MatrixType type) {
    if (!file.isFile)
        return amatFailed(1,
                          clocSprintf("Not possible to use functions amatPutRxxx, in order to write\nmatrix "
                                      "\"%.400s\" row-wise, because output stream is no file, but stdout.\n",
                                      name.c_str()));
    if (type != MatrixType::realMatrix && type != MatrixType::doubleMatrix)
        return amatFailed(
            1, clocSprintf("Wrong argument \"type\" (= %d) in function amatPutRinit,\nwhen initializing "
                           "writing of matrix \"%.400s\" to file \"%.400s\".\n(type = realMatrix or "
                           "doubleMatrix required).\n",
                           int(type), name.c_str(), file.path.c_str()));
    if (file.layout != Layout::binTrans)
        return amatFailed(
            1, clocSprintf("In order to write matrix \"%.400s\" row-wise to file \"%.400s\",\nthe file "
                           "has to be opened with \"bstruct = binTrans\" and not\nwith \"bstruct = "
                           "binNormal\" (function amatPutOpen).\n",
                           name.c_str(), file.path.c_str()));
    return 0;
}

int amatPutRinit(AmatPutFile& file, const std::string& name, int ncol, MatrixType type) {
    if (!file.stream) return amatFailed(4, "Unexpected null-pointer");
    // Stdout and attached streams are refused, since the header has to be rewritten in place after
    // the rows.
    if (refusal(file, name, type)) return 1;
    file.rows = {};
    file.rows.name = name;
    file.rows.type = type;
    file.rows.ncol = ncol;

    // The text header has room for any count of rows. The blank before the parenthesis makes it unreadable
    // until the first row stands.
    bool written;
    if (file.binary) {
        file.rows.headerPosition = std::ftell(file.stream);
        // The growing count is the second dimension of the header, because with binTrans a row is
        // stored like a column.
        written = writeBinaryHeader(file.stream, name, type, ncol, 0);
    } else {
        const char* word = type == MatrixType::realMatrix ? "float" : "double";
        written = std::fprintf(file.stream, "%s %s", word, name.c_str()) > 0;
        file.rows.headerPosition = std::ftell(file.stream);
        // writeHeader later puts "(1,3) " over " (0,3)", starting at the blank. The 29 blanks take
        // the further digits of larger counts, so the line break stays where it is.
        written = written && std::fprintf(file.stream, " (0,%d)%29s\n", ncol, "") > 0;
    }
    written = written && std::fflush(file.stream) == 0;
    const long end = std::ftell(file.stream);
    // Something was just written, so position 0 means that the stream doesn't count positions.
    if (end == 0) errno = ESPIPE;    // a device
    if (!written || end <= 0) return headerFailed(file);
    // Set last: after a failed start end is still 0, and putRow refuses rows.
    file.rows.end = end;
    return 0;
}

// Rows

static bool writePatch(AmatPutFile& file) {
    FinalValuePatch& patch = file.patch;
    // Nothing to write counts as success. After a failed attempt the state stays waiting, so the
    // next header tries again.
    if (patch.state != FinalValuePatch::State::waiting) return true;
    // A realMatrix has room for four bytes at this place; a double would run over the value behind
    // it.
    const float single = float(patch.value);
    const bool written = patch.type == MatrixType::realMatrix
                             ? writeAt(file.stream, patch.position, &single, sizeof single)
                             : writeAt(file.stream, patch.position, &patch.value, sizeof patch.value);
    if (written) patch.state = FinalValuePatch::State::none;
    return written;
}

static bool writeHeader(AmatPutFile& file) {
    const RowWiseMatrix& rows = file.rows;
    if (file.binary) {
        const BinaryHeader header{binaryType(rows.type), rows.ncol, rows.nrow, 0,
                                  int32_t(rows.name.size() + 1)};
        // The patch goes first, so a reader that sees the new count of rows finds the final value
        // in place too.
        return writePatch(file) && writeAt(file.stream, rows.headerPosition, &header, sizeof header);
    }
    // The last blank covers the old closing parenthesis, which stood one place further right
    // because of the blank before "(0,".
    const std::string size = '(' + std::to_string(rows.nrow) + ',' + std::to_string(rows.ncol) + ") ";
    return writeAt(file.stream, rows.headerPosition, size.data(), size.size());
}

// First the row, then the header that counts it: a reader never meets half a row, and after a failure the
// file ends with the last whole one.
static int putRow(AmatPutFile& file, const void* row, size_t size) {
    RowWiseMatrix& rows = file.rows;
    int result = 0;
    if (!writeAt(file.stream, rows.end, row, size))
        result = amatFailed(
            1, clocSprintf("Error when writing row %d of matrix \"%.400s\" row-wise\nto file \"%.400s\": "
                           "%.400s\n",
                           rows.nrow + 1, rows.name.c_str(), file.path.c_str(), std::strerror(errno)));
    else {
        rows.nrow++;
        if (writeHeader(file)) {
            rows.end += long(size);
            return 0;
        }
        // Takes the count back, so that it agrees with the rows that end before rows.end.
        rows.nrow--;
        result = headerFailed(file);
    }
    // Removes what was written of the failed row. The message is complete by now, so a change of
    // errno here doesn't matter.
    cutFileAt(file.stream, rows.end);
    return result;
}

template <class T> static int putRow(AmatPutFile& file, const T* row) {
    RowWiseMatrix& rows = file.rows;
    if (!row || rows.end == 0) return amatFailed(4, "Unexpected null-pointer");
    // The size comes from T, not from rows.type: a binary realMatrix needs amatPutRfloat and a
    // doubleMatrix amatPutRdouble. Text files take either.
    if (file.binary) return putRow(file, row, sizeof(T) * rows.ncol);
    rows.text.clear();
    appendGrowingRow(rows.text, row, rows.ncol);
    return putRow(file, rows.text.data(), rows.text.size());
}
int amatPutRfloat(AmatPutFile& file, const float* row) { return putRow(file, row); }
int amatPutRdouble(AmatPutFile& file, const double* row) { return putRow(file, row); }

// End

int amatPutRclose(AmatPutFile& file) {
    RowWiseMatrix& rows = file.rows;
    if (rows.end == 0) return 0;
    // Also serves a matrix without rows, whose text header is unreadable until now, and a final
    // value that is still waiting.
    bool written = writeHeader(file);
    // The empty line that ends a text matrix; end moves on so that the next matrix begins behind
    // it.
    if (!file.binary) written = written && writeAt(file.stream, rows.end++, "\n", 1);
    // writeHeader worked further up in the file, so the position is set to the end before ordinary
    // writing goes on.
    written = written && std::fseek(file.stream, rows.end, SEEK_SET) == 0;
    const int result = written ? 0 : headerFailed(file);
    file.latest = rows.name;
    // Sets end back to 0: further rows are refused, and closing again does nothing.
    rows = {};
    return result;
}
