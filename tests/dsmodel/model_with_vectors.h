/*
 * Stands in for the simulator around a model: it owns the vectors, the user structures and the
 * settings, and hands them to modelEvaluate. The computed level is kept from one call to the next,
 * so evaluate continues at the same point, while evaluateAnew begins at a new one.
 */
#pragma once
#include "dsmodel/evaluate.h"
#include "dsmodel/instance.h"

// A model with vectors of its own, which start with the values of its records.
struct ModelWithVectors {
    ModelInUse model;
    std::vector<double> DP, X, F, Y, U, W, Z;
    Duser DUSER;
    Iuser IUSER;
    RunSettings settings{.trace = 0};
    int computedLevel = 0;
    bool unseen = false;

    explicit ModelWithVectors(const ModelDescription& description) : model(prepareModel(description)) {
        // The lowest three bits of the flags choose the vector. Kinds 0 and 7 have none and are
        // skipped; the others are filled in the order of the records.
        std::vector<double>* const vectors[] = {nullptr, &DP, &X, &F, &Y, &U, &W};
        for (const ModelVariableRecord& r : description.variables()) {
            const int kind = r.flags & 7;
            if (kind > 0 && kind < 7) vectors[kind]->push_back(r.start);
        }
        // Each relation has two crossing functions.
        Z.resize(2 * description.relations);
        modelReset(model);
    }

    // The arguments point into this object, so they are good only while it lives and its vectors
    // keep their size. XD and F share one vector.
    ModelCallArguments arguments(int demand, double time) {
        return {.demandLevel = demand,
                .computedLevel = computedLevel,
                .time = time,
                .X = X.data(),
                .XD = F.data(),
                .U = U.data(),
                .DP = DP.data(),
                .F = F.data(),
                .Y = Y.data(),
                .W = W.data(),
                .Z = Z.data(),
                .DUSER = &DUSER,
                .IUSER = &IUSER,
                .unseen = unseen,
                .settings = &settings,
                .instance = modelInstance()};
    }
    int evaluate(int demand, double time = 0) {
        ModelCallArguments call = arguments(demand, time);
        modelEvaluate(model, call);
        // The call has its own copy of the level, so it is brought back for the next evaluation.
        computedLevel = call.computedLevel;
        return call.statusWord;
    }
    // At another point nothing is computed yet.
    int evaluateAnew(int demand, double time = 0) {
        computedLevel = 0;
        return evaluate(demand, time);
    }
};
