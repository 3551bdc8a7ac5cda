#pragma once

// The whole program, for the model that useModel has chosen. Returns its exit code.
int simMainEntry(int argc, char** argv);
