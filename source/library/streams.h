#pragma once
#include "array_records.h"
#include "platform/file.h"

// Text files for model code. A line that was read leaves its stream open, so that the next one is at hand.
// What fails is a model error with the system's reason, after the stream was closed.

void ModelicaInternal_print(const char* string, const char* fileName);    // without a file name into the log
int ModelicaInternal_countLines(const char* fileName);
void ModelicaInternal_readFile(const char* fileName, const char** lines, int nLines);
StringArray ModelicaInternal_readFileLines(const char* fileName);
void ModelicaInternal_closeFile(const char* fileName);

// Lines count from 1 and come without their end. Behind the last one the line is empty.
const char* ModelicaInternal_readLine(const char* fileName, int lineNumber, int* endOfFile);
struct LineOfFile {
    const char* line;
    int endOfFile;
};
LineOfFile ModelicaInternal_readLineResult(const char* fileName, int lineNumber);

File streamOpenForReading(const char* fileName, int linesToSkip);
File streamOpenForWriting(const char* fileName);    // at the end of the file
void streamCacheStore(File stream, const char* fileName, int linesRead);
void streamCacheClose(const char* fileName);
