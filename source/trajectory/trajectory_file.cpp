/*
 * Reads a trajectory from a file and writes one out, whole or with one matrix left open to grow by
 * rows. atrajRead() picks a reader for version 1.1, version 1.0 or a single plain matrix, and all
 * three fill the same structure. The checks follow what later steps depend on: dataInfo has to be
 * valid before it tells how many data matrices to read, and these must be loaded before column
 * numbers can be checked. putTrajectory() closes the file itself unless a matrix is to grow; then
 * atrajPutClose() ends the writing.
 */
#include "matrixfile/get.h"
#include "messages/text_format.h"
#include "trajectory/trajectory.h"
#include <algorithm>
#include <cstdlib>

// Reading. Results of the steps: 0, or another number with the reason in amatMessageBuffer().

// "Error when reading matrix "name(2,3)" from file "path",\nbecause "
static std::string unreadable(const AmatMatrix& matrix, const AmatGetFile& file) {
    return clocSprintf("Error when reading matrix \"%.400s(%d,%d)\" from file \"%.400s\",\nbecause ",
                       matrix.name.c_str(), matrix.nrow, matrix.ncol, file.path.c_str());
}

static void setStorage(AmatMatrix& matrix, MatrixType storage) {
    const std::vector<double> values = amatToDouble(matrix);
    if (storage == MatrixType::realMatrix)
        matrix.data = std::vector<float>(values.begin(), values.end());
    else
        matrix.data = values;
}

// Reads a matrix whose first column is the abscissa. Equal neighbours are allowed: they are events.
static int readData(AmatGetFile& file, AmatMatrix& matrix, MatrixType storage) {
    setStorage(matrix, storage);
    const int result = amatGetNext(file, matrix);
    if (result > 1) return result;
    // Reading can leave another type in the matrix than the one set before it, so the type is
    // checked again.
    if (matrix.type() != storage) setStorage(matrix, storage);

    // The first nrow values are the first column, as values lie column by column.
    const std::vector<double> values = amatToDouble(matrix);
    for (int i = 0; i < matrix.nrow; i++) {
        const int before = std::max(i - 1, 0);
        // Row 0 is compared with itself. As the test is >=, a NaN fails it and is refused, even in
        // the first row.
        if (values[i] >= values[before]) continue;
        return amatFailed(2, unreadable(matrix, file) +
                                 clocSprintf("its first column decreases:\nrow %d = %g, row %d = %g\n",
                                             before + 1, values[before], i + 1, values[i]));
    }
    return result;
}

// Has to come before matrix numbers are used as indices: it makes sure that they start from 1,
// apart from the abscissa's, which may be 0.
static int checkInfo(const AmatGetFile& file, const Atrajectory& traj) {
    const AmatMatrix& info = traj.dataInfo;
    // The four columns follow one another: with 3 rows, the interpolation methods are at 6 to 8
    // and the extrapolation methods at 9 to 11.
    const int* columns = std::get<std::vector<int>>(info.data).data();
    const int nrow = info.nrow, interpolations = 4, extrapolations = 1;
    for (int i = 0; i < nrow; i++) {
        const int matrix = columns[i], interpolation = columns[i + 2 * nrow],
                  extrapolation = columns[i + 3 * nrow];
        if (matrix < (i == 0 ? 0 : 1))
            return amatFailed(1, unreadable(info, file) +
                                     clocSprintf("element (%d,1) = %d, is not valid.\n", i + 1, matrix));
        if (interpolation < 0 || interpolation > interpolations)
            return amatFailed(
                1, unreadable(info, file) +
                       clocSprintf("element dataInfo(%d,3) = %d (= interpolation method)\nmust be in the "
                                   "range 0..%d.\n",
                                   i + 1, interpolation, interpolations));
        if (extrapolation < -1 || extrapolation > extrapolations)
            return amatFailed(
                1, unreadable(info, file) +
                       clocSprintf("element dataInfo(%d,4) = %d (= extrapolation method)\nhas to be in the "
                                   "range -1..%d.\n",
                                   i + 1, extrapolation, extrapolations));
    }
    return 0;
}

// Needs every data matrix loaded. j - 1 is then in range, as readCurrent() reads up to the
// greatest matrix number in dataInfo.
static int checkColumns(const AmatGetFile& file, const Atrajectory& traj) {
    const AmatMatrix& info = traj.dataInfo;
    const int* columns = std::get<std::vector<int>>(info.data).data();
    // Starts at the second row: the abscissa may have matrix 0, which has no place in traj.data.
    for (int i = 1; i < info.nrow; i++) {
        const int j = columns[i], column = columns[i + info.nrow];
        const AmatMatrix& data = traj.data[j - 1];
        // With 4 columns, -4 to -1 and 1 to 4 are accepted; 0 would name no column.
        if (column != 0 && column >= -data.ncol && column <= data.ncol) continue;
        return amatFailed(
            1,
            unreadable(info, file) +
                clocSprintf("element (%d,1:2) = [%d, %d] references a column of\nmatrix \"data_%d(%d,%d)\" "
                            "which is outside of the\nmatrix column range\n",
                            i + 1, j, column, j, data.nrow, data.ncol));
    }
    return 0;
}

static int sameRows(const AmatGetFile& file, const AmatMatrix& matrix, const AmatMatrix& name) {
    if (matrix.nrow == name.nrow) return 0;
    return amatFailed(
        1, unreadable(matrix, file) +
               clocSprintf("the number of rows is different to matrix \"name\" (= %d rows).\n", name.nrow));
}

static int readCurrent(AmatGetFile& file, Atrajectory& traj, MatrixType storage) {
    if (amatGetNext(file, traj.name) > 1) return 1;
    if (traj.name.nrow < 2)
        return amatFailed(
            1, clocSprintf("Error when reading a trajectory object from file \"%.400s\",\nbecause matrix "
                           "\"name\" does not have at least 2 rows.\n",
                           file.path.c_str()));
    if (amatGetNext(file, traj.descriptions) > 1) return 1;
    // Descriptions may be missing altogether, but not for some of the signals only.
    if (traj.descriptions.nrow > 0 && sameRows(file, traj.descriptions, traj.name)) return 1;
    if (amatGetNext(file, traj.dataInfo) || sameRows(file, traj.dataInfo, traj.name) || checkInfo(file, traj))
        return 1;

    // Matrices are made as the file brings them: dataInfo can name any number.
    const std::vector<int>& info = std::get<std::vector<int>>(traj.dataInfo.data);
    // Only the first column holds matrix numbers: 0, 1, 2, 2 gives two matrices. There are at
    // least 2 rows and the second has at least 1, so nData is never 0.
    const int nData = *std::max_element(info.begin(), info.begin() + traj.dataInfo.nrow);
    for (int j = 1; j <= nData; j++) {
        AmatMatrix& matrix = traj.data.emplace_back();
        matrix.name = "data_" + std::to_string(j);
        // Result 1 is accepted for all matrices but the last, which has to give 0.
        if (readData(file, matrix, storage) > (j < nData ? 1 : 0)) return 1;
    }
    return checkColumns(file, traj);
}

// A single matrix, its columns named or not.
static int readColumns(AmatGetFile& file, Atrajectory& traj, const std::string& matrixName,
                       MatrixType storage) {
    AmatMatrix& matrix = traj.data.emplace_back();
    matrix.name = matrixName;
    if (readData(file, matrix, storage)) return 1;
    if (matrix.ncol < 2)
        return amatFailed(
            1,
            clocSprintf("Error when reading numeric matrix \"%.400s(%d,%d)\" from file \"%.400s\",\nbecause "
                        "the matrix for a trajectory object must have at least\n2 columns.\n",
                        matrix.name.c_str(), matrix.nrow, matrix.ncol, file.path.c_str()));
    std::vector<int> info;
    // Builds dataInfo column by column. For 3 signals this gives 1,1,1, then twice 0,0,0, then
    // -1,-1,-1, and the next line turns the second group into 1,2,3: all in matrix 1, linear, and
    // not defined outside the data.
    for (int value : {1, 0, 0, -1}) info.insert(info.end(), matrix.ncol, value);
    for (int k = 0; k < matrix.ncol; k++) info[matrix.ncol + k] = k + 1;
    traj.dataInfo = {"dataInfo", matrix.ncol, 4, info};
    return 0;
}

static int readOld(AmatGetFile& file, Atrajectory& traj, MatrixType storage) {
    // Version 1.0 calls its matrices names and data. They are renamed after reading, so that the
    // trajectory looks like one of version 1.1.
    traj.name.name = "names";
    if (amatGetNext(file, traj.name) || readColumns(file, traj, "data", storage)) return 1;
    traj.name.name = "name";
    // readColumns() made dataInfo with one row for each data column, so this requires a name for
    // each column.
    if (sameRows(file, traj.dataInfo, traj.name)) return 1;
    traj.data[0].name = "data_1";
    return 0;
}

static int readPlain(AmatGetFile& file, Atrajectory& traj, MatrixType storage) {
    if (readColumns(file, traj, "", storage)) return 1;
    // The name that the matrix has after reading is kept as the description before data_1 replaces
    // it.
    traj.description = traj.data[0].name;
    traj.data[0].name = "data_1";
    traj.name = amatTextMatrix("name", amatTextGen("col_", traj.data[0].ncol));
    return 0;
}

std::unique_ptr<Atrajectory> atrajRead(const std::string& path, MatrixType storage) {
    std::unique_ptr<Atrajectory> traj = atrajNew(0, storage);
    AmatGetFile file;
    int result = amatGetOpen(path, "Atrajectory", "", file);
    // Result 2 of the first opening leads to a second one, as a file with a plain matrix. Any
    // other result but 0 ends the reading.
    if (result == 2) {
        result = amatGetOpen(path, "NoClass", "", file);
        if (result || readPlain(file, *traj, storage)) return nullptr;
        return traj;
    }
    if (result) return nullptr;

    traj->description = amatGetDescription(file);
    const std::string version = amatGetVersion(file);
    if (version == "1.1")
        result = readCurrent(file, *traj, storage);
    else if (version == "1.0")
        result = readOld(file, *traj, storage);
    else
        result = amatFailed(
            1, clocSprintf("Error when reading a trajectory object from file \"%.400s\",\nbecause the "
                           "version number (= %.400s) is not 1.0 or 1.1.\n",
                           path.c_str(), version.c_str()));
    // std::move is needed: choosing between nullptr and traj itself would have to copy a
    // unique_ptr.
    return result ? nullptr : std::move(traj);
}

// Writing

static const char* const infoComment = R"(
# Matrix with 4 columns defining the data of the signals:
#
# dataInfo(i,1)=    j: name i data is stored in matrix "data_j".
#                      (1,1)=0, means that name(1) is used as abscissa
#                      for ALL data matrices!
#
# dataInfo(i,2)=    k: name i data is stored in column abs(k) of matrix
#                      data_j with sign(k) used as sign.
#
# dataInfo(i,3)=    0: Linear interpolation of the column data
#              = 1..4: Piecewise convex hermite spline interpolation
#                      of the column data. Curve is differentiable upto
#                      order 1..4. The spline is defined by a polygon.
#                      It touches the polygon in the middle of every segment
#                      and at the beginning and final point. Between such
#                      points the spline is convex. The polygon is also the
#                      convex envelope of the spline.
#
# dataInfo(i,4)=   -1: name i is not defined outside of the defined time range
#              =    0: Keep first/last value outside of time range
#              =    1: Linear interpolation through first/last two points outside
#                      of time range.
#)";

// A rowWise below 0, or of nData and more, writes everything and closes the file. With 3 matrices
// and rowWise 2, matrices 0 and 1 are written, the patch is armed just before matrix 1, and matrix
// 2 is opened for its rows.
static int putTrajectory(const Atrajectory& traj, int rowWise, AmatPutFile& file) {
    const int nData = int(traj.data.size()), whole = rowWise < 0 ? nData : std::min(rowWise, nData);
    static const std::vector<std::string_view> noNames;
    const auto* names = std::get_if<std::vector<std::string_view>>(&traj.name.data);
    if (amatPutMatrix(file, traj.name) || amatPutMatrix(file, traj.descriptions) ||
        amatPutMatrixCommented(file, traj.dataInfo, infoComment, names ? *names : noNames, 4))
        return 1;
    for (int j = 0; j < whole; j++) {
        // The end time is known when the rows are complete.
        if (j == rowWise - 1 && rowWise < nData) file.patch.state = FinalValuePatch::State::armed;
        if (amatPutMatrix(file, traj.data[j])) return 1;
    }
    if (whole == nData) return amatPutClose(file);
    const AmatMatrix& growing = traj.data[rowWise];
    return amatPutRinit(file, growing.name, growing.ncol, growing.type());
}

int atrajPutOpen(const std::string& path, const Atrajectory& traj, int rowWise, bool binary,
                 AmatPutFile& file) {
    const Layout layout = rowWise >= 0 ? Layout::binTrans : Layout::binNormal;
    if (amatPutOpen(path, binary, layout, "Atrajectory", "1.1", traj.description, file)) return 1;
    if (!putTrajectory(traj, rowWise, file)) return 0;
    file = {};
    return 1;
}

// Comes after atrajPutOpen() with a matrix that grows, once its rows are written. The matrices
// after it are not in the file yet and follow here.
int atrajPutClose(AmatPutFile& file, Atrajectory& traj, int rowWise) {
    int result = amatPutRclose(file);
    for (size_t j = rowWise + 1; j < traj.data.size() && !result; j++)
        result = amatPutMatrix(file, traj.data[j]);
    // Done even after an error: the matrices up to the growing one lose their values in memory but
    // keep their type; later ones stay as they are.
    for (int j = 0; j <= rowWise && j < int(traj.data.size()); j++) {
        traj.data[j].nrow = traj.data[j].ncol = 0;
        std::visit([](auto& values) { values = {}; }, traj.data[j].data);
    }
    if (!result) return amatPutClose(file);
    file = {};
    return 1;
}

int atrajWrite(const std::string& path, const Atrajectory& traj, bool binary) {
    AmatPutFile file;
    // With rowWise -1, putTrajectory() closes the file, so no atrajPutClose() follows.
    return atrajPutOpen(path, traj, -1, binary, file);
}
