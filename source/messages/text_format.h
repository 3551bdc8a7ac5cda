#pragma once
#include <cstdio>
#include <string>

// Numbers to and from text, with a decimal point in every locale.

[[gnu::format(printf, 1, 2)]] std::string clocSprintf(const char* format, ...);
[[gnu::format(printf, 2, 3)]] int clocFprintf(std::FILE* stream, const char* format, ...);

// How many values were read, or EOF.
[[gnu::format(scanf, 2, 3)]] int clocSscanf(const std::string& text, const char* format, ...);
int clocScanDouble(std::FILE* stream, double& value);

int clocAtoi(const std::string& text);    // 0 without a number, else the nearest int
