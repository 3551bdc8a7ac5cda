#pragma once
#include <string>

// A number as expressions of the model have it: 0.3 or 3.0.
struct Literal {
    double value;
    operator std::string() const;
};
inline std::string nameOf(const Literal& number) { return number; }
