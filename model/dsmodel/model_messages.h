#pragma once
#include "late_text.h"
#include <cstdarg>

// Lines in the log besides modelMessage, with numbers.
void modelMessageTime(const std::string& text, double value);
void modelMessageValue(int level, const std::string& text, double value);
void modelPrintInteger(const std::string& name, int i);
void modelPrintMatrixElement(const std::string& name, int i, int j, double x);
void modelPrintVector(const std::string& name, const double* values, int n);
void modelPrintMatrix(const std::string& name, const double* values, int rows, int columns,
                      int leadingDimension);    // column-major

// A variable that changed at an event. It appears in the event log too.
double modelTraceVariable(const LateText& name, double value, double time);

// Messages of external functions and of the libraries behind them. Texts end after 3999 characters.
void modelExternalMessage(const std::string& text);
void ModelicaVFormatMessage(const char* format, std::va_list arguments);
void ModelicaVFormatWarning(const char* format, std::va_list arguments);
[[noreturn]] void ModelicaVFormatError(const char* format, std::va_list arguments);
[[gnu::format(printf, 1, 2)]] void ModelicaFormatWarning(const char* format, ...);
void ModelicaWarning(const char* text);
