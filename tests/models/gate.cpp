#include "dsmodel/component_vectors.h"
#include "dsmodel/relations.h"
#include "dsmodel/section_end.h"
#include "dsmodel/sections.h"
#include "models/models.h"

namespace {

struct Gate {
    RealWithDer x{"x", "How long the gate was open last [s]", state(0)};
    Real u{"u", "Above 0.5 the gate is open", Given(Kind::input)};
    Boolean isOpen{"isOpen", "=true while the gate is open"};
    const OwnRelation opening = 1;
    const OwnClause opens;

    void measure() {
        isOpen = greater(opening, u, 0.5);
        x.der = isOpen;
    }
    // The integrator begins anew where a relation changes or a time event comes. A clause that sets a state
    // on another condition has to ask for it: runningInstance().whenFired = 1.
    void changeStates() {
        if (whenFires(opens, isOpen)) x = 0;
    }
};

struct Model {
    Declarations declarations;
    Gate gate;
    ComponentVectors vectors{declarations};
};
Model& model() {
    static Model model;
    return model;
}

void equations(ModelCallArguments& call) {
    Gate& gate = model().gate;
    model().vectors.run(call, [&] {
        sections(call, [&] {
            if (openLevel(call, 2)) gate.measure();
            if (openLevel(call, 4)) gate.changeStates();
            modelPreUpdate(call, SectionEnd::simulation);
        });
    });
}

}    // namespace

const ModelDescription gateModel = describe<model>(equations, {.StopTime = 1});
