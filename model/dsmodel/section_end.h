#pragma once
#include "dsmodel/model_in_use.h"

// Values from before an event and from accepted points, which the model reads later.

enum class SectionEnd { parameters, simulation, initialization };

// Ends a section. At events it finds the discrete variables that changed since the last time, which may ask
// for another pass, and the present values become the values before the next one. Between events none may
// change.
void modelPreUpdate(ModelCallArguments& call, SectionEnd end);

// The same at an accepted step between events: only the solutions are kept.
void modelPreUpdateEntry(const ModelInUse& model, ModelCallArguments& call);

// What an initialization begins with: start values, and first guesses for as long as nothing was accepted.
void startPreValues(ModelCallArguments& call);
void guessSolutions(ModelCallArguments& call);

// The variables that a homotopy leads along: keeps the values of a step that worked, and brings them back.
void acceptHomotopyValues(ModelCallArguments& call);
void restoreHomotopyValues(ModelCallArguments& call);
