#pragma once
#include "instance/sim_instance.h"
#include "models/models.h"
#include "signals/signal_queries.h"

// A model in an instance of its own, with the vectors that a run would have, and all messages.
struct ModelUnderTest {
    explicit ModelUnderTest(const ModelDescription& model) {
        simSetInstance(instance);
        instance.log.messageCallback = [this](int, const std::string& text) {
            messages += text;
            return 0;
        };
        original = model.equations;
        runs = 0;
        description = model;
        description.equations = [](ModelCallArguments& call) {
            runs++;
            original(call);
        };
        useModel(description);
    }
    ~ModelUnderTest() { simClearInstance(); }

    int setUp() {
        const int failed = dsblockSetup(setup);
        X = setup.X;
        XD = setup.XD;
        U.assign(setup.NU, 0);
        HCROSS.assign(setup.NZ, 0);
        runSettings().trace = 0;
        return failed;
    }
    int start(double T = 0) { return blockS({T, X.data(), XD.data(), U.data()}, TEVENT, HCROSS.data()); }

    // Calls a function of the block for values, at a point that is new unless said otherwise.
    template <class Block> std::vector<double> values(Block block, double T = 0, bool newPoint = true) {
        if (newPoint) info = {};
        std::vector<double> result(X.size() + 100, -77);
        status = block(info, {T, X.data(), XD.data(), U.data()}, result.data());
        while (!result.empty() && result.back() == -77) result.pop_back();
        return result;
    }
    EventOutcome event(double T = 0) { return blockV(info, {T, X.data(), XD.data(), U.data()}, TEVENT); }

    SimInstance instance;
    ModelDescription description;
    ModelSetup setup;
    std::vector<double> X, XD, U;
    std::vector<int> HCROSS;
    CallInfo info;
    double TEVENT = 0;
    int status = 0;
    std::string messages;

    static inline int runs = 0;    // of the equations
    static inline void (*original)(ModelCallArguments&) = nullptr;
};
