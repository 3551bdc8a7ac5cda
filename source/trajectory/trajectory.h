#pragma once
#include "matrixfile/matrix.h"
#include "matrixfile/put.h"
#include <memory>
#include <optional>

// How far the evaluation of the chosen signals has come.
struct AtrajEval {};

// Named signals over one abscissa.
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

// Evaluation. The names that the file does not have are listed in amatMessageBuffer(), with result 1.
int atrajEvalInit(Atrajectory&, const std::vector<std::string>* names, double x0);    // no list: all signals
int atrajEvalDouble(Atrajectory&, double x, double* values);
double atrajNextEvent(const Atrajectory&, int& pending);
void atrajEventDone(Atrajectory&);
