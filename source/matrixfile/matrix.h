#pragma once
#include "text_memory.h"
#include <string>
#include <variant>
#include <vector>

enum class MatrixType { voidMatrix, integerMatrix, realMatrix, doubleMatrix, charMatrix };

// Nothing. Its destructor counts: a variant of parts that are all quick to move takes a copy that has run out
// of memory for a whole one, and destroys what is not there.
struct NoData : std::monostate {
    ~NoData() {}
};

// A named matrix. Its type is the alternative that the data hold; numbers lie column by column.
struct AmatMatrix {
    std::string name;
    int nrow = 0,
        ncol = 0;    // charMatrix: ncol is the longest row. In a request: 0 any, n exactly, -n at most
    std::variant<NoData, std::vector<int>, std::vector<float>, std::vector<double>,
                 std::vector<std::string_view>>
        data;
    TextMemory texts = {};    // for the rows of a charMatrix that don't live elsewhere

    MatrixType type() const { return MatrixType(data.index()); }
};

// The text of the last failure, until the next one.
std::string& amatMessageBuffer();
int amatFailed(int result, std::string text);    // leaves the text there and returns the result

AmatMatrix amatTextMatrix(const std::string& name, const std::vector<std::string>& rows);
AmatMatrix amatTextView(const std::string& name,
                        std::vector<std::string_view> rows);    // these live elsewhere
int amatLongestRow(const std::vector<std::string_view>& rows);
std::vector<std::string> amatTextGen(const std::string& prefix, int count);    // prefix1 to prefixN
std::vector<double> amatToDouble(AmatMatrix matrix);                           // whatever numbers it holds
