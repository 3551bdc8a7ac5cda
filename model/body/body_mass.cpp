/*
 * Sets up the rigid bodies of bodywork and driver, copies the given values into them and moves
 * them with the chassis. dependentParameters() has to run before place(), which reads the bars
 * from the chassis to the masses.
 */
#include "body/body_mass.h"

// Shared by both masses. Their own r_CM is 0: each mass lies at its own frame, and the distance
// from the chassis stands in the position bars alone.
static const MassGiven ownData{.products = parameter(0.0),
                               .r_CM = parameter(0.0),
                               .n_x = parameter(1, 0, 0),
                               .n_y = parameter(0, 1, 0),
                               .r_CM_InLocal = parameter(true)};

BodyMass::BodyMass(const Name& name)
    : Component(name),
      body("body", {sameAs(colourBodyMass)},
           {.bar = {.r = constant(0),
                    .r_shape = constant(-0.7, 0, 0),
                    .lengthDirection = constant(1, 0, 0),
                    .size = parameter(0.1)},
            .mass = ownData,
            .rMassOrigin = parameter(0.0),
            .sphereDiameter = parameter(0.1),
            .lengthInertiaFrame = parameter(0.3),
            .colourInertia = parameter(0, 0, 230)}),
      driver("driver", {.own = parameter(),
                        .mass = ownData,
                        .rOrigin = parameter(0.0),
                        .sphereDiameter = parameter(0.1),
                        .cylinderDiameter = computed()}) {}

static void setMass(Mass& mass, double m, double I_11, double I_22, double I_33) {
    mass.m = m;
    mass.inertia.I_11 = I_11;
    mass.inertia.I_22 = I_22;
    mass.inertia.I_33 = I_33;
}

void BodyMass::dependentParameters(const SystemMass& system, const World& world) {
    // The mass comes first, so that what the rigid body derives from it uses the new values.
    setMass(body.mass, m, I_11, I_22, I_33);
    body.dependentParameters(system, world);
    bodyPosition.span(r_CM, world);
    bodyShapes.sizes();

    setMass(driver.mass, mDriver, IDriver_11, IDriver_22, IDriver_33);
    // A third of the sphere: the preset 0.1 gives about 0.033.
    driver.cylinderDiameter = driver.sphereDiameter / 3;
    driver.dependentParameters(system, world);
    driverPosition.span(rCMDriver, world);
    driverShapes.sizes();
}

void BodyMass::place(const Frame& chassis) {
    // The pairs hold references, so the loop writes into the members themselves and not into
    // copies.
    const std::pair<RigidBody&, const Bar&> masses[] = {{body.body, bodyPosition}, {driver, driverPosition}};
    for (const auto& [mass, fromChassis] : masses) {
        mass.frame_a.r_0 = position(chassis, fromChassis.r);
        // Taken from the motion of the chassis at the same point, so that velocity and position
        // belong together.
        mass.frame_a.r_0.der = velocity(chassis, fromChassis.r);
    }
}
