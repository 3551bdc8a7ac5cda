/*
 * Reads matrix files in MATLAB's '-v4' layout in two steps. readBinaryHeader takes the fixed
 * header and the name, checks them and leaves an empty matrix of the right type in file.ahead.
 * readBinaryData then fills a matrix from the bytes that follow, so the stream must still stand
 * where the header ended. The type held in matrix.data selects the readValues overload, while
 * stored and precision tell how the elements lie on file. Numbers end up column by column, whether
 * the file is transposed or not.
 */
#include "matrixfile/binary_matrix.h"
#include "matrixfile/get_forms.h"
#include "messages/text_format.h"

static int wrongFormat(const AmatGetFile& file) {
    return amatFailed(
        4, clocSprintf("Cannot read matrix from file \"%.400s\".\nThe file has incorrect format (note that "
                       "binary files must be saved with '-v4' in MATLAB).\n",
                       file.path.c_str()));
}

// The last two digits of the type tell the kind of matrix and the elements on file.
static int setType(const AmatGetFile& file, int type, AmatMatrix& matrix) {
    // Type 51 gives kind 1 and precision 5, text with one byte per character; type 10 gives kind 0
    // and precision 1, float numbers.
    const int kind = type % 10, precision = type / 10 % 10;
    const char *name = matrix.name.c_str(), *path = file.path.c_str();
    if (kind != 0 && kind != 1)
        return amatFailed(
            4, clocSprintf("Wrong type flag (= %d) of matrix \"%.400s\" on file \"%.400s\".\nThe type flag "
                           "must be 0 (= numeric matrix) or 1 (= character matrix).\n",
                           kind, name, path));
    if (kind == 1) {
        // The empty vector only marks the type; it decides later which readValues runs.
        matrix.data = std::vector<std::string_view>();
        if (precision == 0 || precision == 5) return 0;
        return amatFailed(
            4, clocSprintf("Wrong precision flag (= %d) of character matrix \"%.400s(%d,%d)\"\non file "
                           "\"%.400s\".\nFlag must be 0 (= 64-bit) or 5 (= 8-bit unsigned integer).\n",
                           precision, name, matrix.nrow, matrix.ncol, path));
    }
    switch (precision) {
    case 0: matrix.data = std::vector<double>(); return 0;
    case 1: matrix.data = std::vector<float>(); return 0;
    case 2: matrix.data = std::vector<int>(); return 0;
    }
    return amatFailed(
        4, clocSprintf("Wrong precision flag (= %d) of numeric matrix \"%.400s\" on file \"%.400s\"\nFlag "
                       "must be 0 (= 64-bit) or 1 (32-bit).\n",
                       precision, name, path));
}

int readBinaryHeader(AmatGetFile& file) {
    std::FILE* stream = file.stream.get();
    BinaryHeader header;
    const size_t read = std::fread(&header, 1, sizeof header, stream);
    // No byte at all without a stream error is the regular end of the file, result 3; a header cut
    // short is 4.
    if (read < sizeof header) return headerUnreadable(file, read == 0 && !std::ferror(stream) ? 3 : 4);
    if (header.type / 1000 != 0 || header.imagf != 0) return wrongFormat(file);

    const int longestName = 4096;
    // Must precede the resize, where a negative length would become a huge size_t.
    if (header.namlen < 1 || header.namlen > longestName)
        return amatFailed(
            4, clocSprintf("Error when reading matrix from file \"%.400s\",\nbecause it is not possible to "
                           "allocate storage for\nthe matrix name (length = %d)\n:%.400s\n",
                           file.path.c_str(), header.namlen, "A name has 1 to 4096 characters."));
    AmatMatrix matrix;
    matrix.name.resize(header.namlen);
    if (std::fread(matrix.name.data(), 1, header.namlen, stream) < size_t(header.namlen))
        return headerUnreadable(file, 4);
    // The name ends at its first NUL: length 4 with "abc" and a NUL gives "abc".
    matrix.name.resize(matrix.name.find_first_of('\0') == std::string::npos ? header.namlen
                                                                            : matrix.name.find('\0'));

    // A transposed file with mrows 2 and ncols 500 gives 500 rows and 2 columns. Both are set
    // before setType, whose message prints them.
    matrix.nrow = file.transposed ? header.ncols : header.mrows;
    matrix.ncol = file.transposed ? header.mrows : header.ncols;
    if (const int result = setType(file, header.type, matrix)) return result;
    // Stored only after the checks, so a refused header leaves file.ahead as it was.
    file.ahead = std::move(matrix);
    // Text of 8 bytes and of 1 byte per character gets the same data type, so only this digit
    // still tells them apart.
    file.aheadPrecision = header.type / 10 % 10;
    return 0;
}

// Numbers. In a transposed file the values of a row lie side by side. Some rows are read at a time, since
// setting one value of each column after the other is slow in large matrices.
template <class Stored, class T>
static int readStored(AmatGetFile& file, const AmatMatrix& matrix, std::vector<T>& values) {
    if (const int result = makeRoom(file, matrix, values, sizeof(Stored))) return result;
    // Without transposition the file has the order of values already, so the matrix is treated as
    // one long column and the loops below just convert.
    const size_t ncol = file.transposed ? matrix.ncol : 1, nrow = values.size() / ncol;
    // With 100 columns 655 rows are read at a time; with 10000 the quotient 6 is raised to 16.
    const size_t rowsAtOnce = std::clamp<size_t>(65'536 / ncol, 16, 65'536);
    std::vector<Stored> rows;
    for (size_t first = 0; first < nrow; first += rowsAtOnce) {
        const size_t count = std::min(rowsAtOnce, nrow - first);
        rows.resize(count * ncol);
        if (std::fread(rows.data(), sizeof(Stored), rows.size(), file.stream.get()) < rows.size())
            return numbersUnreadable(file, matrix);
        // With 3 columns and 5 rows, rows[5] (i = 1, k = 2) goes to values[11]. The inner loop
        // runs down a column, so it writes neighbouring elements.
        for (size_t k = 0; k < ncol; k++)
            for (size_t i = 0; i < count; i++)
                values[first + i + k * nrow] = converted<T>(rows[i * ncol + k]);
    }
    return 0;
}
// Stored is what the file has, T what the caller wants; they may differ, and converted does the
// change by way of double.
template <class T> static int readValues(AmatGetFile& file, const AmatMatrix& matrix, MatrixType stored, int,
                                         std::vector<T>& values) {
    switch (stored) {
    case MatrixType::integerMatrix: return readStored<int>(file, matrix, values);
    case MatrixType::realMatrix: return readStored<float>(file, matrix, values);
    default: return readStored<double>(file, matrix, values);
    }
}

// Text

static char character(double code) { return code >= 0 && code < 256 ? char((unsigned char)code) : '?'; }

// A NUL ends a row, blanks behind its text are padding.
static std::string_view trimmed(std::string_view row) {
    // A row of blanks only gives npos, and npos + 1 is 0, so the result is empty.
    row = row.substr(0, row.find('\0'));
    return row.substr(0, row.find_last_not_of(" \t\n\v\f\r") + 1);
}

static int readValues(AmatGetFile& file, AmatMatrix& matrix, MatrixType, int precision,
                      std::vector<std::string_view>& rows) {
    // MATLAB stores each character as a number.
    const size_t nrow = matrix.nrow, ncol = matrix.ncol;
    // Only one of the two gets its room from makeRoom: codes for 8-byte characters, characters for
    // single bytes.
    std::vector<double> codes;
    std::vector<char> characters;
    const int result =
        precision == 0 ? makeRoom(file, matrix, codes, 8) : makeRoom(file, matrix, characters, 1);
    if (result) return textUnreadable(file, matrix);
    // Needed for 8-byte characters too: this size is the count that read is compared with, and the
    // target of the transform.
    characters.resize(nrow * ncol);
    const size_t read = precision == 0
                            ? std::fread(codes.data(), 8, codes.size(), file.stream.get())
                            : std::fread(characters.data(), 1, characters.size(), file.stream.get());
    if (read < characters.size()) return textUnreadable(file, matrix);
    // Does nothing for single bytes, since codes is empty then.
    std::transform(codes.begin(), codes.end(), characters.begin(), character);

    std::string row(ncol, ' ');
    for (size_t i = 0; i < nrow; i++) {
        // The texts "abc" and "def" lie as "adbecf" in a file that is not transposed; row 0 takes
        // the positions 0, 2 and 4.
        for (size_t j = 0; j < ncol; j++) row[j] = characters[file.transposed ? i * ncol + j : i + j * nrow];
        rows.push_back(matrix.texts.keep(trimmed(row)));
    }
    return 0;
}
static int readValues(AmatGetFile&, const AmatMatrix&, MatrixType, int, std::monostate) { return 0; }

int readBinaryData(AmatGetFile& file, AmatMatrix& matrix, MatrixType stored, int precision) {
    return std::visit([&](auto& values) { return readValues(file, matrix, stored, precision, values); },
                      matrix.data);
}
