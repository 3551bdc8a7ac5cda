/*
 * Turns matrices into text. writeTextMatrix writes the comment, a header such as "double x(2,3)",
 * one entry per row and an empty line, collecting them in a string that goes to the stream in
 * large pieces. Before the rows, integerWidths looks through the values to find columns that can
 * be written short, and the overloads of appendRow use these widths. appendGrowingRow is apart
 * from this: it can't know later rows, so it writes numbers in scientific form throughout.
 */
#include "matrixfile/text_matrix.h"
#include "matrixfile/number_text.h"
#include <algorithm>
#include <cmath>
#include <limits>

// Indexed by data.index(), so the order must follow the alternatives of the variant in AmatMatrix.
static const char* const typeWords[] = {"", "int", "float", "double", "char"};

// Numbers of a row that stand on one line, and what the next line begins with.
const int integersPerLine = 7, floatsPerLine = 5, doublesPerLine = 3;
const char* const continuation = "\n    ";

static void appendEscaped(std::string& text, std::string_view row) {
    // Most texts need no change and are copied at once. Otherwise a line break becomes \n and a
    // backslash is doubled, so that a row stays on one line and can be told apart from an escaped
    // one.
    if (row.find('\n') == std::string::npos && row.find('\\') == std::string::npos) {
        text += row;
        return;
    }
    for (char c : row) {
        if (c == '\n')
            text += "\\n";
        else if (c == '\\')
            text += "\\\\";
        else
            text += c;
    }
}

static void appendRowName(std::string& text, std::string_view name, int pad) {
    if (pad <= 0) {
        text += name;
        return;
    }
    // Counted from the end of the row's values, not from the start of the line: pad 1 puts "#"
    // directly behind them.
    text.append(pad - 1, ' ');
    text += "# ";
    appendEscaped(text, name);
}

// Whole numbers up to 100000 stand without fraction and exponent, in the room of the other numbers.
static void appendNumber(std::string& text, double value, int width, int precision) {
    // Both forms take width + 1 places. With width 14 a whole number has 8 places and 7 blanks
    // behind, the other form a blank and 14. NaN fails the comparison and goes the scientific way.
    if (std::abs(value) <= 100'000 && value == std::trunc(value)) {
        appendInteger(text, (long long)value, 8, width - 7);
    } else {
        text += ' ';
        appendScientific(text, value, width, precision);
    }
}

template <class T> static double clamped(T value) {
    const T largest = std::numeric_limits<T>::max();
    // Infinity becomes the largest finite number of T with its sign; NaN stays NaN.
    return std::isnan(value) ? value : std::clamp(value, -largest, largest);
}

// Widths of the columns that are written as whole numbers; 0 for the others.

static std::vector<int> integerWidths(const AmatMatrix&, const std::vector<int>& values) {
    unsigned long long largest = 0;
    int sign = 0;
    for (int value : values) {
        // Widened before std::abs, because the smallest int has no positive counterpart in int.
        largest = std::max<unsigned long long>(largest, std::abs((long long)value));
        if (value < 0) sign = 1;
    }
    // One width serves the whole matrix: -12 and 345 give 3 digits and a sign, so 4. appendRow
    // adds one for the blank between numbers.
    return {digitCount(largest) + sign};
}
static std::vector<int> integerWidths(const AmatMatrix& matrix, const std::vector<double>& values) {
    std::vector<int> widths(matrix.ncol);
    for (int k = 0; k < matrix.ncol; k++) {
        const auto column = values.begin() + size_t(k) * matrix.nrow, end = column + matrix.nrow;
        // A single fraction, NaN or value of 1e7 and more leaves the width at 0, which sends the
        // column to appendNumber.
        if (!std::all_of(column, end, [](double x) { return std::abs(x) < 1e7 && x == std::trunc(x); }))
            continue;
        double largest = 0;
        for (auto x = column; x != end; x++) largest = std::max(largest, std::abs(*x));
        // The place for a sign is there even without negative values: 1, 250 and 30 give 4.
        widths[k] = digitCount((unsigned long long)largest) + 1;
    }
    return widths;
}
static std::vector<int> integerWidths(const AmatMatrix&, const auto&) { return {}; }

static void appendRow(std::string& text, const AmatMatrix& matrix, const std::vector<int>& values, int row,
                      const std::vector<int>& widths) {
    for (int k = 0; k < matrix.ncol; k++) {
        if (k > 0 && k % integersPerLine == 0) text += continuation;
        // Numbers lie column by column, so the neighbour in a row is nrow elements further on.
        appendInteger(text, values[row + size_t(k) * matrix.nrow], widths[0] + 1);
    }
}
static void appendRow(std::string& text, const AmatMatrix& matrix, const std::vector<float>& values, int row,
                      const std::vector<int>&) {
    for (int k = 0; k < matrix.ncol; k++) {
        if (k > 0 && k % floatsPerLine == 0) text += continuation;
        appendNumber(text, clamped(values[row + size_t(k) * matrix.nrow]), 14, 7);
    }
}
static void appendRow(std::string& text, const AmatMatrix& matrix, const std::vector<double>& values, int row,
                      const std::vector<int>& widths) {
    size_t lineStart = text.size();
    for (int k = 0; k < matrix.ncol; k++) {
        // Lines are broken by length, as columns differ in width. Numbers of 24 places come three
        // to a line (72 > 70). Checked before a number is added, so a row doesn't end with an
        // empty line.
        if (text.size() - lineStart > 70) {
            text += '\n';
            lineStart = text.size();
        }
        const double value = values[row + size_t(k) * matrix.nrow];
        if (widths[k] > 0)
            appendInteger(text, (long long)value, widths[k] + 1);
        else
            appendNumber(text, clamped(value), 23, 16);
    }
}
static void appendRow(std::string& text, const AmatMatrix&, const std::vector<std::string_view>& rows,
                      int row, const std::vector<int>&) {
    if (size_t(row) < rows.size()) appendEscaped(text, rows[row]);
}
static void appendRow(std::string&, const AmatMatrix&, std::monostate, int, const std::vector<int>&) {}

static bool write(std::FILE* stream, std::string& text) {
    const bool written = std::fwrite(text.data(), 1, text.size(), stream) == text.size();
    // Cleared even after a failure; the caller then gives up and doesn't need the text.
    text.clear();
    return written;
}

bool writeTextMatrix(std::FILE* stream, const AmatMatrix& matrix, std::string_view comment,
                     const std::vector<std::string_view>& rowNames, int pad) {
    std::string text(comment);
    if (!comment.empty()) text += '\n';
    text += std::string(typeWords[matrix.data.index()]) + ' ' + matrix.name;
    text += '(' + std::to_string(matrix.nrow) + ',' + std::to_string(matrix.ncol) + ")\n";

    // Behind the rows of a text a comment would belong to them.
    const size_t named = matrix.type() == MatrixType::charMatrix ? 0 : rowNames.size();
    const auto writeRows = [&](const auto& values) {
        const std::vector<int> widths = integerWidths(matrix, values);
        for (int i = 0; i < matrix.nrow; i++) {
            appendRow(text, matrix, values, i, widths);
            if (size_t(i) < named) appendRowName(text, rowNames[i], pad);
            text += '\n';
            // Keeps memory small for large matrices; a failed write ends the loop at once with
            // errno as it was left.
            if (text.size() > 65'536 && !write(stream, text)) return false;
        }
        return true;
    };
    if (!std::visit(writeRows, matrix.data)) return false;
    text += '\n';
    return write(stream, text);
}

template <class T>
static void appendRow(std::string& text, const T* row, int ncol, int perLine, int width, int precision) {
    for (int k = 0; k < ncol; k++) {
        if (k > 0 && k % perLine == 0) text += continuation;
        text += ' ';
        appendScientific(text, row[k], width, precision);
    }
    text += '\n';
}
void appendGrowingRow(std::string& text, const float* row, int ncol) {
    appendRow(text, row, ncol, floatsPerLine, 14, 7);
}
void appendGrowingRow(std::string& text, const double* row, int ncol) {
    appendRow(text, row, ncol, doublesPerLine, 23, 16);
}
