/*
 * Measures matrix files in two ways. A whole table with row names is written and read back in one
 * call each and then compared, while other matrices grow row by row without their number of rows
 * being given beforehand. The files lie in the current folder, and main removes them at the end.
 */
#include "matrixfile/get.h"
#include "matrixfile/put.h"
#include "stopwatch.h"
#include <cstdio>

// An experiment file lists this many variables with six numbers each.
static void table() {
    AmatMatrix matrix{"initialValue", 150'000, 6, std::vector<double>(900'000)};
    std::vector<double>& values = std::get<std::vector<double>>(matrix.data);
    // Mixes short and long numbers: the values begin with 0, 0.25, 0.2 and 0.1666..., and every
    // seventh is a whole number below 100.
    for (size_t i = 0; i < values.size(); i++) values[i] = i % 7 == 0 ? double(i % 100) : 1.0 / double(i + 3);
    std::vector<std::string> names = amatTextGen("vehicle.frontSuspension.variable_", matrix.nrow);

    const double write = seconds([&] {
        amatPutClassFile("bench.txt", false, "A", "1.0", "", {{matrix, 4, {names.begin(), names.end()}}});
    });
    std::vector<AmatReadSpec> specs(1);
    specs[0].matrix.name = matrix.name;
    const double read = seconds([&] { amatReadClassFile("bench.txt", "A", "1.0", specs); });
    // The comparison is exact, so each double has to survive the way through the text unchanged.
    printf("table of %d x %d doubles with row names: written in %.2f s, read in %.2f s%s\n", matrix.nrow,
           matrix.ncol, write, read, specs[0].matrix.data == matrix.data ? "" : ", WITH ERRORS");
}

static void growing(const char* form, bool binary, int ncol, int nrow) {
    AmatPutFile file;
    amatPutOpen("bench.mat", binary, Layout::binTrans, "A", "1.0", "", file);
    amatPutRinit(file, "data_2", ncol, MatrixType::doubleMatrix);
    std::vector<double> row(ncol, 1.0 / 3);
    const double time = seconds([&] {
        for (int i = 0; i < nrow; i++) amatPutRdouble(file, row.data());
    });
    // The matrix is closed before its file, and both lie outside the measured time.
    amatPutRclose(file);
    amatPutClose(file);
    // 8e-6 is the size of a double in MB, so a row of 22,000 columns counts as 0.176 MB. The text
    // file is rated by the same size, not by its characters.
    printf("growing %s file, %5d columns: %8.0f rows a second, %6.0f MB a second\n", form, ncol, nrow / time,
           8e-6 * ncol * nrow / time);
}

int main() {
    table();
    growing("binary", true, 20, 300'000);
    growing("binary", true, 22'000, 5'000);
    growing("text", false, 20, 100'000);
    std::remove("bench.txt");
    std::remove("bench.mat");
}
