#pragma once

// Dense linear algebra of the nonlinear solver. Matrices are column-major, R is packed by rows. pivots holds
// the column numbers, from 1, in the order of R; null: the columns stand as they were.

double QarNLnorm(int n, const double* x);    // DBL_MAX when an element is not finite

// QR factors. A takes the Householder vectors below and R above the diagonal, rdiag the diagonal of R.
void qrfac(int n, double* A, int* pivots, double* rdiag, double* wa, const char* const* names,
           const double* x, int trace);
void qform(int n, double* Q, double* wa);    // Q from its Householder vectors

// The factors of Q (R + v u'). v and w become the rotations, which r1mpyq applies to the columns of a matrix.
void r1updt(int n, double* R, const double* u, double* v, double* w, int& sing, const int* pivots);
void r1mpyq(int m, int n, double* A, const double* v, const double* w);

// x solves R x = qtb, or leads as far as delta allows towards the solution.
void dogleg(int n, const double* R, const double* diag, const double* qtb, double delta, double* x,
            double* wa1, double* wa2, const int* pivots, bool fullStep);
