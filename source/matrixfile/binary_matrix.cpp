/*
 * Writes a matrix as MATLAB version 4 binary data: header, name, then the values.
 * writeBinaryMatrix() announces the sizes and lets std::visit choose the writeValues() overload
 * for the kind of data held. Numbers are held column by column and texts as rows, so numbers are
 * rearranged for the transposed form and texts for the plain one.
 */
#include "matrixfile/binary_matrix.h"
#include <algorithm>

int binaryType(MatrixType type) {
    switch (type) {
    case MatrixType::integerMatrix: return 20;
    case MatrixType::realMatrix: return 10;
    case MatrixType::charMatrix: return 51;
    // Double has precision 0 and ends up here, as does a matrix without data.
    default: return 0;
    }
}

int binaryElementSize(MatrixType type) {
    switch (type) {
    case MatrixType::charMatrix: return 1;
    case MatrixType::doubleMatrix: return 8;
    default: return 4;
    }
}

bool writeBinaryHeader(std::FILE* stream, const std::string& name, MatrixType type, int mrows, int ncols) {
    const BinaryHeader header{binaryType(type), mrows, ncols, 0, int32_t(name.size() + 1)};
    return std::fwrite(&header, sizeof header, 1, stream) == 1 &&
           std::fwrite(name.c_str(), name.size() + 1, 1, stream) == 1;
}

template <class T> static bool writeValues(std::FILE* stream, const AmatMatrix& matrix,
                                           const std::vector<T>& values, bool transposed, char) {
    const size_t nrow = matrix.nrow, ncol = matrix.ncol;
    if (values.empty()) return true;
    if (!transposed) return std::fwrite(values.data(), sizeof(T), nrow * ncol, stream) == nrow * ncol;

    // Some rows at a time: reading one value of each column after the other is slow in large matrices.
    const size_t rowsAtOnce = std::clamp<size_t>(65'536 / std::max<size_t>(ncol, 1), 16, 65'536);
    std::vector<T> rows;
    for (size_t first = 0; first < nrow; first += rowsAtOnce) {
        const size_t count = std::min(rowsAtOnce, nrow - first);
        rows.resize(count * ncol);
        for (size_t k = 0; k < ncol; k++)
            for (size_t i = 0; i < count; i++) rows[i * ncol + k] = values[first + i + k * nrow];
        if (std::fwrite(rows.data(), sizeof(T), rows.size(), stream) != rows.size()) return false;
    }
    return true;
}

static bool writeValues(std::FILE* stream, const AmatMatrix& matrix,
                        const std::vector<std::string_view>& rows, bool transposed, char pad) {
    std::string line;
    const auto write = [&] { return std::fwrite(line.data(), 1, line.size(), stream) == line.size(); };
    if (transposed) {
        for (const std::string_view row : rows) {
            line += row;
            // No row may be longer than ncol, or the unsigned difference wraps to a huge count.
            line.append(matrix.ncol - row.size(), pad);
            if (line.size() < 65'536) continue;
            if (!write()) return false;
            line.clear();
        }
        return write();
    }
    line.resize(rows.size());
    for (size_t j = 0; j < size_t(matrix.ncol); j++) {
        // One line is one column of characters. The rows "ab" and "c" with ncol = 4 and pad '.'
        // give "ac", then 'b' and NUL, then NUL and '.', then "..": the first place behind a row
        // gets NUL.
        for (size_t i = 0; i < rows.size(); i++)
            line[i] = j < rows[i].size() ? rows[i][j] : j == rows[i].size() ? '\0' : pad;
        if (!write()) return false;
    }
    return true;
}
static bool writeValues(std::FILE*, const AmatMatrix&, std::monostate, bool, char) { return true; }

bool writeBinaryMatrix(std::FILE* stream, const AmatMatrix& matrix, bool transposed, char padCharacter) {
    // The format runs down the columns, so a 3 x 2 matrix written row by row is announced as 2 x
    // 3.
    const int mrows = transposed ? matrix.ncol : matrix.nrow, ncols = transposed ? matrix.nrow : matrix.ncol;
    return writeBinaryHeader(stream, matrix.name, matrix.type(), mrows, ncols) &&
           std::visit(
               [&](const auto& values) {
                   return writeValues(stream, matrix, values, transposed, padCharacter);
               },
               matrix.data);
}
