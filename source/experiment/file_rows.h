#pragma once
#include "experiment/settings.h"
#include <span>
#include <string>
#include <variant>
#include <vector>

// The settings as rows of the file's matrices, in their order, with the comments that stand behind them.
// The version is the digit behind "1."; older files have fewer rows.

struct FileRow {
    std::variant<int*, double*> value;
    std::string comment;    // the first line follows "# ", all others "#"
};
std::vector<FileRow> experimentRows(ExperimentValues&, int version);
std::vector<FileRow> methodRows(MethodValues&, int version);
std::vector<FileRow> outputRows(OutputSettings&, int version);

std::vector<double> rowValues(std::span<const FileRow> rows);
void setRows(std::span<const FileRow> rows, const std::vector<double>& values);    // what is missing stays
int wholeNumber(double value);    // cut towards zero, and to what an int can hold

// What the file says of the initial variables.
extern const char* const initialVariablesComment;
