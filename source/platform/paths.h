#pragma once
#include <string>

std::string executablePath();                                 // whole; empty if the system does not tell
bool sameFile(const std::string& a, const std::string& b);    // also when it does not exist yet
