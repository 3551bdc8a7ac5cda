/*
 * Builds lines from texts and values and passes them to the message log. The unit functions cut a
 * text so that a value still fits behind it, then hand the line to unitPutLine. The term functions
 * write information through simMessage, and termWriteLong breaks a text with lineEnd and sends its
 * parts through termWriteLine, which drops the blanks left at a break.
 */
#include "messages/unit_lines.h"
#include "messages/fixed_text.h"
#include "messages/log.h"
#include "messages/text_format.h"
#include <algorithm>

// Room for a whole line, and for a text with a number behind it.
static const int lineCapacity = 200, beforeReal = 180, beforeInteger = 185;

void unitPutLine(int unit, const std::string& line) {
    if (unit == 0) {
        simPutText(line);
    } else {
        simWriteMessage(unit, line);
        simWriteMessage(unit, "\n");
    }
}

void unitPutText(int unit, const std::string& text) {
    unitPutLine(unit, textCopyToBuffer(lineCapacity, text));
}

void unitPutTextReal(int unit, const std::string& text, double value) {
    unitPutLine(unit, textCopyToBuffer(beforeReal, text) + clocSprintf(" %G", value));
}

void unitPutTextRealText(int unit, const std::string& text, double value, const std::string& text2) {
    const std::string line = textCopyToBuffer(beforeReal, text) + clocSprintf(" %G", value);
    // The second text gets the rest of the line: after 14 characters the capacity is 186, and
    // textCopyToBuffer takes at most 184.
    unitPutLine(unit, line + textCopyToBuffer(lineCapacity - int(line.size()), text2));
}

void unitPutTextInt(int unit, const std::string& text, int value) {
    unitPutLine(unit, textCopyToBuffer(beforeInteger, text) + clocSprintf(" %d", value));
}

void unitPutVector(int unit, const std::string& text, const double* values, int count) {
    unitPutVectorIndented(unit, text, values, count, 0);
}

void unitPutVectorIndented(int unit, const std::string& text, const double* values, int count,
                           int indentation) {
    const std::string indent(std::clamp(indentation, 0, 100), ' ');
    std::string line = indent + textCopyToBuffer(beforeReal - int(indent.size()), text) + '{';
    // Indentation, text and brace take at most 179 characters, so the first value always has its
    // turn. After five values the line ends behind a comma: 7 values stand as 5 and 2. A count of
    // 0 leaves empty braces.
    for (int i = 0; i < count && int(line.size()) < beforeReal; i++) {
        if (i > 0) line += ',';
        if (i > 0 && i % 5 == 0) {
            unitPutLine(unit, line);
            line = indent + ' ';
        }
        line += clocSprintf(" %G", values[i]);
    }
    unitPutLine(unit, line + " }");
}

void termNewLines(int count) {
    for (int i = 0; i < count; i++) simMessage(0, "\n");
}

void termWriteLine(const std::string& text) { simMessage(0, text.substr(0, textLastNonBlank(text)) + '\n'); }

void termWriteLines(int count, const std::string& text) {
    termNewLines(count);
    termWriteLine(text);
}

// How much of a text goes into one line: it ends behind a blank or a sign, if there is one late enough.
static size_t lineEnd(const std::string& text, size_t width, size_t earliest) {
    if (text.size() <= width) return text.size();
    // The sign found stays on this line, and npos + 1 = 0 counts as too early. With width 80 and
    // earliest 15, a blank at index 70 gives 71, while one at index 10 leads to a hard break at
    // 80.
    const size_t end = text.find_last_of(" ,.:;!+-_)*&", width - 1) + 1;
    return end > earliest ? end : width;
}

void termWriteLong(int count, const std::string& text, int indentation) {
    if (indentation < 1 || indentation > 80) return termWriteLines(count, text);
    const std::string indent(indentation - 1, ' ');
    std::string rest = text.substr(0, textLastNonBlank(text));
    // The first line has all 80 columns. Indentation 5 puts 4 blanks before the others and leaves
    // them 76.
    size_t end = lineEnd(rest, 80, indentation + 15);
    termWriteLines(count, rest.substr(0, end));
    while (end < rest.size()) {
        // end still belongs to the line just written, so that part must go before the next end is
        // sought.
        rest.erase(0, end);
        end = lineEnd(rest, 80 - indent.size(), 15);
        termWriteLine(indent + rest.substr(0, end));
    }
}

void termPrintInputs(int inputs) {
    termWriteLine(inputs > 0 ? "... All U signals are zero." : "... No signal U defined");
}
