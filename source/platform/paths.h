#pragma once
#include <string>

std::string wholePath(const std::string& path);    // behind all links; empty if the system does not tell
std::string executablePath();                      // whole; empty if the system does not tell
bool sameFile(const std::string& a, const std::string& b);    // also when it does not exist yet
