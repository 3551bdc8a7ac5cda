#pragma once
#include "platform/file.h"
#include <functional>
#include <string>

// Where messages go. Types and levels: 0 information, 1 warning, 2 error.
struct MessageLog {
    File file;
    std::FILE *infoStream = nullptr, *errorStream = nullptr;
    std::string logPath = "?????", programName = "?????";
    bool linePrefix = false, atLineStart = true, outputSuppressed = false;
    std::function<int(int type, const std::string& text)> messageCallback;
};

int simOpenLog(const std::string& programPath, const std::string& logPath);
int simCloseLog(int mode);
// Closes a file with text. False: it lacks a part, which is an error with a message.
bool simCloseText(File& file, const std::string& path);
void simFlushMessages();    // so that they can be read now
void simSetLinePrefix();
void simDropInformation();    // warnings and errors stay
std::string simBaseName(const std::string& path);

int simMessage(int level, const std::string& text);        // with a header for warnings and errors
int simWriteMessage(int type, const std::string& text);    // as it stands
int simConsoleWrite(const std::string& text);              // one line of information
int simPutText(const std::string& text);                   // the same, for a host too
void modelMessage(const std::string& text);                // from the model and its run
int simPutMessage(int type, const std::string& text);
std::FILE* simInfoStream();
std::string simProgramName();
