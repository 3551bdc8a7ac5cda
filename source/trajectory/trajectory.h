#pragma once
#include "matrixfile/matrix.h"
#include "matrixfile/put.h"
#include <memory>
#include <optional>

// How far the evaluation of a data matrix has come. Two points with one abscissa are a jump, and an event:
// until it is handled, only the points before it count.
struct AtrajMatrixState {
    int matrix = 0;                 // of the trajectory's data
    int lo = 0, hi = 0, cur = 0;    // first and last point between two jumps, current interval
    bool found = false;             // a jump follows
    double eventTime = 0;           // abscissa of the last point
};
struct AtrajSignal {
    int state = -1;    // of its matrix; -1 for a name that the trajectory doesn't have
    int row = 0;       // in the list of names
    int column = 0, sign = 1;
    int interpolation = 0, extrapolation = 0;
};
struct AtrajEval {
    std::vector<AtrajMatrixState> states;    // of the matrices in use
    std::vector<AtrajSignal> signals;
    bool eventPending = false;
    double nextEvent = 0;    // without one, the end of the data
};

// Named signals over one abscissa, the first column of each data matrix. A row of dataInfo tells where a
// signal is: matrix (from 1), column (from 1, negative for the opposite value), interpolation and
// extrapolation.
struct Atrajectory {
    std::string description;
    AmatMatrix name, descriptions, dataInfo;
    std::vector<AmatMatrix> data;
    std::optional<AtrajEval> eval;
};

std::unique_ptr<Atrajectory> atrajNew(int nData, MatrixType storage);
std::unique_ptr<Atrajectory> atrajRead(const std::string& path, MatrixType storage);

// rowWise: the data matrix that follows row by row, or -1.
int atrajPutOpen(const std::string& path, const Atrajectory&, int rowWise, bool binary, AmatPutFile&);
int atrajPutClose(AmatPutFile&, Atrajectory&, int rowWise);
int atrajWrite(const std::string& path, const Atrajectory&, bool binary);

// Signals and points count from 0. With two data matrices, the first holds constants.
int atrajSignalCount(const Atrajectory&);
std::string atrajSignalName(const Atrajectory&, int signal);
std::string atrajSignalDescription(const Atrajectory&, int signal);
int atrajRowCount(const Atrajectory&);
double atrajFirstAbscissa(const Atrajectory&);
double atrajLastAbscissa(const Atrajectory&);
int atrajGetRowD(const Atrajectory&, int irow, double* values);
int atrajGetRowR(const Atrajectory&, int irow, float* values);
int atrajGetRowDsub(const Atrajectory&, int irow, double* values, int first,
                    int last);    // last is not included
int atrajGetRowRsub(const Atrajectory&, int irow, float* values, int first, int last);

// Evaluation. The names that the file does not have are listed in amatMessageBuffer(), with result 1; their
// values are never written. 2: an error.
int atrajEvalInit(Atrajectory&, const std::vector<std::string>* names, double x0);    // no list: all signals
int atrajEvalDouble(Atrajectory&, double x, double* values);
int atrajEvalReal(Atrajectory&, double x, float* values);             // for data in single precision
int atrajEvalRealAsDouble(Atrajectory&, double x, double* values);    // the same
void atrajEvalReset(Atrajectory&);
double atrajNextEvent(const Atrajectory&, int& pending);
void atrajEventDone(Atrajectory&);
