/*
 * Times evaluations of two models without variables: one whose equations do nothing at all, and
 * one that passes through the sections and levels of a model but computes nothing there. Set
 * against the first line of output, the others show what this passage costs for different demands.
 */
#include "dsmodel/model_with_vectors.h"
#include "dsmodel/section_end.h"
#include "dsmodel/sections.h"
#include <chrono>
#include <cstdio>

// What the frame around the equations of a model costs.

static std::span<const ModelVariableRecord> variables() { return {}; }
static void nothing(ModelCallArguments&) {}
static void allSections(ModelCallArguments& call) {
    sections(call, [&] {
        for (int level = 1; level <= 4; level++) openLevel(call, level);
        modelPreUpdate(call, SectionEnd::simulation);
    });
}

static void measure(const char* name, const ModelDescription& description, int demand) {
    ModelWithVectors model(description);
    // Runs once outside the timing, so that the measured calls follow an initialized model.
    model.evaluate(Demand::initialization);
    constexpr int calls = 2'000'000;
    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < calls; i++) model.evaluateAnew(demand);
    const std::chrono::duration<double, std::nano> time = std::chrono::steady_clock::now() - start;
    std::printf("%-32s %6.1f ns a call\n", name, time.count() / calls);
}

int main() {
    measure("without equations", {.variables = variables, .equations = nothing}, Demand::derivatives);
    // Declares 117 relations although allSections evaluates none, so whatever the surrounding code
    // does for relations counts in the three measurements below.
    const ModelDescription blocks{.variables = variables, .equations = allSections, .relations = 117};
    measure("100 empty blocks, derivatives", blocks, Demand::derivatives);
    measure("100 empty blocks, crossings", blocks, Demand::crossings);
    measure("100 empty blocks, event", blocks, Demand::event);
}
