#pragma once

// From a model to a run that aadsbs can carry on. Each returns 0, or 1 after a message.

int integInit();          // sets the model up; the settings become those that it proposes
int integModelStart();    // starts the model at the start values
int integPrepare();       // once the initial values are found: grid, method, first time event

double integStartTime();    // of a run with the present settings
void integStartRow();       // the row gets the time and the states that the run starts with
