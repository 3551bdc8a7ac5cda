/*
 * Helpers shared by the tests: comparison of vectors and matrices element by element, and capture
 * of the text of a ModelError. A tolerance of 0 demands equal values, and NAN fails with any
 * tolerance.
 */
#pragma once
#include "dsmodel/model_error.h"
#include "variables/vector.h"
#include <gtest/gtest.h>

inline void expectNear(const Vector& v, const Vector& expected, double tolerance, const char* what = "") {
    EXPECT_NEAR(v.x, expected.x, tolerance) << what << " x";
    EXPECT_NEAR(v.y, expected.y, tolerance) << what << " y";
    EXPECT_NEAR(v.z, expected.z, tolerance) << what << " z";
}
inline void expectNear(const Matrix& m, const Matrix& expected, double tolerance, const char* what = "") {
    expectNear(m.e_x, expected.e_x, tolerance, what);
    expectNear(m.e_y, expected.e_y, tolerance, what);
    expectNear(m.e_z, expected.e_z, tolerance, what);
}

// The report with which the work ends, or "none".
std::string reportOf(auto work) {
    try {
        work();
    } catch (const ModelError& error) {
        // Other exceptions are not caught here and reach the test framework.
        return error.text;
    }
    return "none";
}
