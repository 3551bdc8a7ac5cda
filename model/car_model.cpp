#include "car_model.h"
#include "equation_blocks.h"

CarModel& theCar() {
    static CarModel model;
    return model;
}

static void equations(ModelCallArguments& call) {
    theCar().vectors.run(call, [&] { equationChainHead(theCar().car, call); });
}

// Unknowns of systems of equations, and the level at which they are solved.
static constexpr HistoryVariable solutionHistory[] = {
    {"vehicle.wheel_1.contact.findContactPoint.w", nullptr, 1},
    {"controlBus.wheel_1.contactPoint.tyreRadius", nullptr, 1},
    {"vehicle.wheel_1.contact.findContactPoint.s", nullptr, 1},
    {"vehicle.wheel_1.contact.findContactPoint.der(w)", nullptr, 1},
    {"vehicle.wheel_1.contact.findContactPoint.der(tyreRadius)", nullptr, 1},
    {"vehicle.wheel_1.contact.findContactPoint.der(s)", nullptr, 1},
    {"vehicle.wheel_2.contact.findContactPoint.w", nullptr, 1},
    {"controlBus.wheel_2.contactPoint.tyreRadius", nullptr, 1},
    {"vehicle.wheel_2.contact.findContactPoint.s", nullptr, 1},
    {"vehicle.wheel_2.contact.findContactPoint.der(w)", nullptr, 1},
    {"vehicle.wheel_2.contact.findContactPoint.der(tyreRadius)", nullptr, 1},
    {"vehicle.wheel_2.contact.findContactPoint.der(s)", nullptr, 1},
    {"vehicle.wheel_3.contact.findContactPoint.w", nullptr, 1},
    {"controlBus.wheel_3.contactPoint.tyreRadius", nullptr, 1},
    {"vehicle.wheel_3.contact.findContactPoint.s", nullptr, 1},
    {"vehicle.wheel_3.contact.findContactPoint.der(w)", nullptr, 1},
    {"vehicle.wheel_3.contact.findContactPoint.der(tyreRadius)", nullptr, 1},
    {"vehicle.wheel_3.contact.findContactPoint.der(s)", nullptr, 1},
    {"vehicle.wheel_4.contact.findContactPoint.w", nullptr, 1},
    {"controlBus.wheel_4.contactPoint.tyreRadius", nullptr, 1},
    {"vehicle.wheel_4.contact.findContactPoint.s", nullptr, 1},
    {"vehicle.wheel_4.contact.findContactPoint.der(w)", nullptr, 1},
    {"vehicle.wheel_4.contact.findContactPoint.der(tyreRadius)", nullptr, 1},
    {"vehicle.wheel_4.contact.findContactPoint.der(s)", nullptr, 1},
    {"vehicle.rearAxle.rightLinkage.lowerControlArmMounts.joint_1.motion.der(w)", nullptr, 1},
    {"vehicle.engine.friction.bearingFrictionVariableInput.sa", nullptr, 1},
    {"vehicle.transmission.gearset.variator.der(w_a)", nullptr, 1},
    {"vehicle.transmission.gearset.inputShaft.der(w)", nullptr, 1},
    {"vehicle.motion.revolute_x.der(w)", nullptr, 1},
    {"vehicle.motion.revolute_z.der(w)", nullptr, 1},
    {"vehicle.motion.revolute_y.der(w)", nullptr, 1},
    {"vehicle.transmission.gearset.outputShaft.der(w)", nullptr, 1},
    {"vehicle.wheel_4.rim.mass.der(w)", nullptr, 1},
    {"vehicle.wheel_3.rim.mass.der(w)", nullptr, 1},
    {"vehicle.driveline.summary.driveShaftTorque", nullptr, 1},
    {"vehicle.wheel_3.tyreBelt.beltMass.internal.a_0[3]", nullptr, 1},
    {"vehicle.wheel_3.tyreBelt.beltMass.internal.a_0[2]", nullptr, 1},
    {"vehicle.wheel_3.tyreBelt.beltMass.internal.a_0[1]", nullptr, 1},
    {"vehicle.rearAxle.leftLinkage.upright.outerJoints.upright.f_rod", nullptr, 1},
    {"vehicle.transmission.housing.body.a_0[3]", nullptr, 1},
    {"vehicle.transmission.housing.body.a_0[2]", nullptr, 1},
    {"vehicle.transmission.housing.body.a_0[1]", nullptr, 1},
    {"vehicle.rearAxle.leftLinkage.upright.outerJoints.relativePosition.der(r_1[3], 2)", nullptr, 1},
    {"vehicle.rearAxle.leftLinkage.upright.outerJoints.relativePosition.der(r_1[2], 2)", nullptr, 1},
    {"vehicle.rearAxle.leftLinkage.upright.outerJoints.relativePosition.der(r_1[1], 2)", nullptr, 1},
    {"vehicle.rearAxle.leftLinkage.lowerControlArmMounts.joint_1.motion.der(w)", nullptr, 1},
    {"vehicle.wheel_2.tyreBelt.beltMass.internal.a_0[3]", nullptr, 1},
    {"vehicle.wheel_2.tyreBelt.beltMass.internal.a_0[2]", nullptr, 1},
    {"vehicle.wheel_2.tyreBelt.beltMass.internal.a_0[1]", nullptr, 1},
    {"vehicle.frontAxle.rightLinkage.upright.outerJoints.upright.f_rod", nullptr, 1},
    {"vehicle.frontAxle.rightLinkage.lowerControlArmMounts.joint_1.motion.der(w)", nullptr, 1},
    {"vehicle.frontAxle.leftLinkage.upright.outerJoints.upright.f_rod", nullptr, 1},
    {"vehicle.wheel_1.tyreBelt.beltMass.internal.a_0[3]", nullptr, 1},
    {"vehicle.wheel_1.tyreBelt.beltMass.internal.a_0[2]", nullptr, 1},
    {"vehicle.wheel_1.tyreBelt.beltMass.internal.a_0[1]", nullptr, 1},
    {"vehicle.frontAxle.leftLinkage.lowerControlArmMounts.joint_1.motion.der(w)", nullptr, 1},
    {"vehicle.rearAxle.rightLinkage.upright.outerJoints.upright.f_rod", nullptr, 1},
    {"vehicle.wheel_4.tyreBelt.beltMass.internal.a_0[3]", nullptr, 1},
    {"vehicle.wheel_4.tyreBelt.beltMass.internal.a_0[2]", nullptr, 1},
    {"vehicle.wheel_4.tyreBelt.beltMass.internal.a_0[1]", nullptr, 1},
};

const ModelDescription carModel{
    .variables = [] { return std::span<const ModelVariableRecord>(theCar().records); },
    .equations = equations,
    .relations = 117,
    .predictedRelations = 112,
    .whenClauses = 19,
    .delays = 11,
    .nonlinearSystems = 20,
    .discreteVariables = discreteVariables,
    .solutionHistory = solutionHistory,
    .experiment = {.StopTime = 15, .nInterval = 500}};
