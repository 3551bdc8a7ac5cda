/*
 * Builds text matrices, turns the data of a matrix into doubles and holds the message of the last
 * failure. The message is one string for the whole process, and amatFailed overwrites it. Rows are
 * views: with amatTextView the caller keeps their characters alive, while amatTextMatrix puts them
 * into a TextMemory that travels with the matrix.
 */
#include "matrixfile/matrix.h"
#include <algorithm>

std::string& amatMessageBuffer() {
    static std::string text = "No message.";
    return text;
}

int amatFailed(int result, std::string text) {
    amatMessageBuffer() = std::move(text);
    return result;
}

int amatLongestRow(const std::vector<std::string_view>& rows) {
    size_t longest = 0;
    for (const std::string_view row : rows) longest = std::max(longest, row.size());
    return int(longest);
}

AmatMatrix amatTextMatrix(const std::string& name, const std::vector<std::string>& rows) {
    TextMemory texts;
    AmatMatrix matrix = amatTextView(name, texts.keepAll(rows));
    matrix.texts = texts;
    return matrix;
}
AmatMatrix amatTextView(const std::string& name, std::vector<std::string_view> rows) {
    const int nrow = int(rows.size()), ncol = amatLongestRow(rows);
    return {name, nrow, ncol, std::move(rows)};
}

std::vector<std::string> amatTextGen(const std::string& prefix, int count) {
    std::vector<std::string> texts;
    for (int i = 1; i <= count; i++) texts.push_back(prefix + std::to_string(i));
    return texts;
}

template <class T> static std::vector<double> doubles(const std::vector<T>& values) {
    return {values.begin(), values.end()};
}
// Chosen over the template for doubles that may be changed. Without std::move the list would be
// copied; amatToDouble can give it away because it holds its matrix by value.
static std::vector<double> doubles(std::vector<double>& values) { return std::move(values); }
static std::vector<double> doubles(const std::vector<std::string_view>&) { return {}; }
static std::vector<double> doubles(std::monostate) { return {}; }

std::vector<double> amatToDouble(AmatMatrix matrix) {
    return std::visit([](auto& values) { return doubles(values); }, matrix.data);
}
