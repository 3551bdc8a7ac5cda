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

int amatLongestRow(const std::vector<std::string>& rows) {
    size_t longest = 0;
    for (const std::string& row : rows) longest = std::max(longest, row.size());
    return int(longest);
}

AmatMatrix amatTextMatrix(const std::string& name, std::vector<std::string> rows) {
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
static std::vector<double> doubles(const std::vector<std::string>&) { return {}; }
static std::vector<double> doubles(std::monostate) { return {}; }

std::vector<double> amatToDouble(const AmatMatrix& matrix) {
    return std::visit([](const auto& values) { return doubles(values); }, matrix.data);
}
