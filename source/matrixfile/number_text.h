#pragma once
#include <string>

// Numbers as text, the same as printf writes them in the C locale, and several times faster.

void appendInteger(std::string& text, long long value, int width, int blanksBehind = 0);    // %*lld
void appendScientific(std::string& text, double value, int width, int precision);           // %*.*E
int digitCount(unsigned long long value);
