/*
 * Makes empty trajectories and reads names, end points and rows of points from filled ones. Single
 * values go through element(), which hides whether a matrix holds float or double. The row
 * functions share one template that uses dataInfo to find the matrix, column and sign of a signal;
 * they report a wrong argument through amatFailed() and return its result.
 */
#include "trajectory/trajectory.h"
#include "messages/text_format.h"
#include <cstdlib>

std::unique_ptr<Atrajectory> atrajNew(int nData, MatrixType storage) {
    if (nData < 0) {
        amatFailed(1, clocSprintf("Input argument %.400s=%d of function %.400s must be >= 0.\n", "nData",
                                  nData, "atrajNew"));
        return nullptr;
    }
    auto traj = std::make_unique<Atrajectory>();
    traj->name = {"name", 0, 0, std::vector<std::string_view>()};
    traj->descriptions = {"description", 0, 0, std::vector<std::string_view>()};
    // The vector type chosen here fixes what the matrix holds: getRow() takes the data with
    // std::get, which throws if they are not int.
    traj->dataInfo = {"dataInfo", 0, 4, std::vector<int>()};
    for (const std::string& name : amatTextGen("data_", nData)) {
        AmatMatrix& matrix = traj->data.emplace_back();
        matrix.name = name;
        if (storage == MatrixType::realMatrix)
            matrix.data = std::vector<float>();
        else
            matrix.data = std::vector<double>();
    }
    return traj;
}

// Signals

int atrajSignalCount(const Atrajectory& traj) { return traj.name.nrow; }

// A row out of range or a matrix without text gives an empty string, so signals can do without
// descriptions.
static std::string textRow(const AmatMatrix& matrix, int row) {
    const auto* rows = std::get_if<std::vector<std::string_view>>(&matrix.data);
    return std::string(rows && row >= 0 && row < int(rows->size()) ? (*rows)[row] : "");
}
std::string atrajSignalName(const Atrajectory& traj, int signal) { return textRow(traj.name, signal); }
std::string atrajSignalDescription(const Atrajectory& traj, int signal) {
    return textRow(traj.descriptions, signal);
}

// Points

static double element(const AmatMatrix& matrix, int row, int column) {
    // Values lie column by column: row 2 of column 1 in a matrix of 5 rows is at 2 + 1 * 5 = 7.
    // The caller has to keep both in range.
    const size_t at = row + size_t(column) * matrix.nrow;
    if (const auto* values = std::get_if<std::vector<float>>(&matrix.data)) return (*values)[at];
    if (const auto* values = std::get_if<std::vector<double>>(&matrix.data)) return (*values)[at];
    return 0;
}

int atrajRowCount(const Atrajectory& traj) {
    const size_t nData = traj.data.size();
    if (nData == 1 || nData == 2) return traj.data.back().nrow;
    return amatFailed(
        -1, clocSprintf("Function atrajGetRow requires traj.nData=1 or 2 and not =%d.\n", int(nData)));
}

double atrajFirstAbscissa(const Atrajectory& traj) {
    // The first matrix that has rows decides, even when a later one starts earlier.
    for (const AmatMatrix& matrix : traj.data)
        if (matrix.nrow > 0) return element(matrix, 0, 0);
    return 0;
}
double atrajLastAbscissa(const Atrajectory& traj) {
    for (const AmatMatrix& matrix : traj.data)
        if (matrix.nrow > 0) return element(matrix, matrix.nrow - 1, 0);
    return 0;
}

template <class T> static int getRow(const Atrajectory& traj, int irow, T* values, int first, int last) {
    const int nrow = atrajRowCount(traj), count = atrajSignalCount(traj);
    if (nrow < 0) return 1;
    // An empty range, first equal to last, is accepted and writes nothing.
    if (last < first)
        return amatFailed(
            1, clocSprintf("Index to atrajGetRow{D,R}sub %d..%d is must be increasing.\n", first, last));
    if (first < 0 || last > count)
        return amatFailed(1, clocSprintf("Index to atrajGetRow{D,R}sub %d..%d is not in range 0..%d.\n",
                                         first, last, count));
    if (irow < 0 || irow >= nrow)
        return amatFailed(1, clocSprintf("irow=%d of atrajGetRow is not in range 0..%d.\n", irow, nrow));

    const std::vector<int>& info = std::get<std::vector<int>>(traj.dataInfo.data);
    for (int s = first; s < last; s++) {
        // Column 2 of dataInfo starts after count entries, so dataInfo needs a row for every name.
        const int column = s == 0 ? 1 : info[s + size_t(count)];    // the first signal is the abscissa
        // A constant has its value in row 0 of the first matrix, whatever irow is.
        const bool isConstant = s > 0 && traj.data.size() == 2 && info[s] == 1;
        const AmatMatrix& matrix = isConstant ? traj.data.front() : traj.data.back();
        // Column -3 reads the third column, index 2, and changes the sign.
        const double value = element(matrix, isConstant ? 0 : irow, std::abs(column) - 1);
        *values++ = T(column < 0 ? -value : value);
    }
    return 0;
}
int atrajGetRowDsub(const Atrajectory& traj, int irow, double* values, int first, int last) {
    return getRow(traj, irow, values, first, last);
}
int atrajGetRowRsub(const Atrajectory& traj, int irow, float* values, int first, int last) {
    return getRow(traj, irow, values, first, last);
}
// values needs room for atrajSignalCount() numbers.
int atrajGetRowD(const Atrajectory& traj, int irow, double* values) {
    return getRow(traj, irow, values, 0, atrajSignalCount(traj));
}
int atrajGetRowR(const Atrajectory& traj, int irow, float* values) {
    return getRow(traj, irow, values, 0, atrajSignalCount(traj));
}
