#pragma once
#include "dsmodel/model_error.h"
#include "variables/declarations.h"
#include <cmath>
#include <cstring>
#include <gtest/gtest.h>

// Values for the components of a test, which are declared before this. What equations have to compute is NaN
// until they run, so a missing step shows.
class Values {
public:
    explicit Values(Declarations& declarations) {
        std::array<double*, 7> addresses;
        for (size_t kind = 0; kind < vectors.size(); kind++) {
            vectors[kind] = declarations.startValues(Kind(kind));
            addresses[kind] = vectors[kind].data();
        }
        declarations.bind(addresses);
        for (const Declaration& d : declarations.variables) {
            if (d.kind == Kind::auxiliary && !d.isConstant) vectors[int(d.kind)][d.index] = NAN;
        }
    }

    // The vector in which the variables of a kind stand by their declarations' index.
    std::vector<double>& operator[](Kind kind) { return vectors[int(kind)]; }

private:
    std::array<std::vector<double>, 7> vectors;
};

// The next number in double precision; a zero changes its sign. An equation that writes the variable takes
// the nudge back.
inline double nudged(double value) { return value == 0 ? -value : std::nextafter(value, 2 * value); }
inline bool isSame(double a, double b) { return std::memcmp(&a, &b, sizeof a) == 0; }

inline void expectNear(const Vector& v, const Vector& expected, double tolerance, const char* what) {
    EXPECT_NEAR(v.x, expected.x, tolerance) << what << ".x";
    EXPECT_NEAR(v.y, expected.y, tolerance) << what << ".y";
    EXPECT_NEAR(v.z, expected.z, tolerance) << what << ".z";
}

// The report with which the model ends the work, or "none".
std::string reportOf(auto work) {
    try {
        work();
    } catch (const ModelError& error) {
        return error.text;
    }
    return "none";
}
