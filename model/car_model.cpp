#include "car_model.h"
#include "car_system.h"
#include "driver/driver_pid.h"
#include "equations.h"
#include "state_effects.h"

CarModel& theCar() {
    static CarModel model;
    return model;
}

static void equations(ModelCallArguments& call) {
    CarModel& model = theCar();
    model.vectors.run(call, [&] {
        if (initial(call)) model.vectors.startAnew();
        equationsOfCar(model.car, call);
    });
}

static std::span<const std::span<std::byte>> keptValues() {
    static const std::vector<std::span<std::byte>> places = [] {
        CarModel& model = theCar();
        std::vector<std::span<std::byte>> places;
        for (const std::span<double> values : model.vectors.keptValues())
            places.push_back(std::as_writable_bytes(values));
        for (const auto& system : {&model.car.systemAtStart, &model.car.systemInMotion})
            for (const std::span<std::byte> values : (*system)->keptValues()) places.push_back(values);
        return places;
    }();
    return places;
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
    {"driver.gearClutchControl.sensedState.w", nullptr, 1},
    {"driver.senses.groundCoordinates.z_int", nullptr, 1},
    {"driver.summary.sDriver", nullptr, 1},
    {"driver.gearClutchControl.sensedState.der(w)", nullptr, 3},
    {"driver.senses.groundCoordinates.der(z_int)", nullptr, 3},
    {"driver.summary.der(sDriver)", nullptr, 3},
    {"vehicle.body.sensors.bodyAngles.groundCoordinates.w", nullptr, 1},
    {"vehicle.body.sensors.bodyAngles.groundCoordinates.z_int", nullptr, 1},
    {"vehicle.body.sensors.bodyAngles.groundCoordinates.s", nullptr, 1},
    {"vehicle.body.sensors.rideHeight1.groundCoordinates.w", nullptr, 1},
    {"vehicle.body.sensors.rideHeight1.groundCoordinates.z_int", nullptr, 1},
    {"vehicle.body.sensors.rideHeight1.groundCoordinates.s", nullptr, 1},
    {"vehicle.body.sensors.rideHeight2.groundCoordinates.w", nullptr, 1},
    {"vehicle.body.sensors.rideHeight2.groundCoordinates.z_int", nullptr, 1},
    {"vehicle.body.sensors.rideHeight2.groundCoordinates.s", nullptr, 1},
    {"vehicle.body.sensors.rideHeight3.groundCoordinates.w", nullptr, 1},
    {"vehicle.body.sensors.rideHeight3.groundCoordinates.z_int", nullptr, 1},
    {"vehicle.body.sensors.rideHeight3.groundCoordinates.s", nullptr, 1},
    {"vehicle.body.sensors.rideHeight4.groundCoordinates.w", nullptr, 1},
    {"vehicle.body.sensors.rideHeight4.groundCoordinates.z_int", nullptr, 1},
    {"vehicle.body.sensors.rideHeight4.groundCoordinates.s", nullptr, 1},
    {"vehicle.body.sensors.yawRate.groundCoordinates.w", nullptr, 1},
    {"vehicle.body.sensors.yawRate.groundCoordinates.z_int", nullptr, 1},
    {"vehicle.body.sensors.yawRate.groundCoordinates.s", nullptr, 1},
    {"vehicle.motion.groundCoordinates.normal.w", nullptr, 3},
    {"vehicle.motion.groundCoordinates.groundCoordinates.z_int", nullptr, 3},
    {"vehicle.motion.groundCoordinates.normal.s", nullptr, 3},
    {"driver.senses.lap.w", nullptr, 3},
    {"driver.senses.lap.z", nullptr, 3},
    {"driver.senses.lap.s", nullptr, 3},
};

// What a homotopy of the initialization leads along.
static constexpr const char* homotopyVariables[] = {
    "controlBus.wheel_1.contactPoint.tyreRadius",
    "vehicle.wheel_1.contact.findContactPoint.s",
    "vehicle.wheel_1.contact.findContactPoint.w",
    "controlBus.wheel_2.contactPoint.tyreRadius",
    "vehicle.wheel_2.contact.findContactPoint.s",
    "vehicle.wheel_2.contact.findContactPoint.w",
    "controlBus.wheel_3.contactPoint.tyreRadius",
    "vehicle.wheel_3.contact.findContactPoint.s",
    "vehicle.wheel_3.contact.findContactPoint.w",
    "controlBus.wheel_4.contactPoint.tyreRadius",
    "vehicle.wheel_4.contact.findContactPoint.s",
    "vehicle.wheel_4.contact.findContactPoint.w",
    "driver.longitudinalControl.accelBrakeDistribution.limIntegrator.y_int",
    "driver.gearClutchControl.sensedState.w",
    "driver.senses.groundCoordinates.z_int",
    "driver.summary.sDriver",
    "vehicle.motion.groundCoordinates.groundCoordinates.z_int",
    "vehicle.motion.groundCoordinates.normal.s",
    "vehicle.motion.groundCoordinates.normal.w",
};

const ModelDescription carModel{
    .variables = [] { return std::span<const ModelVariableRecord>(theCar().records); },
    .equations = equations,
    .relations = 117,
    .predictedRelations = 112,
    .whenClauses = 19,
    .delays = Delays::count,
    .nonlinearSystems = 20,
    .discreteVariables = discreteVariables,
    .solutionHistory = solutionHistory,
    .homotopyVariables = homotopyVariables,
    .stateEffects = stateEffects(),
    .experiment = {.StopTime = 15, .nInterval = 500},
    .keptValues = keptValues};
