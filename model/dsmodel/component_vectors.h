#pragma once
#include "dsmodel/sections.h"
#include "variables/declarations.h"
#include <span>
#include <utility>

// Gives the components of a model their values. Their variables stay at one place, in the vectors of the
// block; states and inputs, which the caller keeps elsewhere every time, are copied.
class ComponentVectors {
public:
    explicit ComponentVectors(Declarations& declarations);

    // Until the model runs its variables hold their start values. This takes them, once: later ones are
    // refused.
    std::vector<ModelVariableRecord> records();

    size_t states() const { return own[int(Kind::state)].size(); }
    int stateIndex(const Variable& variable) const;    // refuses other variables

    // What the block doesn't hold.
    std::array<std::span<std::byte>, 3> keptBytes();

    // Where a run starts, the equations have to compute everything anew. What they forget is refused by name.
    template <class Pass> void run(ModelCallArguments& call, const Pass& pass) {
        if (std::exchange(hasNewRecords, false)) refuseLateStarts();
        const AtFixedPlace during(*this, call);
        startAnew(call);
        pass();
        if (initial(call) && passGoesOn(call)) needValues();
    }
    template <class Pass>
    void runPart(ModelCallArguments& call, const Pass& pass) {    // it may leave out some
        const AtFixedPlace during(*this, call);
        pass();
    }

private:
    class AtFixedPlace {
    public:
        AtFixedPlace(ComponentVectors& vectors, ModelCallArguments& call);
        ~AtFixedPlace();

    private:
        ComponentVectors& vectors;
        ModelCallArguments& call;
        const Declarations::InUse names;
        double *const X, *const U;
    };

    // Variables that change at events only start with these values, not with the last ones of another run.
    struct Lasting {
        Kind kind;
        int index;
        double start;
    };
    std::vector<Lasting> lasting;

    // What the equations compute, side by side in the vector of its kind.
    struct Computed {
        Kind kind;
        int begin, end;
        double mark;
    };
    std::vector<Computed> computed;
    void sort(const Declaration& d, double start);
    void startAnew(ModelCallArguments& call);
    bool hasNewRecords = false;
    void refuseLateStarts() const;
    void needValues() const;
    std::string missingOnes(bool states) const;

    Declarations& declarations;
    std::array<std::vector<double>, 7> own;    // by Kind: states, inputs, kept values, and at first the rest
    std::array<double*, 7> places{};
    void bind(const ModelCallArguments& call);
};

// The same records. Two variables of one name are refused.
std::vector<ModelVariableRecord> withoutTwins(std::vector<ModelVariableRecord> records);

// The description of a model of components, from what they declare. Model& model() has their declarations and
// vectors.
template <auto& model>
ModelDescription describe(void (*equations)(ModelCallArguments&), const DefaultExperiment& experiment) {
    const Declarations& declared = model().declarations;
    return {.variables =
                [] {
                    static const std::vector<ModelVariableRecord> records =
                        withoutTwins(model().vectors.records());
                    return std::span(records);
                },
            .equations = equations,
            .relations = declared.last(Numbered::relation),
            .whenClauses = declared.count(Numbered::whenClause),
            .delays = declared.count(Numbered::delay),
            .nonlinearSystems = declared.last(Numbered::nonlinearSystem),
            .experiment = experiment,
            .keptValues =
                [] {
                    static const std::array places = model().vectors.keptBytes();
                    return std::span<const std::span<std::byte>>(places);
                }};
}
