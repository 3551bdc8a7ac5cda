/*
 * Opens matrix files in text or binary form and reads their matrices in sequence. amatGetOpen()
 * tells the form from the first characters and, unless the class is "NoClass", checks the leading
 * class matrix with the ordinary reading functions. A header once read waits in file.ahead:
 * amatGetNextName() looks at it, while amatGetMatrixAs() takes it, compares it with the request
 * and reads the data. When a matrix is read, 0 is success, 1 a matrix without elements, 3 the end
 * of the file, and other numbers are failures.
 */
#include "matrixfile/get_forms.h"
#include "messages/text_format.h"
#include <cerrno>
#include <cstring>
#include <utility>

// Messages

std::string endOrError(const AmatGetFile& file) {
    // errno belongs to the last failed call, so this has to run before another one changes it.
    return std::ferror(file.stream.get()) ? std::strerror(errno) : "End-Of-File reached.";
}
int headerUnreadable(const AmatGetFile& file, int result) {
    const bool afterComments = !file.binary && !std::ferror(file.stream.get());
    const std::string reason = afterComments ? "End-of-File reached" : endOrError(file);
    return amatFailed(result, clocSprintf("Error reading matrix header from file \"%.400s\":\n%.400s\n",
                                          file.path.c_str(), reason.c_str()));
}
int numbersUnreadable(const AmatGetFile& file, const AmatMatrix& matrix) {
    return amatFailed(
        4, clocSprintf("Error when reading numeric data of matrix \"%.400s(%d,%d)\" from file\n\"%.400s\"\n",
                       matrix.name.c_str(), matrix.nrow, matrix.ncol, file.path.c_str()));
}
int textUnreadable(const AmatGetFile& file, const AmatMatrix& matrix) {
    return amatFailed(
        4, clocSprintf("Error reading data of text matrix \"%.40s(%d,%d)\" from file \"%.400s\":\n%.400s\n",
                       matrix.name.c_str(), matrix.nrow, matrix.ncol, file.path.c_str(),
                       endOrError(file).c_str()));
}
// One factor is widened before the product: 65,536 x 65,536 elements would not fit an int.
int noStorage(const AmatGetFile& file, const AmatMatrix& matrix) {
    return amatFailed(
        4, clocSprintf("Error when reading numeric matrix \"%.400s(%d,%d)\" from file\n\"%.400s\", since it "
                       "is not possible to allocate storage for\n%lld numeric elements.\n",
                       matrix.name.c_str(), matrix.nrow, matrix.ncol, file.path.c_str(),
                       (long long)matrix.nrow * matrix.ncol));
}

bool fileHolds(const AmatGetFile& file, long long count, int bytes) {
    std::FILE* stream = file.stream.get();
    const long position = std::ftell(stream);
    if (position < 0 || std::fseek(stream, 0, SEEK_END) != 0) return true;    // a pipe has no size
    const long end = std::ftell(stream);
    std::fseek(stream, position, SEEK_SET);
    // Dividing avoids an overflow of count * bytes. With 7,999 bytes left and 8 per element, 999
    // fit and a count of 1,000 is refused.
    return count <= (end - position) / bytes;
}

// Opening

static int startUnreadable(const std::string& path, const AmatGetFile& file, int result) {
    return amatFailed(result, clocSprintf("Error reading first character from file \"%.400s\":\n%.400s\n",
                                          path.c_str(), endOrError(file).c_str()));
}

// The first character tells the form of the file.
static int readStart(AmatGetFile& file) {
    std::FILE* stream = file.stream.get();
    int first = std::getc(stream);
    // Passes over the UTF-8 byte order mark. Reading stops at the first byte that differs, and
    // first then stays 0xEF, which makes the file binary.
    if (first == 0xEF && std::getc(stream) == 0xBB && std::getc(stream) == 0xBF) first = std::getc(stream);
    if (first == EOF) return startUnreadable(file.path, file, 5);
    file.binary = first != '#';
    // In binary the bytes read so far belong to the first header. In text "#1" stays consumed and
    // reading goes on behind it.
    if (file.binary) return std::fseek(stream, 0, SEEK_SET) == 0 ? 0 : startUnreadable(file.path, file, 5);

    const int version = std::getc(stream);
    if (version == EOF) return startUnreadable(file.path, file, 4);
    if (version == '1') return 0;
    return amatFailed(
        5, clocSprintf("Error reading format and version information in first line of \nfile \"%.400s\": "
                       "\"#%.400s\" expected, but \"#%c\" found.\n",
                       file.path.c_str(), "1", version));
}

static int otherClass(const std::string& path, const char* which, const std::string& found,
                      const std::string& required, const char* row, int result) {
    return amatFailed(
        result, clocSprintf("Not possible to read matrices from file \"%.400s\",\nbecause the %s (= "
                            "\"%.400s\") does not correspond to\nthe required %s (= \"%.400s\").\nNote, "
                            "that the %s is stored in the %s row\nof the first matrix \"Aclass\" on "
                            "file.\n",
                            path.c_str(), which, found.c_str(), which, required.c_str(), which, row));
}

static int readClass(AmatGetFile& file, const std::string& className, const std::string& version) {
    bool atEnd;
    // This leaves the header in file.ahead, where amatGetNext() below finds it.
    const std::optional<std::string> first = amatGetNextName(file, atEnd);
    if (!first) return 4;
    if (*first != "Aclass" && *first != "class")
        return amatFailed(
            2, clocSprintf("Not possible to read matrices from file \"%.400s\",\nbecause the first matrix on "
                           "file (=\"%.400s\")\nhas not the name \"class\" or \"Aclass\".\n",
                           file.path.c_str(), first->c_str()));

    // An empty text vector makes classMatrix a request for text, so numbers are refused.
    file.classMatrix.data = std::vector<std::string_view>();
    // A matrix that is empty or of the wrong type gives 1, other failures give 5.
    if (const int result = amatGetNext(file, file.classMatrix)) return result <= 2 ? 1 : 5;
    const auto& rows = std::get<std::vector<std::string_view>>(file.classMatrix.data);
    if (rows.size() < 3)
        return amatFailed(
            5, clocSprintf("Not possible to read matrices from file \"%.400s\",\nbecause matrix \"Aclass\" "
                           "has less than 3 rows.\n(in the first row the class-name, in the second "
                           "row\nthe version-number and in the third row the description text\nmust be "
                           "stored)\n",
                           file.path.c_str()));
    // An empty className is refused whatever the file says, whereas an empty version below accepts
    // any.
    if (rows[0] != className || className.empty())
        return otherClass(file.path, "class name", std::string(rows[0]), className, "first", 2);
    if (!version.empty() && rows[1] != version)
        return otherClass(file.path, "version number", std::string(rows[1]), version, "second", 3);
    // The fourth row is optional; without it the file counts as not transposed.
    file.transposed = rows.size() > 3 && rows[3] == "binTrans";
    return 0;
}

int amatGetOpen(const std::string& path, const std::string& className, const std::string& version,
                AmatGetFile& file) {
    file = {};
    file.path = path;
    file.stream.reset(std::fopen(path.c_str(), "rb"));
    if (!file.stream)
        return amatFailed(5, clocSprintf("Not possible to open file \"%.400s\": %.400s\n", path.c_str(),
                                         std::strerror(errno)));
    readLargeBlocks(file.stream);
    int result = readStart(file);
    // With "NoClass" the first matrix is not consumed and remains for the caller.
    if (result == 0 && className != "NoClass") result = readClass(file, className, version);
    // Closes the stream and forgets what was read, so later reads on file end in readHeader() with
    // 4 instead of going on from the middle.
    if (result) file = {};
    return result;
}

void amatGetClose(AmatGetFile& file) { file = {}; }

static std::string classRow(const AmatGetFile& file, size_t row) {
    // Without a class matrix, or with the row missing, the getters return an empty text.
    const auto* rows = std::get_if<std::vector<std::string_view>>(&file.classMatrix.data);
    return std::string(rows && row < rows->size() ? (*rows)[row] : "");
}
std::string amatGetClassName(const AmatGetFile& file) { return classRow(file, 0); }
std::string amatGetVersion(const AmatGetFile& file) { return classRow(file, 1); }
std::string amatGetDescription(const AmatGetFile& file) { return classRow(file, 2); }

// Matrices

static int readHeader(AmatGetFile& file) {
    if (!file.stream) return amatFailed(4, "Unexpected null-pointer");
    // A header is not read again until its matrix is taken, so asking for the name several times
    // does not advance the file.
    if (file.ahead) return 0;
    return file.binary ? readBinaryHeader(file) : readTextHeader(file);
}

std::optional<std::string> amatGetNextName(AmatGetFile& file, bool& atEnd) {
    const int result = readHeader(file);
    // Other failures also return no name but leave atEnd false.
    atEnd = result == 3;
    if (result) return std::nullopt;
    return file.ahead->name;
}

static int otherName(const AmatGetFile& file, const std::string& found, const std::string& required) {
    if (file.binary)
        return amatFailed(
            2,
            clocSprintf("Error when reading matrix \"%.400s\" from file \"%.400s\",\nbecause matrix-name = "
                        "\"%.400s\" required.\n",
                        found.c_str(), file.path.c_str(), required.c_str()));
    return amatFailed(
        2, clocSprintf("Error scanning the following declaration on file \"%.400s\":\n%.400s\nName of matrix "
                       "is wrong, should be \"%.400s\".\n",
                       file.path.c_str(), file.line.c_str(), required.c_str()));
}

static bool accepts(int request, int count) {
    // A request of 0 takes any count, 5 takes just 5, and -5 takes up to 5.
    return request == 0 || request == count || (request < 0 && count <= -request);
}

// Compares a matrix on file with a request.
static int refusal(const AmatGetFile& file, const AmatMatrix& found, const AmatMatrix& request) {
    if (!request.name.empty() && request.name != found.name) return otherName(file, found.name, request.name);

    // Indexed by the number of the MatrixType, so the order must follow the enum.
    static const char* const typeNames[] = {"unknown", "integer", "real", "double", "char"};
    const std::string subject =
        clocSprintf("Error when reading matrix \"%.400s(%d,%d)\" from file \"%.400s\",\nbecause ",
                    found.name.c_str(), found.nrow, found.ncol, file.path.c_str());
    const MatrixType text = MatrixType::charMatrix, wanted = request.type(), type = found.type();
    if (wanted == text && type != text)
        return amatFailed(2, subject + "matrix should be of type \"char\" and not of type \"" +
                                 typeNames[int(type)] + "\".\n");
    if (wanted != text && wanted != MatrixType::voidMatrix && type == text)
        return amatFailed(
            2, subject + "matrix should be of type \"integer\", \"real\" or \"double\"\nand not of type "
                         "\"char\".\n");

    if (found.nrow < 0 || found.ncol < 0)
        return amatFailed(
            4, clocSprintf("Wrong %s dimension (= %d) of matrix \"%.400s\" on file \"%.400s\".\nDimension "
                           "must be >= 0.\n",
                           found.nrow < 0 ? "row" : "column", found.nrow < 0 ? found.nrow : found.ncol,
                           found.name.c_str(), file.path.c_str()));
    // Comes before the sizes are compared, so an empty matrix gives 1 even when the caller asked
    // for 3 rows.
    if (found.nrow == 0 || found.ncol == 0)
        return amatFailed(1, subject + "number of matrix elements is zero.\n");

    const bool rowsFit = accepts(request.nrow, found.nrow);
    if (rowsFit && accepts(request.ncol, found.ncol)) return 0;
    // If neither size fits, the message names the rows.
    const int count = rowsFit ? request.ncol : request.nrow;
    return amatFailed(2, subject + clocSprintf("%s dimension %s %d required.\n", rowsFit ? "column" : "row",
                                               count < 0 ? "<=" : "=", std::abs(count)));
}

// The type of data that a matrix gets. Single precision on file is not made double unless the caller prefers
// it.
static MatrixType deliveredType(MatrixType requested, MatrixType onFile, MatrixType preferred) {
    const bool isFloating = onFile == MatrixType::realMatrix || onFile == MatrixType::doubleMatrix;
    if (requested == MatrixType::voidMatrix)
        return isFloating && preferred != MatrixType::voidMatrix ? preferred : onFile;
    // A caller who asks for double must therefore look at the type of the result, which may be
    // real. Otherwise the requested type wins, as with double on file and integer wanted.
    if (requested == MatrixType::doubleMatrix && onFile == MatrixType::realMatrix) return onFile;
    return requested;
}

static void setType(AmatMatrix& matrix, MatrixType type) {
    switch (type) {
    case MatrixType::voidMatrix: matrix.data = NoData(); break;
    case MatrixType::integerMatrix: matrix.data = std::vector<int>(); break;
    case MatrixType::realMatrix: matrix.data = std::vector<float>(); break;
    case MatrixType::doubleMatrix: matrix.data = std::vector<double>(); break;
    case MatrixType::charMatrix: matrix.data = std::vector<std::string_view>(); break;
    }
}

// matrix is request and result in one: its name, sizes and type say what is wanted, and it is
// overwritten only once the data were read. After a failure it still holds the request.
int amatGetMatrixAs(AmatGetFile& file, AmatMatrix& matrix, MatrixType preferred) {
    if (const int result = readHeader(file)) return result;
    // Empties file.ahead even if the matrix is refused below, so the next call looks for a new
    // header from where the stream stands.
    AmatMatrix found = *std::exchange(file.ahead, std::nullopt);
    // Kept, because setType() replaces the type on file, which the binary reader is still given.
    const MatrixType stored = found.type();
    const int result = refusal(file, found, matrix);
    // A 1 goes on: the caller gets an empty matrix of the delivered type.
    if (result > 1) return result;

    setType(found, deliveredType(matrix.type(), stored, preferred));
    if (result == 1)
        found.nrow = found.ncol = 0;
    else if (const int failure = file.binary ? readBinaryData(file, found, stored, file.aheadPrecision)
                                             : readTextData(file, found))
        return failure;
    // For text the width delivered is that of the longest row, not the one stated in the header.
    if (const auto* rows = std::get_if<std::vector<std::string_view>>(&found.data))
        found.ncol = amatLongestRow(*rows);
    matrix = std::move(found);
    return result;
}

int amatGetNext(AmatGetFile& file, AmatMatrix& matrix) {
    return amatGetMatrixAs(file, matrix, MatrixType::voidMatrix);
}

int amatReadMatrixFile(const std::string& path, AmatMatrix& matrix) {
    AmatGetFile file;
    if (amatGetOpen(path, "NoClass", "", file)) return 1;
    // Any nonzero result of reading becomes 2, also the 1 of a matrix without elements.
    return amatGetNext(file, matrix) ? 2 : 0;
}
