#pragma once

// Linear systems of m equations in n variables, of which some repeat others: the regular ones are chosen and
// completed by one equation for each variable that they leave free.

// One word for each equation, then for each variable.
namespace SelectionFlag {
enum { chosen = 1, chosenBefore = 2, analysed = 4, changed = 8, countChanged = 16 };
}

// Chooses equations and variables from src and sets the flags. The first s equations and r columns must be
// regular, k is the largest number of steps. A receives the factors, X a unit vector for each free variable,
// out their values in y. iwork holds 2 k + m + n numbers and begins with zeros. X may be null.
void redundantAnalyse(const double* src, double* A, int ldsrc, int m, int n, int s, int k, int r, int* iwork,
                      int* flags, double* X, const double* y, double* out);
void redundantAnalysePlain(const double* src, double* A, int ldsrc, int m, int n, int s, int k, int* iwork,
                           int* flags, double* X, const double* y, double* out);

// Whether a new analysis would choose differently, or fail. iwork goes on with 2 k numbers.
int redundantCheck(const double* src, double* A, int ldsrc, int m, int n, int s, int k, int r, int* iwork,
                   const int* flags);
int redundantCheckPlain(const double* src, double* A, int ldsrc, int m, int n, int s, int k, int* iwork,
                        const int* flags);

// The chosen equations, completed by unit rows for the free variables, as n rows of dst. src may be dst.
void selectedRows(const double* src, int ldsrc, double* dst, int lddst, int m, int n, const int* flags);
void selectedRowsCopy(const double* src, double* dst, int ldsrc, int m, int n, const int* flags);

// The same in place, with the right side b; q holds the values of the free variables and may be null.
void selectedSystem(double* A, double* b, const double* q, int lda, int m, int n, const int* flags);

// The right side alone. The free variables' values are the products of M's columns with v, less w.
void selectedRhs(int mCount, int N, double* out, const int* flags, const double* x, const double* M,
                 const double* v, const double* w);
