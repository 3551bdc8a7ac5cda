/*
 * Turns names, numbers, vectors and matrices into log lines and passes on what external functions
 * report. The printing functions build a text and hand it to modelMessage, while modelMessageValue
 * passes its level to simPutMessage. Texts of external functions are first formatted as printf
 * does; messages and warnings then go through modelExternalMessage, errors to modelError, which
 * does not return.
 */
#include "dsmodel/model_messages.h"
#include "diagnostics/event_log.h"
#include "dsmodel/model_error.h"
#include "messages/log.h"
#include "messages/text_format.h"
#include "platform/c_locale.h"

static std::string withValue(const std::string& text, double value) {
    // Cutting the text at 160 characters leaves room for the number. Sixteen digits show 0.1 as
    // 0.1, where seventeen would give 0.10000000000000001.
    return clocSprintf("%.160s %.16G", text.c_str(), value);
}
void modelMessageTime(const std::string& text, double value) { modelMessage(withValue(text, value)); }
void modelMessageValue(int level, const std::string& text, double value) {
    simPutMessage(level, withValue(text, value));
}
void modelPrintInteger(const std::string& name, int i) {
    modelMessage(clocSprintf("%.160s %i", name.c_str(), i));
}
void modelPrintMatrixElement(const std::string& name, int i, int j, double x) {
    modelMessage(clocSprintf("  %.160s[%i, %i] = %G", name.c_str(), i, j, x));
}

// Adds {a, b, c} to a line. Before it grows beyond 200 characters it is printed, and another one begins.
static void addRow(std::string& line, const double* values, int n, int distance = 1) {
    line += '{';
    for (int i = 0; i < n; i++) {
        const std::string value = clocSprintf(i + 1 < n ? "%G, " : "%G", values[i * distance]);
        // The value counts with its comma and space: at 196 characters "2.5, " would make 201, so
        // the line goes out first. What the line held at the start, such as a long name, is not
        // split.
        if (line.size() + value.size() > 200) {
            modelMessage(line);
            line.clear();
        }
        line += value;
    }
    line += '}';
}
void modelPrintVector(const std::string& name, const double* values, int n) {
    std::string line = name + " = ";
    addRow(line, values, n);
    modelMessage(line);
}
void modelPrintMatrix(const std::string& name, const double* values, int rows, int columns,
                      int leadingDimension) {
    modelMessage(name + " = {");
    for (int i = 0; i < rows; i++) {
        std::string line;
        // Row i starts at element i, and its next column lies leadingDimension further: with 3,
        // row 1 takes the elements 1, 4, 7.
        addRow(line, values + i, columns, leadingDimension);
        modelMessage(i + 1 < rows ? line + ", " : line);
    }
    modelMessage("};");
}

double modelTraceVariable(const LateText& name, double value, double time) {
    const std::string variable = name;
    modelMessage(clocSprintf("  Variable %.400s = %g at time %g", variable.c_str(), value, time));
    eventLogWrite(EventRow::item, 0, EventKind::state, variable, EventResult::value, value);
    return 1;
}

// External functions

void modelExternalMessage(const std::string& text) { simMessage(0, text); }

static std::string format(const char* format, std::va_list arguments) {
    const CLocale point;
    char text[4000];
    // This uses up the arguments; a caller may only end them afterwards.
    std::vsnprintf(text, sizeof text, format, arguments);
    return text;
}
void ModelicaVFormatMessage(const char* text, std::va_list arguments) {
    modelExternalMessage(format(text, arguments));
}
void ModelicaVFormatWarning(const char* text, std::va_list arguments) {
    modelExternalMessage("Warning: " + format(text, arguments) + "\n");
}
void ModelicaVFormatError(const char* text, std::va_list arguments) { modelError(format(text, arguments)); }
void ModelicaFormatWarning(const char* text, ...) {
    std::va_list arguments;
    va_start(arguments, text);
    ModelicaVFormatWarning(text, arguments);
    va_end(arguments);
}
// The text is an argument and not the format, so percent signs in it print as they are.
void ModelicaWarning(const char* text) { ModelicaFormatWarning("%s", text); }
