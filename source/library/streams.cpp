#include "library/streams.h"
#include "library/temporary_text.h"
#include "matrixop/string_arrays.h"
#include <cerrno>
#include <mutex>
#include <sys/stat.h>
#include <unordered_map>

// Streams that wait for the next line

namespace {
struct StreamCacheEntry {
    File stream;
    int linesRead = 0;
};
}    // namespace
static std::unordered_map<std::string, StreamCacheEntry> streamCache;
static std::mutex streamCacheLock;    // never held while a file is read, closed or an error is raised

void streamCacheStore(File stream, const char* fileName, int linesRead) {
    if (!*fileName) return;
    StreamCacheEntry entry{std::move(stream), linesRead};
    const std::lock_guard lock(streamCacheLock);
    // The swap moves a previous stream of that name into entry. Since lock is declared after
    // entry, it is released first, and the old stream is closed without the lock.
    std::swap(streamCache[fileName], entry);
}
static StreamCacheEntry takeStream(const char* fileName) {
    const std::lock_guard lock(streamCacheLock);
    const auto entry = streamCache.extract(fileName);
    // The entry leaves the map, so two threads do not get the same stream. An unknown name gives
    // an entry without a stream.
    return entry ? std::move(entry.mapped()) : StreamCacheEntry{};
}
void streamCacheClose(const char* fileName) { takeStream(fileName); }
void ModelicaInternal_closeFile(const char* fileName) { streamCacheClose(fileName); }

// The name may stand for another file since the stream was opened, or for none.
static bool isOpenOn(std::FILE* stream, const char* fileName) {
    struct stat opened, named;
    // Inode numbers are unique just within a device, so both are compared.
    return fstat(fileno(stream), &opened) == 0 && stat(fileName, &named) == 0 &&
           opened.st_ino == named.st_ino && opened.st_dev == named.st_dev;
}

// Opening

static void skipLines(std::FILE* stream, int lines) {
    for (int c; lines > 0 && (c = getc_unlocked(stream)) != EOF;) lines -= c == '\n';
}

File streamOpenForReading(const char* fileName, int linesToSkip) {
    auto [stream, linesRead] = takeStream(fileName);
    if (stream && !isOpenOn(stream.get(), fileName)) stream.reset();
    // With 5 lines read, a request to skip 7 goes on for 2 more, while one to skip 3 returns to
    // the start. If the stream cannot be rewound, the file is opened anew.
    if (stream && linesToSkip > 0 && linesToSkip >= linesRead)
        linesToSkip -= linesRead;
    else if (stream && std::fseek(stream.get(), 0, SEEK_SET) != 0)
        stream.reset();
    if (!stream) stream.reset(std::fopen(fileName, "r"));
    if (!stream)
        ModelicaFormatError("Not possible to open file \"%s\" for reading:\n%s\n", fileName,
                            std::strerror(errno));
    skipLines(stream.get(), linesToSkip);
    // stream is a structured binding, which a return does not move by itself.
    return std::move(stream);
}

File streamOpenForWriting(const char* fileName) {
    if (!*fileName) ModelicaError("fileName is an empty string.\nOpening of file is aborted\n");
    // A reader left in the cache could still hold old content in its buffer.
    ModelicaInternal_closeFile(fileName);
    File stream(std::fopen(fileName, "a"));
    if (!stream)
        ModelicaFormatError("Not possible to open file \"%s\" for writing:\n%s\n", fileName,
                            std::strerror(errno));
    return stream;
}

// Writing

void ModelicaInternal_print(const char* string, const char* fileName) {
    if (!*fileName) {
        ModelicaFormatMessage("%s\n", string);
        return;
    }
    File stream = streamOpenForWriting(fileName);
    // The text may be written as late as fclose, so its result is checked as well.
    if (std::fprintf(stream.get(), "%s\n", string) < 0 || std::fclose(stream.release()) != 0)
        ModelicaFormatError("Error when writing string to file \"%s\":\n%s\n", fileName,
                            std::strerror(errno));
}

// Reading

// False behind the last line.
static bool nextLine(std::FILE* stream, std::string& line) {
    line.clear();
    int c;
    while ((c = getc_unlocked(stream)) != EOF && c != '\n') line += char(c);
    // A last line without a newline counts, and nothing follows a final newline: "a\nb" and
    // "a\nb\n" both have 2 lines. This is decided before the '\r' goes, since a line of '\r' alone
    // is still a line.
    const bool found = c == '\n' || !line.empty();
    if (line.ends_with('\r')) line.pop_back();
    return found;
}
// nextLine stops at a failure as it does at the end, so callers ask here which it was.
static void checkReading(std::FILE* stream, const char* fileName, int lineNumber) {
    if (std::ferror(stream))
        ModelicaFormatError("Error when reading line %d from file\n\"%s\":\n%s\n", lineNumber, fileName,
                            std::strerror(errno));
}

int ModelicaInternal_countLines(const char* fileName) {
    const File stream = streamOpenForReading(fileName, 0);
    int lines = 0;
    for (std::string line; nextLine(stream.get(), line);) lines++;
    checkReading(stream.get(), fileName, lines + 1);
    return lines;
}

void ModelicaInternal_readFile(const char* fileName, const char** lines, int nLines) {
    const File stream = streamOpenForReading(fileName, 0);
    std::string line;
    for (int i = 0; i < nLines; i++) {
        // The result is not needed: if the file has fewer than nLines lines, the rest become empty
        // texts.
        nextLine(stream.get(), line);
        checkReading(stream.get(), fileName, i + 1);
        lines[i] = temporaryTextOrNull(line);
        if (!lines[i])
            ModelicaFormatError("Not enough memory to allocate string for reading line %d from file\n"
                                "\"%s\".\n(this file contains %d lines)\n",
                                i + 1, fileName, nLines);
    }
}
StringArray ModelicaInternal_readFileLines(const char* fileName) {
    const StringArray lines = StringAllocateVector(ModelicaInternal_countLines(fileName));
    ModelicaInternal_readFile(fileName, lines.data, lines.dims[0]);
    return lines;
}

const char* ModelicaInternal_readLine(const char* fileName, int lineNumber, int* endOfFile) {
    const auto fail = [&](const char* why) {
        ModelicaFormatError("Error when reading line %i from file\n\"%s\":\n%s", lineNumber, fileName, why);
    };
    if (lineNumber < 1) fail(std::strerror(EINVAL));
    File stream = streamOpenForReading(fileName, lineNumber - 1);
    std::string line;
    *endOfFile = !nextLine(stream.get(), line);
    // Comes before endOfFile is used, because a failed read can look like the end.
    if (std::ferror(stream.get())) fail(std::strerror(errno));
    if (*endOfFile) return "";

    const char* const text = temporaryTextOrNull(line);
    if (!text) fail("Not enough memory to allocate string for reading line.");
    // Stored last, so that after the end or a failure no stream stays in the cache. lineNumber
    // lines are passed now, which is just what a call for lineNumber + 1 asks to skip.
    streamCacheStore(std::move(stream), fileName, lineNumber);
    return text;
}
LineOfFile ModelicaInternal_readLineResult(const char* fileName, int lineNumber) {
    LineOfFile result;
    result.line = ModelicaInternal_readLine(fileName, lineNumber, &result.endOfFile);
    return result;
}
