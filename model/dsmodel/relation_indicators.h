#pragma once
#include "late_text.h"
#include "model_instance.h"

// One evaluation of a relation between a left and a right side. Its truth changes at events only, and not
// before the difference of the sides has passed the switching point by some distance.
struct RelationTest {
    LateText relation, difference;    // "h < 0" and "(h)-(0)"
    int number = -1;                  // in the event log; below 1: not there
    bool less = false, negate = false;
    double eventEpsilon = 1e-10;
    double largestEpsilon = 1e-4;    // to which a relation that keeps switching may widen its distance
    int trace = 0;
    bool initCall = false, eventMode = false;
    bool allDemanded = false;       // the call wants all crossing functions
    bool firstIteration = false;    // of an event
    bool late = false;              // the iteration should have ended by now
};

// Decides the truth from value, offset and state of the relation. True: it has changed.
bool eventRelationIndicatorScaled(Relation& relation, const RelationTest& test);

// The same between events too, for relations that compute their pair of crossing functions here. They keep
// their truth only after the difference was once large.
bool eventRelationIndicator(Relation& relation, const RelationTest& test, double* crossingFunctions);
