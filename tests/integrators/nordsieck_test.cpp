#include "method_suites.h"

INSTANTIATE_TEST_SUITE_P(LSODAR, AnyMethod, testing::Values(TestedMethod{4}));
INSTANTIATE_TEST_SUITE_P(LSODAR, VariableSteps, testing::Values(TestedMethod{4}));
INSTANTIATE_TEST_SUITE_P(LSODAR, StiffProblems, testing::Values(TestedMethod{4}));
INSTANTIATE_TEST_SUITE_P(LSODAR, StateEvents, testing::Values(TestedMethod{4, true, 1e-8}));
INSTANTIATE_TEST_SUITE_P(LSODE1, AnyMethod, testing::Values(TestedMethod{2}));
INSTANTIATE_TEST_SUITE_P(LSODE1, VariableSteps, testing::Values(TestedMethod{2}));
INSTANTIATE_TEST_SUITE_P(LSODE2, AnyMethod, testing::Values(TestedMethod{3}));
INSTANTIATE_TEST_SUITE_P(LSODE2, VariableSteps, testing::Values(TestedMethod{3}));
INSTANTIATE_TEST_SUITE_P(LSODE2, StiffProblems, testing::Values(TestedMethod{3}));
