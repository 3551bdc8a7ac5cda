/*
 * Measures how fast tables are read from files and how fast they are looked up. main() fills a
 * curve and a surface with sines, runs the file part first and then, for each smoothness, sets up
 * both tables, times them and closes them. The results go to standard output.
 */
#include "matrixop/matrixop.h"
#include "stopwatch.h"
#include "tables/table_1d.h"
#include "tables/table_2d.h"
#include "tables/table_file.h"
#include <cmath>
#include <cstdio>
#include <filesystem>

// Nanoseconds for a lookup with an input that moves slowly, and with one that jumps to and fro.
static void measure(const char* what, double range, auto lookup) {
    constexpr int calls = 10'000'000;
    // Adding up the results keeps the compiler from dropping the lookups, and a NaN from one of
    // them lasts to the end.
    double sum = 0;
    const double slow = seconds([&] {
        // With a range of 1000 the input grows by 0.0001 per call, so about 10,000 calls in a row
        // meet the same table interval.
        for (int i = 0; i < calls; i++) sum += lookup(i * (range / calls));
    });
    const double jumping = seconds([&] {
        // The unsigned product wraps at 2^32, and the factor maps it to 0 up to range: for 1000, i
        // = 1 gives about 618 and i = 2 about 236.
        for (unsigned i = 0; i < calls; i++) sum += lookup(i * 2654435761u * (range / 4294967296.));
    });
    printf("%-28s %5.1f %5.1f%s\n", what, slow / calls * 1e9, jumping / calls * 1e9,
           std::isnan(sum) ? " NaN" : "");
}

// A million numbers with a time each.
static void readNumbers() {
    const RealArray table = RealAllocateMatrix(1'000'000, 2);
    // Even elements are times and odd ones values, so row r has the time 0.002 * r.
    for (int i = 0; i < 2'000'000; i++) table.data[i] = i % 2 ? std::sin(i) : i * 0.001;
    const std::string folder = std::filesystem::temp_directory_path().string();
    const std::string text = folder + "/bench_tables.txt", mat = folder + "/bench_tables.mat";
    std::FILE* file = std::fopen(text.c_str(), "w");
    // The size in this header has to agree with the loop below, which writes 500,000 pairs.
    std::fprintf(file, "#1\ndouble t(500000,2)\n");
    for (int i = 0; i < 1'000'000; i += 2) std::fprintf(file, "%g %.15g\n", table.data[i], table.data[i + 1]);
    // Closing writes out what is still buffered, which the reader would miss otherwise.
    std::fclose(file);
    matWriteRealMatrix(mat, "t", table, false, "6");
    printf("1,000,000 numbers of text read in %.3f s\n", seconds([&] { tableFileRead(text, "t", 0); }));
    printf("2,000,000 numbers of a MAT file read in %.3f s\n", seconds([&] { tableFileRead(mat, "t", 0); }));
    std::filesystem::remove(text);
    std::filesystem::remove(mat);
}

int main() {
    constexpr int rows = 1000;
    const RealArray curve = RealAllocateMatrix(rows, 2), surface = RealAllocateMatrix(rows + 1, rows + 1);
    for (int i = 0; i < rows; i++) {
        // Axis values stand in the first row and the first column: i = 2 sets elements 3 and 3003,
        // where row 3 begins.
        curve.data[2 * i] = surface.data[i + 1] = surface.data[(i + 1) * (rows + 1)] = i;
        curve.data[2 * i + 1] = std::sin(i);
        for (int j = 0; j < rows; j++) surface.data[(i + 1) * (rows + 1) + j + 1] = std::sin(i + 2 * j);
    }
    readNumbers();
    printf("ns for a lookup               slow  jumping input\n");
    for (const auto& [smoothness, name] : {std::pair{1, "linear"}, std::pair{2, "Akima"}}) {
        CombiTable1D* table1 = table1DInit("", "", curve, IntegerVectorConstruct({2}), smoothness, 2, 0);
        CombiTable2D* table2 = table2DInit("", "", surface, smoothness, 2, 0);
        measure((std::string("1000 rows, ") + name).c_str(), rows,
                [&](double u) { return table1DValue(table1, 1, u); });
        measure((std::string("1000 rows and columns, ") + name).c_str(), rows,
                [&](double u) { return table2DValue(table2, u, u / 2); });
        table1DClose(table1);
        table2DClose(table2);
    }
}
