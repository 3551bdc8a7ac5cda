#pragma once
#include "signals/signal_table.h"

// The start values of the current instance's model, in the table that an experiment file holds.

// Once all variables are defined. A second call changes nothing.
void sigBuildInitialTables();

int usualKind(int category);    // fixed, or free where the model computes the value

// number: from 1 within the category. initialKind: as declared; 1 fixed, 2 desired, 3 free, 0 as usual.
void sigSetStartValues(int category, int number, double value, double min, double max, double nominal,
                       int initialKind);
void sigDerivativeStartValues(double* XD);

// The entry of a variable, or -1: aliases and indicators have none.
int sigFindInitial(std::string_view name);
