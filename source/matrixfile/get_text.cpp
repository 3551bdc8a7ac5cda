/*
 * Reads the text form, in which a declaration such as double name(3,2) is followed by the data.
 * file.line and file.position mark how far reading has come, and both steps go on from there.
 * readTextHeader parses a declaration into file.ahead, after which readTextData fills a matrix
 * according to its type. Numbers are words that may be spread freely over lines with comments
 * between them, whereas a text row is one entire line.
 */
#include "matrixfile/get_forms.h"
#include "messages/text_format.h"
#include "platform/c_locale.h"
#include <algorithm>
#include <charconv>
#include <cstdlib>
#include <cstring>

// Lines

static bool nextLine(AmatGetFile& file) {
    file.position = 0;
    if (!readLine(file.stream.get(), file.line)) return false;
    file.lineNumber++;
    // The last line of a file may lack its newline; it counts all the same.
    if (!file.line.ends_with('\n')) return true;
    file.line.pop_back();
    // Lines may end in CR LF.
    if (file.line.ends_with('\r')) file.line.pop_back();
    return true;
}

static constexpr auto isSpace = [](char c) { return c == ' ' || (c >= '\t' && c <= '\r'); };

// Goes on to what is neither blank nor comment.
static bool nextWord(AmatGetFile& file) {
    // A '#' drops the rest of its line, also directly behind a number. At the end of a line strspn
    // meets the closing NUL and the next line is fetched.
    do {
        file.position += std::strspn(&file.line[file.position], " \t\n\v\f\r");
        if (file.position < file.line.size() && file.line[file.position] != '#') return true;
    } while (nextLine(file));
    return false;
}

// Declaration: double name(3,2)

static bool readCount(const char*& next, const char* end, int& count) {
    while (next < end && isSpace(*next)) next++;
    const auto [stop, error] = std::from_chars(next, end, count);
    // from_chars leaves count unset when the number is too large, so 99999999999 becomes INT_MAX.
    // The sign must be looked at before next moves on.
    if (error == std::errc::result_out_of_range) count = *next == '-' ? INT_MIN : INT_MAX;
    next = stop;
    return error != std::errc::invalid_argument;
}

static bool setType(AmatMatrix& matrix, const std::string& word) {
    if (word == "int")
        matrix.data = std::vector<int>();
    else if (word == "float")
        matrix.data = std::vector<float>();
    else if (word == "double")
        matrix.data = std::vector<double>();
    else if (word == "char")
        matrix.data = std::vector<std::string_view>();
    else
        return false;
    return true;
}

static bool scanDeclaration(const std::string& text, AmatMatrix& matrix) {
    // In "double name(3,2)" wordEnd is 6, name 7 and nameEnd 11. A search that fails gives npos
    // and so do those starting from it, hence the test of nameEnd covers a missing word too.
    const size_t wordEnd = text.find_first_of(" \t"), name = text.find_first_not_of(" \t", wordEnd);
    const size_t nameEnd = text.find_first_of("( \t", name);
    if (nameEnd == std::string::npos || nameEnd == name || text[nameEnd] != '(') return false;
    matrix.name = text.substr(name, nameEnd - name);

    const char *next = &text[nameEnd + 1], *end = text.data() + text.size();
    const auto follows = [&](char c) {
        while (next < end && isSpace(*next)) next++;
        return next < end && *next++ == c;
    };
    // The order counts, since each step moves next on for the following one. What stands behind
    // the ')' is not looked at.
    return setType(matrix, text.substr(0, wordEnd)) && readCount(next, end, matrix.nrow) && follows(',') &&
           readCount(next, end, matrix.ncol) && follows(')');
}

int readTextHeader(AmatGetFile& file) {
    if (!nextWord(file)) {
        // nextWord fails at the end of the file as well as on a read error; only the stream tells
        // them apart.
        const bool failed = std::ferror(file.stream.get());
        return headerUnreadable(file, failed ? 4 : 3);
    }
    AmatMatrix header;
    const std::string declaration = file.line.substr(file.position);
    if (!scanDeclaration(declaration, header))
        return amatFailed(
            4, clocSprintf("Error scanning the following declaration on file \"%.400s\":\n%.400s\n"
                           "Expected is: <type> <name> (<row_dimension>, <column_dimension>)\nwhere "
                           "<type> is \"integer\", \"real\", \"double\" or \"char\" and\n<name> is the "
                           "name of the matrix.\n",
                           file.path.c_str(), declaration.c_str()));
    // The rest of the declaration line is skipped, so data starts on the next line.
    file.position = file.line.size();
    file.ahead = std::move(header);
    return 0;
}

// Data

static bool readNumber(AmatGetFile& file, double& value) {
    const char *next = &file.line[file.position], *end = file.line.data() + file.line.size();
    // from_chars takes no leading plus. "+5" is read as 5, while "+-5" stays as it is and is
    // refused.
    if (*next == '+' && next + 1 < end && next[1] != '-') next++;
    auto [stop, error] = std::from_chars(next, end, value);
    // value is unset in this case, but stop already lies behind the number, so the position comes
    // out right.
    if (error == std::errc::result_out_of_range) {
        // Too large or too small for a double: infinity or zero.
        const CLocale point;
        value = std::strtod(next, nullptr);
        error = {};
    }
    // The rest is left for the next call: "3abc" gives 3, and abc is the next word.
    file.position = stop - file.line.data();
    return error == std::errc();
}

// A number that somebody mistyped is hard to find among thousands.
static int notANumber(const AmatGetFile& file, const AmatMatrix& matrix) {
    // Has to come first, as the line is appended to the message it leaves.
    const int result = numbersUnreadable(file, matrix);
    amatMessageBuffer() += clocSprintf("Line %d: %.100s\n", file.lineNumber, file.line.c_str());
    return result;
}

template <class T>
static int readValues(AmatGetFile& file, const AmatMatrix& matrix, std::vector<T>& values) {
    // A number takes at least one character of the file, hence 1 byte.
    if (const int result = makeRoom(file, matrix, values, 1)) return result;
    for (int i = 0; i < matrix.nrow; i++)
        for (int k = 0; k < matrix.ncol; k++) {
            double value;
            if (!nextWord(file)) return headerUnreadable(file, 4);
            if (!readNumber(file, value)) return notANumber(file, matrix);
            // The file goes row by row, memory column by column: 1 2 3 4 5 6 for a 2 x 3 matrix is
            // kept as 1 4 2 5 3 6.
            values[i + size_t(k) * matrix.nrow] = converted<T>(value);
        }
    return 0;
}

static void removeEscapes(std::string& line) {
    if (line.find('\\') == std::string::npos) return;
    std::string row;
    for (size_t j = 0; j < line.size(); j++) {
        const char next = j + 1 < line.size() ? line[j + 1] : '\0';
        if (line[j] != '\\' || (next != 'n' && next != '\\'))
            row += line[j];
        else {
            row += next == 'n' ? '\n' : '\\';
            j++;
        }
    }
    line = row;
}

static int readValues(AmatGetFile& file, AmatMatrix& matrix, std::vector<std::string_view>& rows) {
    // Without this test a wrong row count in the header could reserve huge storage; the loop
    // itself stops at the end of the file.
    if (fileHolds(file, matrix.nrow, 1)) rows.reserve(matrix.nrow);
    for (int i = 0; i < matrix.nrow; i++) {
        // Takes the line as it is, so '#' and blanks belong to the text.
        if (!nextLine(file)) return textUnreadable(file, matrix);
        removeEscapes(file.line);
        rows.push_back(matrix.texts.keep(file.line));
    }
    // Otherwise the next header would be sought in the last text row.
    file.position = file.line.size();
    return 0;
}
static int readValues(AmatGetFile&, const AmatMatrix&, std::monostate) { return 0; }

int readTextData(AmatGetFile& file, AmatMatrix& matrix) {
    return std::visit([&](auto& values) { return readValues(file, matrix, values); }, matrix.data);
}
