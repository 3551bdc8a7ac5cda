/*
 * Swings a pendulum that is put together from components: the rod holds angle and angular
 * velocity, gravity belongs to the pendulum around it. The single Model object comes into being at
 * the first call of model(), and equations() evaluates it through its ComponentVectors.
 */
#include "dsmodel/component_vectors.h"
#include "dsmodel/guards.h"
#include "dsmodel/section_end.h"
#include "dsmodel/sections.h"
#include "models/models.h"

namespace {

struct Rod : Component {
    using Component::Component;
    Real length{"length", "Length of the rod [m]", parameter(1)};
    RealWithDer phi{"phi", "Angle from the lowest position [rad|deg]", state(1.5)};
    RealWithDer w{"w", "Angular velocity [rad/s]", state(0)};

    void swing(const Real& g) {
        phi.der = w;
        // At the start, with phi = 1.5, g = 9.81 and length = 1, this is -9.81 * sin(1.5) = -9.79.
        w.der = -divide(g, length, Expression("%1", g), Expression("%1", length)) * std::sin(phi);
    }
};

struct Pendulum {
    Real g{"g", "Gravity [m/s2]", parameter(9.81)};
    Rod rod{"rod"};
};

struct Model {
    // Members are constructed in this order: declarations first, and vectors, which is built from
    // it, only after the variables of the pendulum exist.
    Declarations declarations;
    Pendulum pendulum;
    ComponentVectors vectors{declarations};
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

const ModelDescription& pendulumModel() {
    static const ModelDescription description = [] {
        ModelDescription d =
            describe<model>(equations, {.StopTime = 10, .Tolerance = 1e-7, .nInterval = 500});
        // Only tests need a text among the variables. Other models are complete without these lines.
        d.variables = [] {
            // Static, since the returned span refers to it after the call. Because of the check of
            // the name the record is added only once, so later calls don't move the elements under
            // an earlier span.
            static std::vector<ModelVariableRecord> records = model().vectors.records();
            if (records.back().name != "rod.material")
                records.push_back({0, "rod.material", "steel", 0, 0, 0, 0, 0});
            return std::span<const ModelVariableRecord>(records);
        };
        return d;
    }();
    return description;
}
