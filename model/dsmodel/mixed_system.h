#pragma once
#include "model_call.h"
#include "variables/variables.h"
#include <span>
#include <vector>

// Equations that depend on flags, while the flags depend on the solution. They are solved again until no flag
// changes.
class MixedSystem {
public:
    enum class Section { initialization, simulation };
    struct Relations {
        int first, count;
    };    // the numbers of those that decide the flags

    MixedSystem(Section section, const Relations& relations)
        : section(section), relations(relations), differences(relations.count) {}

    // solve makes one pass and writes the variables; it returns false when it has found no solution. decide
    // sets the flags and returns whether one has changed. False: the call fails, leave the pass.
    template <class Solve, class Decide> bool run(ModelCallArguments& call, std::span<Real* const> variables,
                                                  const Solve& solve, const Decide& decide) {
        passes = 0;
        failed = false;
        again = true;
        while (beginPass(call)) {
            failed = !solve();
            const bool mayShorten = call.instance.eventModeWord && passes > 1;
            if (mayShorten) keepDifferences(call.instance);
            again = decide();
            const double share = mayShorten ? shareOfStep(call) : 1;
            if (call.instance.eventModeWord) move(variables, share);
            if (share < 1) {
                decide();
                again = true;
            }
        }
        return end(call);
    }

private:
    const Section section;
    const Relations relations;
    std::vector<double> differences, saved;    // after the pass before

    int passes;
    bool again, failed;

    bool beginPass(ModelCallArguments& call);
    bool repeatsFailure(ModelInstance& instance);
    bool startsHomotopy(ModelCallArguments& call);
    void giveUp(const ModelCallArguments& call);
    bool end(ModelCallArguments& call) const;

    void keepDifferences(const ModelInstance& instance);
    double shareOfStep(const ModelCallArguments& call) const;
    void move(std::span<Real* const> variables, double share);
};
