/*
 * Reads a named matrix of numbers from a text file, or tells whether the file has a header for it.
 * Both entry points open a TextFile, check its first line and go forward line by line to the
 * header; the reader then goes on to the values. These steps share the stream position and line
 * number in the TextFile, so their order is fixed. Code behind a call of modelError relies on it
 * not returning.
 */
#include "tables/table_text.h"
#include "dsmodel/model_error.h"
#include "matrixop/external_utilities.h"
#include "platform/c_locale.h"
#include <charconv>
#include <filesystem>
#include <fstream>
#include <limits>

// Lines and words

namespace {

struct TextFile {
    // Must stand before stream, which is opened from it: members are initialised in the order of
    // their declaration.
    std::string name;
    std::ifstream stream{name};
    std::string line = {};
    size_t number = 0;    // of this line

    bool nextLine() {
        number++;
        return bool(std::getline(stream, line));
    }
};

// Brackets and commas separate too, so double t(3,2) gives the words double, t, 3 and 2.
bool separatesHeader(char c) {
    return c == ' ' || c == '\t' || c == '\r' || c == '(' || c == ')' || c == ',';
}
bool separatesValues(char c) { return c == ' ' || c == '\t' || c == '\r' || c == ',' || c == ';'; }

// Takes the next word off a line; an empty one at its end.
std::string_view nextWord(std::string_view& line, bool separates(char)) {
    size_t begin = 0;
    while (begin < line.size() && separates(line[begin])) begin++;
    size_t end = begin;
    while (end < line.size() && !separates(line[end])) end++;
    const std::string_view word = line.substr(begin, end - begin);
    // The separator behind the word stays and is skipped by the next call.
    line.remove_prefix(end);
    return word;
}

}    // namespace

static void readFirstLine(TextFile& file) {
    if (!file.nextLine())
        modelError("Error reading first line from file \"" + file.name + "\": End-Of-File reached.\n");
    std::string found = file.line;
    if (found.starts_with("\xEF\xBB\xBF")) found.erase(0, 3);
    if (found.ends_with('\r')) found.pop_back();
    if (found.starts_with("#1")) return;
    modelError("Error reading format and version information in first line of file \"" + file.name +
               "\": \"#1\" expected" +
               (found.empty() ? ".\n" : ", but \"" + found.substr(0, 2) + "\" found.\n"));
}

// Headers

static bool readSize(std::string_view word, size_t& size) {
    const char* const end = word.data() + word.size();
    // No sign is accepted, and stop == end demands the whole word: 3x fails, as do an empty word
    // and a number too large for size_t.
    const auto [stop, error] = std::from_chars(word.data(), end, size);
    return error == std::errc() && stop == end;
}

// Whether the line is a header of the table; the rest begins with the sizes then.
static bool isHeader(const std::string& line, const std::string& tableName, std::string_view& rest) {
    rest = line;
    const std::string_view type = nextWord(rest, separatesHeader);
    return (type == "double" || type == "float") && nextWord(rest, separatesHeader) == tableName;
}

static bool findTable(TextFile& file, const std::string& tableName, TableFileMatrix& table) {
    while (file.nextLine()) {
        std::string_view rest;
        // A header whose sizes cannot be read is passed over and the search goes on.
        if (isHeader(file.line, tableName, rest) && readSize(nextWord(rest, separatesHeader), table.nRow) &&
            readSize(nextWord(rest, separatesHeader), table.nCol))
            return true;
    }
    return false;
}

bool tableExistsText(const std::string& tableName, const std::string& fileName) {
    TextFile file{fileName};
    if (!file.stream) {
        ModelicaFormatMessage("Not possible to open file \"%s\": No such file or directory\n",
                              fileName.c_str());
        return false;
    }
    readFirstLine(file);
    std::string_view rest;
    while (file.nextLine())
        if (isHeader(file.line, tableName, rest)) return true;
    return false;
}

// Values

static bool readNumber(std::string_view word, double& value) {
    const char* const end = word.data() + word.size();
    const auto [stop, error] = std::from_chars(word.data(), end, value);
    if (error == std::errc() && stop == end) return true;
    // A plus sign, hexadecimal digits, or nothing that a double can hold
    const CLocale point;
    // strtod needs a terminated string. It takes +5, and it turns 1e999, which from_chars rejects
    // as out of range, into infinity.
    const std::string text(word);
    char* rest;
    value = std::strtod(text.c_str(), &rest);
    // An empty word would pass here, so both callers rule it out before.
    return rest == text.c_str() + text.size();
}

bool textIsNumber(std::string_view token) {
    double value;
    // The character filter keeps out nan, inf and hexadecimal numbers, which readNumber alone
    // would take.
    return !token.empty() && token.find_first_not_of("+-.0123456789eE") == std::string_view::npos &&
           readNumber(token, value);
}

// The words for messages: t(3,2)" from file "t.txt"
static std::string describe(const TextFile& file, const std::string& tableName,
                            const TableFileMatrix& table) {
    return "\"" + tableName + "(" + std::to_string(table.nRow) + "," + std::to_string(table.nCol) +
           ")\" from file \"" + file.name + "\"";
}
static std::string sizesDoNotMatch(const TextFile& file, const std::string& description) {
    return "The table dimensions of matrix " + description + " do not match the actual table size (line " +
           std::to_string(file.number) + ").\n";
}

// Warns if more values follow on the lines behind a table.
static void checkBehindTable(TextFile& file, const std::string& description) {
    while (file.nextLine()) {
        std::string_view rest = file.line;
        const std::string_view word = nextWord(rest, separatesValues);
        // The first line with other content decides: a number brings the warning, while a word
        // such as the double of the next header ends the check quietly.
        if (word.empty() || word.starts_with('#')) continue;
        if (textIsNumber(word)) ModelicaMessage(sizesDoNotMatch(file, description).c_str());
        return;
    }
}

static void readValues(TextFile& file, const std::string& tableName, TableFileMatrix& table) {
    const std::string description = describe(file, tableName, table);
    // Divides instead of multiplying, as the product could overflow before it is compared. nCol is
    // tested first because it is a divisor.
    if (table.nCol && table.nRow > std::numeric_limits<ptrdiff_t>::max() / sizeof(double) / table.nCol)
        modelError("Memory allocation error\n");
    const size_t count = table.nRow * table.nCol;
    // The file may be shorter than its header says.
    std::error_code unknown;
    // Values need a separator between them, so 5 bytes such as 1 2 3 hold at most 5 / 2 + 1 = 3 of
    // them. A huge size in the header thus reserves no more than the file could fill.
    const auto size = std::filesystem::file_size(file.name, unknown);
    if (!unknown) table.values.reserve(std::min<size_t>(count, size / 2 + 1));

    // Whether the last line read ended in a comment; if so, the lines behind the table are not
    // checked.
    bool commentBehind = false;
    while (table.values.size() < count) {
        if (!file.nextLine())
            modelError("End-of-file reached when reading numeric data of matrix " + description + "\n");
        std::string_view rest = file.line;
        for (std::string_view word; !(word = nextWord(rest, separatesValues)).empty();) {
            if ((commentBehind = word.starts_with('#'))) break;
            double value;
            const bool isFull = table.values.size() == count;
            if (isFull && textIsNumber(word)) modelError(sizesDoNotMatch(file, description));
            if (isFull || !readNumber(word, value))
                modelError("Error in line " + std::to_string(file.number) +
                           " when reading numeric data of matrix " + description + "\n");
            table.values.push_back(value);
        }
    }
    if (!commentBehind) checkBehindTable(file, description);
}

TableFileMatrix tableFileReadText(const std::string& fileName, const std::string& tableName) {
    TextFile file{fileName};
    if (!file.stream)
        modelError("Not possible to open file \"" + fileName + "\": No such file or directory\n");
    readFirstLine(file);
    TableFileMatrix table;
    if (!findTable(file, tableName, table))
        modelError("Table matrix \"" + tableName + "\" not found on file \"" + fileName + "\".\n");
    readValues(file, tableName, table);
    return table;
}
