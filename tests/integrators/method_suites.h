#pragma once
#include "integration.h"
#include <gtest/gtest.h>
#include <ostream>

// What the methods have in common is tested once. A method joins with a line in its own test file:
// INSTANTIATE_TEST_SUITE_P(DOPRI5, VariableSteps, testing::Values(TestedMethod{5}));
struct TestedMethod {
    int number;
    bool backwards = true;      // can go back in time
    double eventTime = 1e-6;    // how exactly it meets state events, with tolerances of 1e-10
};
inline std::ostream& operator<<(std::ostream& stream, const TestedMethod& method) {
    return stream << "method " << method.number;
}

class MethodSuite : public testing::TestWithParam<TestedMethod> {
protected:
    const int method = GetParam().number;
};
class AnyMethod : public MethodSuite {};        // fixed steps too
class VariableSteps : public MethodSuite {};    // by an error estimate
class StiffProblems : public MethodSuite {};
class StateEvents : public MethodSuite {};
