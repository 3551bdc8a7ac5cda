#pragma once
#include "driver/options.h"

// The files of one call.
std::string inputFile(const Options&);
std::string outputFile(const Options&, const std::string& usual);

bool startsRun(const Options&);    // others only write an experiment or a text

enum class FileKind { experiment, matrices, trajectory, table, other };    // the first two are written whole

// What a call reads it never removes. It may write over it only what is of the same kind: the result of a
// search for initial values may replace its experiment. Returns the complaint, or an empty text.
std::string overwriteComplaint(const Options&, const std::string& path, FileKind);
std::string overwriteComplaint(const Options&);    // about all outputs that are known from the start

std::vector<std::string> resultFiles(const Options&);    // that no other run may write meanwhile

// The results of earlier runs that this one is to replace.
void removeStaleFiles(const Options&);
