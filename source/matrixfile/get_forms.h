#pragma once
#include "matrixfile/get.h"
#include <algorithm>
#include <climits>
#include <cmath>

// The two forms of a matrix file. Headers are read into file.ahead and file.aheadPrecision; data into a
// matrix that has its name, size and type already. Results as those of amatGetNext.

int readTextHeader(AmatGetFile& file);
int readTextData(AmatGetFile& file, AmatMatrix& matrix);

int readBinaryHeader(AmatGetFile& file);
int readBinaryData(AmatGetFile& file, AmatMatrix& matrix, MatrixType stored, int precision);

// Messages
int headerUnreadable(const AmatGetFile& file, int result);
int numbersUnreadable(const AmatGetFile& file, const AmatMatrix& matrix);
int textUnreadable(const AmatGetFile& file, const AmatMatrix& matrix);
int noStorage(const AmatGetFile& file, const AmatMatrix& matrix);
std::string endOrError(const AmatGetFile& file);    // why nothing more could be read

// Whether a file still holds so many elements; a header can claim anything.
bool fileHolds(const AmatGetFile& file, long long count, int bytes);

// Room for the numbers of a matrix, each of which takes some bytes of the file.
template <class T>
int makeRoom(const AmatGetFile& file, const AmatMatrix& matrix, std::vector<T>& values, int bytes) {
    const long long count = (long long)matrix.nrow * matrix.ncol;
    if (!fileHolds(file, count, bytes)) return numbersUnreadable(file, matrix);
    try {
        values.resize(count);
    } catch (const std::exception&) {
        return noStorage(file, matrix);
    }
    return 0;
}

// Whole numbers are cut towards zero, and to what an int can hold.
template <class T> T converted(double value) { return T(value); }
template <> inline int converted(double value) {
    return std::isnan(value) ? 0 : int(std::clamp<double>(value, INT_MIN, INT_MAX));
}
