/*
 * Enters methods 8, 9 and 15 in the shared suites; the tests of state events take just 8 and 9.
 */
#include "method_suites.h"

static const auto methods = testing::Values(TestedMethod{8}, TestedMethod{9}, TestedMethod{15});
INSTANTIATE_TEST_SUITE_P(DASSL, AnyMethod, methods);
INSTANTIATE_TEST_SUITE_P(DASSL, VariableSteps, methods);
INSTANTIATE_TEST_SUITE_P(DASSL, StiffProblems, methods);
INSTANTIATE_TEST_SUITE_P(DASSL, StateEvents, testing::Values(TestedMethod{8}, TestedMethod{9}));
