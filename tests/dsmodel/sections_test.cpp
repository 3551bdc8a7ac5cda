/*
 * Checks which sections of the model equations run in a given call. The functions that open a
 * section decide from the words of the instance, the demand, the level already computed and the
 * homotopy parameter, and they record in the call the level they reach. The second test checks the
 * frame around all sections, which skips its body when the pass must not go on and hands over the
 * error code in either case.
 */
#include "dsmodel/scripted_model.h"
#include "dsmodel/sections.h"
#include <gtest/gtest.h>

namespace {

// The words of a call that decide which sections run.
struct Situation {
    const char* name;
    int demand = Demand::derivatives, computedLevel = 0;
    int initCall = 0, newInit = 0, eventMode = 0, knownValues = 0;
    int homotopyActive = 0;
    // At 1 the homotopy has arrived at the actual equations, so rows that do not set it describe
    // an ordinary call.
    double lambda = 1;
    // What is open: initial pass, new parameters, initial equations, start values, levels 1 to 4.
    const char* open;
};
// Levels open from the one after computedLevel up to the demanded one: derivatives after outputs
// open level 2 alone. Crossing functions and events start again from level 1 even if everything
// was computed. Within a homotopy, new parameters and start values are taken at lambda 0 and not
// again at 0.5, while the initial equations are solved at both.
const Situation situations[] = {
    {.name = "start", .demand = 0, .initCall = 1, .newInit = 1, .eventMode = 1, .open = "11111111"},
    {.name = "start from known values",
     .demand = 0,
     .initCall = 1,
     .newInit = 1,
     .eventMode = 1,
     .knownValues = 1,
     .open = "11001111"},
    {.name = "homotopy at its start",
     .demand = 0,
     .initCall = 1,
     .newInit = 1,
     .eventMode = 1,
     .homotopyActive = 1,
     .lambda = 0,
     .open = "11111111"},
    {.name = "homotopy on its way",
     .demand = 0,
     .initCall = 1,
     .newInit = 1,
     .eventMode = 1,
     .homotopyActive = 1,
     .lambda = 0.5,
     .open = "10101111"},
    {.name = "second pass of a start", .demand = 0, .eventMode = 1, .open = "00001111"},
    {.name = "outputs", .demand = 1, .open = "00001000"},
    {.name = "derivatives after outputs", .computedLevel = 1, .open = "00000100"},
    {.name = "derivatives again", .computedLevel = 2, .open = "00000000"},
    {.name = "crossing functions after everything", .demand = 4, .computedLevel = 4, .open = "00001111"},
    {.name = "event", .demand = 5, .computedLevel = 4, .eventMode = 1, .open = "00001111"},
};

TEST(Sections, OpenWhenTheyAreWanted) {
    // The order must be that of the characters in `open` and of the entries in `levels`.
    const std::function<bool(ModelCallArguments&)> starts[] = {
        openInitialPass,
        openNewParameters,
        openInitialEquations,
        openStartValues,
        [](ModelCallArguments& call) { return openLevel(call, 1); },
        [](ModelCallArguments& call) { return openLevel(call, 2); },
        [](ModelCallArguments& call) { return openLevel(call, 3); },
        [](ModelCallArguments& call) { return openLevel(call, 4); }};
    const int levels[] = {0, -1, 0, 0, 1, 2, 3, 4};    // computed then; -1: as before

    for (const Situation& s : situations) {
        for (size_t i = 0; i < std::size(starts); i++) {
            // Instance and call are new for each function, because opening a section changes
            // computedLevel and would influence the next one.
            ModelInstance m;
            m.initCallWord = s.initCall;
            m.newInitWord = s.newInit;
            m.eventModeWord = s.eventMode;
            m.homotopyActive = s.homotopyActive;
            m.homotopyLambda = s.lambda;
            Duser DUSER;
            Iuser IUSER;
            IUSER.knownValues = s.knownValues;
            ModelCallArguments call{.demandLevel = s.demand,
                                    .computedLevel = s.computedLevel,
                                    .DUSER = &DUSER,
                                    .IUSER = &IUSER,
                                    .instance = m};

            const bool open = s.open[i] == '1';
            EXPECT_EQ(starts[i](call), open) << s.name << ", start " << i;
            // A section that stays closed must leave the level alone, or later sections would take
            // their values for computed.
            EXPECT_EQ(call.computedLevel, open && levels[i] >= 0 ? levels[i] : s.computedLevel)
                << s.name << ", start " << i;
        }
    }
}

TEST(Sections, RunWhileThePassGoesOn) {
    // A request to terminate lets the pass finish. A model error, a homotopy step or a requested
    // restart skips the rest of it.
    const struct {
        int restartRequest, status;
        bool run;
    } cases[] = {{0, 0, true},
                 {0, Status::terminate, true},
                 {0, Status::modelError, false},
                 {0, Status::homotopyStep, false},
                 {1, 0, false}};
    for (const auto& c : cases) {
        ModelInstance m;
        m.restartRequest = c.restartRequest;
        // An error code alone does not stop the sections, as the first row shows. It replaces the
        // status of the call even when the body was skipped.
        m.errorCode = 7;
        ModelCallArguments call{.statusWord = c.status, .instance = m};
        bool ran = false;
        sections(call, [&] { ran = true; });
        EXPECT_EQ(ran, c.run) << c.status;
        EXPECT_EQ(call.statusWord, 7);
    }
}

}    // namespace
