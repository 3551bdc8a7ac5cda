/*
 * Sends messages to a callback if there is one, or else to the log streams and the console.
 * simOpenLog sets the streams, and simWriteMessage chooses between them; simMessage adds headers
 * and simPutMessage line ends. They share the MessageLog of simInstance, where a null stream means
 * that its kind of message is dropped. simCloseLog detaches the streams before it closes the file,
 * because a failure to close is itself reported through simWriteMessage.
 */
#include "messages/log.h"
#include "instance/sim_instance.h"
#include "messages/text_format.h"
#include <algorithm>
#include <cerrno>
#include <cstring>
#include <ctime>

static const char noLog[] = "nolog";

// Writes line by line, because the prefix belongs in front of each. atLineStart lasts from call to
// call: after a text without a line end, the next one continues the line and gets no prefix there.
static void writeLines(MessageLog& log, std::FILE* stream, const std::string& text) {
    for (size_t begin = 0; begin < text.size();) {
        // Without a further line end, find gives npos and the minimum picks the last character, so
        // the piece ends with the text.
        const size_t end = std::min(text.find('\n', begin), text.size() - 1) + 1;
        if (log.linePrefix && log.atLineStart) std::fprintf(stream, "%s | ", log.programName.c_str());
        std::fwrite(text.data() + begin, 1, end - begin, stream);
        log.atLineStart = text[end - 1] == '\n';
        begin = end;
    }
}

int simOpenLog(const std::string& programPath, const std::string& logPath) {
    MessageLog& log = simInstance().log;
    log.infoStream = log.errorStream = nullptr;
    log.file.reset();
    log.atLineStart = true;
    log.programName = simBaseName(programPath);
    log.logPath = logPath;
    // Both streams stay null here, so simWriteMessage drops errors too, unless a callback is set.
    if (logPath.empty() || logPath == noLog) return 0;

    log.file.reset(std::fopen(logPath.c_str(), "w"));
    if (!log.file) {
        const std::string reason = std::strerror(errno);
        log.infoStream = stdout;
        log.errorStream = stderr;
        simWriteMessage(2, "Log file \"" + logPath + "\" cannot be opened: " + reason + "\n");
        return 0;
    }
    log.infoStream = log.errorStream = log.file.get();

    const std::time_t now = std::time(nullptr);
    std::string created = std::ctime(&now);
    // ctime ends its text with a line end, which the bracket replaces.
    created.back() = ')';
    writeLines(log, log.infoStream,
               "Log-file of program " + programPath + "\n(generated: " + created + "\n\n");
    return 1;
}

int simCloseLog(int mode) {
    MessageLog& log = simInstance().log;
    int result = 0;
    if (log.file) {
        // What goes wrong from now on stands on the console alone.
        if (log.infoStream == log.file.get()) log.infoStream = nullptr;
        if (log.errorStream == log.file.get()) log.errorStream = stderr;
        if (!simCloseText(log.file, log.logPath)) result = EOF;
    }
    // After a fatal signal the other streams are left as they are. The console need not take anything.
    if (mode != 2) std::fflush(nullptr);
    return result;
}

bool simCloseText(File& file, const std::string& path) {
    if (!file) return true;
    // The error flag must be read before fclose ends the stream. It tells of earlier failed
    // writes, which fclose itself need not report.
    const bool isCut = std::ferror(file.get()), isClosed = std::fclose(file.release()) == 0;
    if (isClosed && !isCut) return true;
    const char* reason = isClosed ? "a part of the text was refused" : std::strerror(errno);
    simWriteMessage(2, "Could not write to file \"" + path + "\": " + reason + ".\n");
    return false;
}

void simFlushMessages() {
    std::FILE* const log = simInfoStream();
    if (log) std::fflush(log);
    std::fflush(stdout);
}

void simSetLinePrefix() { simInstance().log.linePrefix = true; }
void simDropInformation() { simInstance().log.infoStream = nullptr; }
std::FILE* simInfoStream() { return simInstance().log.infoStream; }
std::string simProgramName() { return simInstance().log.programName; }

// Without a separator npos + 1 wraps to 0, and the whole path is the name.
std::string simBaseName(const std::string& path) { return path.substr(path.find_last_of("/\\") + 1); }

int simWriteMessage(int type, const std::string& text) {
    MessageLog& log = simInstance().log;
    if (log.messageCallback) return log.messageCallback(type, text);
    if (log.outputSuppressed) return 0;

    const bool error = type == 1 || type == 2;
    std::FILE *stream = error ? log.errorStream : log.infoStream, *console = error ? stderr : stdout;
    if (!stream) return 0;
    // Errors come at once, so what was said before them comes too.
    if (error) std::fflush(stdout);
    writeLines(log, stream, text);
    // What goes to a log file is repeated on the console, except with line prefixes. If the stream
    // is the console itself, the text would appear twice.
    if (!log.linePrefix && stream != console) std::fwrite(text.data(), 1, text.size(), console);
    return 0;
}

// A warning or error goes out in three calls, as header, text and closing line end, and the result
// is that of the last.
int simMessage(int level, const std::string& text) {
    const bool headed = level == 1 || level == 2;
    if (headed) {
        const char* kind = level == 1 ? "Warning" : "Error";
        simWriteMessage(level, clocSprintf("\n... %s message from %s\n", kind, simProgramName().c_str()));
    }
    const int result = simWriteMessage(level, text);
    return headed ? simWriteMessage(level, "\n") : result;
}

int simConsoleWrite(const std::string& text) {
    simMessage(0, text.substr(0, 998) + '\n');
    return 0;
}

int simPutText(const std::string& text) { return simPutMessage(0, text); }
void modelMessage(const std::string& text) { simPutText(text); }

int simPutMessage(int type, const std::string& text) {
    const MessageLog& log = simInstance().log;
    // The callback gets the text in one call, uncut and without a line end, while simConsoleWrite
    // keeps 998 characters and adds one.
    if (log.messageCallback) return log.messageCallback(type, text);
    if (type == 0) return simConsoleWrite(text);
    simWriteMessage(type, text);
    return simWriteMessage(type, "\n");
}
