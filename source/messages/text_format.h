#pragma once
#include <cstdio>
#include <string>

// Numbers as text, with a decimal point in every locale.
[[gnu::format(printf, 1, 2)]] std::string clocSprintf(const char* format, ...);
[[gnu::format(printf, 2, 3)]] int clocFprintf(std::FILE* stream, const char* format, ...);
