#pragma once
#include <cstddef>

// LU factorisations that choose the equations and variables of a regular system. A row or column whose flag
// is set has to be a ninth larger than the others to win, so that a choice lasts: the flags mark what was not
// a pivot the last time. They move with their rows and columns, and may be null. Pivots count from 1. info is
// the first step without a pivot, -i for a wrong argument i.

void dgetf2Weighted(int m, int n, double* A, int lda, int* ipiv, int* flags, int& info);
void dgetrfWeighted(int m, int n, double* A, int lda, int* ipiv, int* flags, int& info);

// Takes k steps with pivots from all rows and columns; the first r steps only from the first r columns, and
// the first s steps only from the first s rows. Later pivots must exceed 1e-8.
void DGEFF2(int m, int n, int r, int s, int k, double* A, int lda, int* rowPiv, int* colPiv, int* rowFlags,
            int* colFlags, int& info);

// Where the interchanges of the first steps move an index. All count from 1.
int pivotPosition(const int* ipiv, int steps, int index);

// Marks those of the indices 1 to end that are no pivots. ipiv begins with zero before the first
// factorisation, and holds zeros behind the last step of one that ended early.
void pivotMarks(int count, int end, const int* ipiv, int* marks);
void pivotMarksBoth(int count, int nCols, int nRows, const int* rowPiv, const int* colPiv, int* rowMarks,
                    int* colMarks);

// Makes a row of each of the n variables from count equations, measured by the nominal values d and by what
// the row holds. d may be null: then the equations are only transposed.
void transposeScaled(int n, const double* src, double* dst, int count, const double* d);

// The elements of a matrix that is stored by columns.
template <class Number> struct ByColumns {
    Number* elements;
    std::ptrdiff_t lda;
    Number& operator()(int i, int j) const { return elements[i + j * lda]; }
};
