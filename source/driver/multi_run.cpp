#include "driver/multi_run.h"
#include "driver/interrupts.h"
#include "instance/sim_instance.h"
#include "messages/text_format.h"
#include "platform/output_file.h"
#include "signals/initial_variables.h"
#include "signals/signal_queries.h"
#include <algorithm>
#include <cerrno>
#include <climits>
#include <cmath>
#include <cstring>
#include <optional>
#include <unistd.h>
#include <utility>

// What a column can hold besides a variable.
namespace Column {
enum { unknown = -1, linearize = -2, terminal = -2, time = -3 };
}

static NextRun refuse(const std::string& text) {
    simMessage(2, text + '\n');
    return NextRun::failed;
}

// Files

// A descriptor that others have opened stays open.
static File openTable(const std::string& path, const char* mode) {
    for (;;) {
        File file = path.starts_with('#') ? File(fdopen(dup(clocAtoi(path.substr(1))), mode))
                    : *mode == 'w'        ? openAlone(path)
                                          : File(std::fopen(path.c_str(), mode));
        if (file || errno != EINTR) return file;
        simInterruptMenu();
    }
}

int TableText::read() {
    if (next == buffer.size()) {
        char characters[4096];
        const int descriptor = fileno(file.get());
        while (!simWaitForInput(descriptor)) simInterruptMenu();
        const ssize_t count = ::read(descriptor, characters, sizeof characters);
        if (count < 0) error = errno;
        if (count <= 0) return EOF;
        buffer.assign(characters, count);
        next = 0;
    }
    return static_cast<unsigned char>(buffer[next++]);
}

// A signal may cut a row that waits for its reader.
static int writeRow(std::FILE* file, const std::string& row) {
    for (size_t written = 0; written < row.size();) {
        const ssize_t count = write(fileno(file), row.data() + written, row.size() - written);
        if (count >= 0) {
            written += count;
        } else if (errno == EINTR) {
            simInterruptMenu();
        } else {
            refuse(std::string("Could not write the results of the multi-simulation: ") +
                   std::strerror(errno));
            return 1;
        }
    }
    return 0;
}

// Characters

static bool isLineEnd(int c) { return c == '\n' || c == '\r'; }
static bool isBlank(int c) { return c == ' ' || c == '\t'; }
static bool isSeparator(int c) { return isBlank(c) || c == ';' || c == ','; }

template <class Predicate> static int skip(TableText& text, const Predicate& isSkipped) {
    int c;
    do c = text.read();
    while (isSkipped(c));
    return c;
}

// Names

struct Token {
    enum { name, endOfLine, tooLong } kind = name;
    std::string text = {};
    bool quoted = false;    // separators and line ends belong to such a name
};

static Token multiRunReadToken(TableText& table) {
    const size_t longest = 898;
    int c = table.read();
    if (isLineEnd(c)) table.putBack(skip(table, isLineEnd));
    if (isLineEnd(c) || c == EOF) return {Token::endOfLine};

    Token token{.quoted = c == '"'};
    if (token.quoted) c = table.read();
    const auto ends = [&](int c) {
        return token.quoted ? c == '"' : isSeparator(c) || isLineEnd(c) || c == EOF;
    };
    for (; !ends(c); c = table.read()) {
        // So does a quoted name without an end.
        if (c == EOF || token.text.size() == longest) return {Token::tooLong};
        token.text += char(c);
    }
    if (!token.quoted) table.putBack(c);
    table.putBack(skip(table, isSeparator));
    return token;
}

// Spreadsheets begin UTF-8 with a byte-order mark.
static void skipMark(TableText& table) {
    const std::string mark = "\xef\xbb\xbf";
    std::string found;
    for (int c; found != mark && mark.starts_with(found) && (c = table.read()) != EOF;) found += char(c);
    if (found != mark) table.buffer.insert(table.next, found);
}

template <class Use> static NextRun readHeader(TableText& table, const Use& use) {
    skipMark(table);
    for (;;) {
        const Token token = multiRunReadToken(table);
        if (table.error)
            return refuse("Not possible to read file \"" + table.path + "\": " + std::strerror(table.error));
        if (token.kind == Token::endOfLine) return NextRun::ready;
        if (token.kind == Token::tooLong) {
            simMessage(0, "Too long variable name for multi-simulation\n");
            return NextRun::nameTooLong;
        }
        use(token);
    }
}

// By a start, where nobody asks for a search.
static bool isComputed(const InitialVariable& v, const std::string& name) {
    if (v.category == Category::parameter || v.kind != usualKind(v.category)) return false;
    const auto records = simInstance().block.model.description.variables();
    const auto r = std::ranges::find(records, name, &ModelVariableRecord::name);
    return r != records.end() && r->isComputed;
}

static int parameterColumn(const SimInput& input, bool goesOn, const std::string& name) {
    if (name == "linearize:") return Column::linearize;
    const int entry = sigFindInitial(name);
    if (entry < 0 || input.entries[entry].category == Category::stringParameter) {
        simMessage(0, "Ignoring unknown parameter for multi-simulation\n  " + name + '\n');
        return Column::unknown;
    }
    if (!goesOn && isComputed(input.entries[entry], name))
        simMessage(0, "Ignoring computed value for multi-simulation\n  " + name + '\n');
    return entry;
}

static MultiRunFiles::Output outputColumn(const std::string& name) {
    if (name == "terminal") return {Column::terminal, -1, 1};
    if (name == "time") return {Column::time, -1, 1};
    MultiRunFiles::Output output{};
    sigFindByName(name, output.group, output.index, output.sign);
    if (output.group == Group::none)
        simMessage(0, "Ignoring unknown output for multi-simulation\n  " + name + '\n');
    return output;
}

// Opening

static NextRun readHeaders(MultiRunFiles& files, TableText& header, const SimInput& input) {
    // Such a run takes the given values even of what a start computes.
    const bool goesOn = std::ranges::count(input.entries, InitialKind::continuing, &InitialVariable::kind);
    const NextRun result = readHeader(files.in, [&](const Token& token) {
        files.params.push_back({token.text, parameterColumn(input, goesOn, token.text)});
        files.hasLinearize |= files.params.back().entry == Column::linearize;
    });
    if (result != NextRun::ready) return result;
    if (files.params.empty()) return refuse("The file \"" + files.in.path + "\" names no variables.");

    std::string row;
    const NextRun outputResult = readHeader(header, [&](const Token& token) {
        const std::string quote(token.quoted, '"');
        row += (files.outputs.empty() ? "" : ";") + quote + token.text + quote;
        files.outputs.push_back(outputColumn(token.text));
        files.hasTerminal |= files.outputs.back().group == Column::terminal;
    });
    if (outputResult != NextRun::ready) return outputResult;
    return writeRow(files.out.get(), row + '\n') ? NextRun::failed : NextRun::ready;
}

static NextRun open(MultiRunFiles& files, const std::string& outPath, const std::string& inPath,
                    const std::string& headerPath, const SimInput& input) {
    files.in.path = inPath;
    TableText header{.path = headerPath};
    const struct {
        File& file;
        const std::string& path;
        const char* mode;
    } tables[] = {{files.in.file, inPath, "r"}, {header.file, headerPath, "r"}, {files.out, outPath, "w"}};
    for (const auto& [file, path, mode] : tables) {
        file = openTable(path, mode);
        if (!file && errno == EBUSY) return refuse(busyText(path));
        if (!file) return refuse("Not possible to open file \"" + path + "\": " + std::strerror(errno));
    }
    simMessage(0, "Files opened\n");
    return readHeaders(files, header, input);
}

// Rows

// Nothing: the table ends before it. Spreadsheets leave lines that hold separators only.
static std::optional<std::string> readWord(TableText& table) {
    int c;
    bool isEmpty;
    do {
        c = skip(table, [](int c) { return isBlank(c) || isLineEnd(c); });
        isEmpty = isSeparator(c);
        if (isEmpty) c = skip(table, isSeparator);
    } while (isLineEnd(c));
    if (c == EOF) return {};
    if (isEmpty) return "";

    std::string word;
    for (; c != EOF && !isSeparator(c) && !isLineEnd(c); c = table.read()) word += char(c);
    table.putBack(c);
    c = skip(table, isSeparator);
    table.isInLine = !isLineEnd(c) && c != EOF;
    if (table.isInLine) table.putBack(c);
    return word;
}

static bool isNumber(const std::string& word, double& value) {
    int end = 0;
    return clocSscanf(word, "%lg%n", &value, &end) == 1 && size_t(end) == word.size();
}

static void setColumn(MultiRunFiles& files, int param, double value, SimInput& input) {
    if (param == Column::linearize)
        files.linearizeValue = std::abs(value) < INT_MAX ? int(value) : 0;
    else if (param != Column::unknown)
        input.entries[param].value = value;
}

static NextRun readRow(MultiRunFiles& files, SimInput& input) {
    const std::string run = "Run " + std::to_string(files.runs + 1) + " of the multi-simulation: ";
    if (files.in.isInLine)
        simMessage(1, run + "it begins within a line. Numbers have decimal points, no commas.\n");
    bool isWhole = true;
    for (size_t column = 0; column < files.params.size(); column++) {
        const auto& [name, entry] = files.params[column];
        const bool wasInLine = column == 0 || files.in.isInLine;
        const std::optional<std::string> word = readWord(files.in);
        if (files.in.error) return refuse(run + std::strerror(files.in.error) + '.');
        if (!word && column == 0) return NextRun::none;
        if (!word) return refuse(run + "the table ends before the value of \"" + name + "\".");
        if (!wasInLine && std::exchange(isWhole, false))
            simMessage(1,
                       run + "its line lacks a value. That of \"" + name + "\" comes from the next one.\n");
        double value;
        if (!isNumber(*word, value))
            return refuse(run + "the value of \"" + name + "\" is \"" + *word + "\", which is no number.");
        setColumn(files, entry, value, input);
    }
    files.runs++;
    return NextRun::ready;
}

NextRun multiRunOpen(const std::string& outPath, const std::string& inPath, const std::string& headerPath,
                     SimInput& input, MultiRunFiles& files) {
    const bool isFirst = !files.in.file;
    if (isFirst) {
        const NextRun result = open(files, outPath, inPath, headerPath, input);
        if (result != NextRun::ready) return result;
    }
    // A run changes the start values. Each begins with the same ones.
    if (isFirst)
        files.entries = input.entries;
    else
        input.entries = files.entries;
    return readRow(files, input);
}

static double valueOf(const MultiRunFiles::Output& output) {
    SignalRow& row = simInstance().run.row;
    const int i = output.index;
    switch (output.group) {
    case Group::X: return output.sign * row.X()[i];
    case Group::U: return output.sign * row.U()[i];
    case Group::Y: return output.sign * row.Y()[i];
    case Group::W: return output.sign * row.W()[i];
    case Group::D: return output.sign * row.XD()[i];
    case Group::P: return output.sign * blockVectors().DP[i];
    default: return 0;    // indicators and unknown names
    }
}

int multiRunWriteRow(MultiRunFiles& files, bool succeeded, bool announce) {
    if (announce) simMessage(0, "Completed one simulation.\n");
    std::string row;
    for (const MultiRunFiles::Output& output : files.outputs) {
        double value = succeeded ? valueOf(output) : 0;
        if (output.group == Column::terminal) value = succeeded;
        if (output.group == Column::time) value = simInstance().run.row.time();
        row += clocSprintf("%.17g", value) + ';';
    }
    if (!row.empty()) row.pop_back();
    return writeRow(files.out.get(), row + '\n');
}
