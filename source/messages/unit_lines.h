#pragma once
#include <string>
#include <vector>

// Lines for a unit: 0 is the log of the model, any other one a message type.
void unitPutLine(int unit, const std::string& line);
void unitPutText(int unit, const std::string& text);
void unitPutTextReal(int unit, const std::string& text, double value);
void unitPutTextRealText(int unit, const std::string& text, double value, const std::string& text2);
void unitPutTextInt(int unit, const std::string& text, int value);
void unitPutVector(int unit, const std::string& text, const double* values, int count);
void unitPutVectorIndented(int unit, const std::string& text, const double* values, int count,
                           int indentation);

inline void unitLogText(const std::string& text) { unitPutText(0, text); }
inline void unitLogTextReal(const std::string& text, double value) { unitPutTextReal(0, text, value); }
inline void unitLogTextRealText(const std::string& text, double value, const std::string& text2) {
    unitPutTextRealText(0, text, value, text2);
}
inline void unitLogTextInt(const std::string& text, int value) { unitPutTextInt(0, text, value); }
inline void unitLogVector(const std::string& text, const double* values, int count) {
    unitPutVector(0, text, values, count);
}

// Lines of information, after so many empty ones.
void termNewLines(int count);
void termWriteLine(const std::string& text);
void termWriteLines(int count, const std::string& text);
// The text in lines of at most 80 columns; the further ones begin in the column of the indentation.
void termWriteLong(int count, const std::string& text, int indentation);
void termPrintInputs(int inputs);
