#pragma once
#include "model_call.h"
#include "variables/declarations.h"
#include <span>

// Gives the components of a model their values. Their variables stay at one place, in the vectors of the
// block; states and inputs, which the caller keeps elsewhere every time, are copied.
class ComponentVectors {
public:
    // Until the first call the variables hold their start values.
    explicit ComponentVectors(Declarations& declarations);
    std::vector<ModelVariableRecord> records() const;

    size_t states() const { return own[int(Kind::state)].size(); }
    int stateIndex(const Variable& variable) const;    // refuses other variables

    // What the block doesn't hold.
    std::array<std::span<double>, 3> keptValues();

    // Gives the variables that change at events only their start values again, within run.
    void startAnew();

    template <class Pass> void run(ModelCallArguments& call, const Pass& pass) {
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

    // Variables that change at events only keep their last values, also those of another run.
    struct Lasting {
        Kind kind;
        int index;
        double start;
    };
    std::vector<Lasting> lasting;

    Declarations& declarations;
    std::array<std::vector<double>, 7> own;    // by Kind: states, inputs, kept values, and at first the rest
    std::array<double*, 7> places{};
    void bind(const ModelCallArguments& call);
};
