#pragma once
#include <string>
#include <variant>
#include <vector>

enum class MatrixType { voidMatrix, integerMatrix, realMatrix, doubleMatrix, charMatrix };

// A named matrix. Its type is the alternative that the data hold; numbers lie column by column.
struct AmatMatrix {
    std::string name;
    int nrow = 0,
        ncol = 0;    // charMatrix: ncol is the longest row. In a request: 0 any, n exactly, -n at most
    std::variant<std::monostate, std::vector<int>, std::vector<float>, std::vector<double>,
                 std::vector<std::string>>
        data;

    MatrixType type() const { return MatrixType(data.index()); }
};

// The text of the last failure, until the next one.
std::string& amatMessageBuffer();
int amatFailed(int result, std::string text);    // leaves the text there and returns the result

AmatMatrix amatTextMatrix(const std::string& name, std::vector<std::string> rows);
int amatLongestRow(const std::vector<std::string>& rows);
std::vector<std::string> amatTextGen(const std::string& prefix, int count);    // prefix1 to prefixN
std::vector<double> amatToDouble(const AmatMatrix& matrix);                    // whatever numbers it holds
