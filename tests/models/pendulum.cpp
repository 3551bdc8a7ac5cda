#include "dsmodel/component_vectors.h"
#include "dsmodel/guards.h"
#include "dsmodel/section_end.h"
#include "dsmodel/sections.h"
#include "models/models.h"

namespace {

struct Rod : Component {
    using Component::Component;
    Real length{"length", "Length of the rod [m]", parameter(1)};
    RealWithDer phi{"phi", "Angle from the lowest position [rad|deg]", state()};
    RealWithDer w{"w", "Angular velocity [rad/s]", state()};

    void swing(const Real& g) {
        phi.der = w;
        w.der = -divide(g, length, Expression("%1", g), Expression("%1", length)) * std::sin(phi);
    }
};

struct Pendulum {
    Real g{"g", "Gravity [m/s2]", parameter(9.81)};
    Rod rod{"rod"};
    Pendulum() { rod.phi = 1.5; }
};

struct Model {
    Declarations declarations;
    Pendulum pendulum;
    ComponentVectors vectors{declarations};
    std::vector<ModelVariableRecord> records = vectors.records();

    Model() { records.push_back({0, "rod.material", "steel", 0, 0, 0, 0, 0}); }
};
Model& model() {
    static Model model;
    return model;
}

void equations(ModelCallArguments& call) {
    Pendulum& pendulum = model().pendulum;
    model().vectors.run(call, [&] {
        sections(call, [&] {
            if (openLevel(call, 2)) pendulum.rod.swing(pendulum.g);
            modelPreUpdate(call, SectionEnd::simulation);
        });
    });
}

}    // namespace

const ModelDescription pendulumModel{
    .variables = [] { return std::span<const ModelVariableRecord>(model().records); },
    .equations = equations,
    .experiment = {.StopTime = 10, .Tolerance = 1e-7, .nInterval = 500}};
