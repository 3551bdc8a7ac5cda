#include "messages/unit_lines.h"
#include "messages/log.h"
#include "messages/text_format.h"
#include <algorithm>

// Lines have room for 198 characters.
static const size_t lineLength = 198;

static std::string cut(const std::string& text, size_t length) {
    std::string shorter = text.substr(0, length);
    // Of a text of blanks one stays.
    if (!shorter.empty()) shorter.resize(std::max<size_t>(shorter.find_last_not_of(' ') + 1, 1));
    return shorter;
}

void unitPutLine(int unit, const std::string& line) {
    if (unit == 0) {
        simPutText(line);
    } else {
        simWriteMessage(unit, line);
        simWriteMessage(unit, "\n");
    }
}

void unitPutText(int unit, const std::string& text) { unitPutLine(unit, cut(text, lineLength)); }

void unitPutTextReal(int unit, const std::string& text, double value) {
    unitPutLine(unit, cut(text, 178) + clocSprintf(" %G", value));
}

void unitPutTextRealText(int unit, const std::string& text, double value, const std::string& text2) {
    const std::string line = cut(text, 178) + clocSprintf(" %G", value);
    unitPutLine(unit, line + cut(text2, lineLength - line.size()));
}

void unitPutTextInt(int unit, const std::string& text, int value) {
    unitPutLine(unit, cut(text, 183) + clocSprintf(" %d", value));
}

void unitPutVector(int unit, const std::string& text, const double* values, int count) {
    unitPutVectorIndented(unit, text, values, count, 0);
}

void unitPutVectorIndented(int unit, const std::string& text, const double* values, int count,
                           int indentation) {
    const std::string indent(std::clamp(indentation, 0, 100), ' ');
    std::string line = indent + cut(text, 178 - indent.size()) + '{';
    for (int i = 0; i < count && line.size() < 180; i++) {
        if (i > 0) line += ',';
        if (i > 0 && i % 5 == 0) {
            unitPutLine(unit, line);
            line = indent + ' ';
        }
        line += clocSprintf(" %G", values[i]);
    }
    unitPutLine(unit, line + " }");
}
