#pragma once
#include "initial/initial_problem.h"
#include <functional>

// How a search for initial values ended, apart from what its solver says.
enum class SearchEnd {
    settled,          // no event happens at what was found
    endlessEvents,    // there is always another one
    noValues,         // the model cannot be evaluated there
    eventFailed,      // nor does it get past an event there; no other solver can help
    notStarted        // the search itself gave up
};

std::string ivpReasonOfEnd(SearchEnd);    // why something that a solver found is no solution

// Searches, lets the model handle the events that lie between the start and what was found, and searches
// again from there.
SearchEnd ivpSearchThroughEvents(IvpData&, int mostPasses, const std::function<bool()>& search);
