/*
 * Gives the frames inside the body their names by tying each label to a variable or constant; no
 * physics is worked out here. A Joint gathers pointers to the position, axes, speeds and loads of
 * one place, and a pointer left null leaves that quantity out. Body::nameJoints() passes the
 * chassis' joint to the air, the mass and the sensors, lets the visualiser name its own, and then
 * adds the mounts and the summary. Inside and Name objects set the component that labels belong to
 * for as long as they live, so their scope decides where a name lands.
 */
#include "body/body.h"
#include "mechanics/connector.h"

// A bar from the chassis holds a mass at its end.
static void nameBar(const Name& name, const Joint& chassis, const Joint& end, const CutLoad& load) {
    // The copy keeps the caller's joint as it is. The force is the same at both ends of the bar,
    // but the torque differs by the lever times the force, so the load's torque is given at the
    // far end alone.
    Joint start = chassis;
    start.f = &load.f;
    connectors(name, start, Joint(end).carries(load.f, load.t).reaction());
}

// Both masses sit at points fixed on the chassis, so at() gets their own position and acceleration
// while the axes stay those of the chassis.
void BodyMass::nameJoints(const Joint& chassis) {
    const Joint atBody = chassis.at(body.body.frame_a.r_0, body.body.a_0),
                atDriver = chassis.at(driver.frame_a.r_0, driver.a_0);
    // carriesNothing() changes the joint it is called on, hence the copy: atBody is named again
    // below as it was built.
    const Joint free = Joint(atBody).carriesNothing();
    const Inside mass(*this);
    connector("chassisFrame", chassis);
    nameBar("bodyPosition", chassis, atBody, bodyCut);
    nameBar("driverPosition", chassis, atDriver, driverCut);
    connector("body.frame_a", atBody);
    connector("body.frame_b", free);
    connectors("body.frameTranslation", free, free);
    // Starts from an empty Joint, so this frame gets its loads here but neither place nor axes.
    connector("body.body.frame_a", Joint().carries(bodyCut.f, bodyCut.t));
}

// ---- Sensors ----

// A sensor shows one direction on the bus, and measures the others as well.
static void measured(const Label& label, Description description,
                     std::initializer_list<const Real*> elements) {
    // Elements count from 1 in the order of the list, so {&bus.longitudinalVelocity, &v[0], &v[1]}
    // names elements 1, 2 and 3 in turn.
    int i = 0;
    for (const Real* element : elements) alsoNamed(label.element(++i), description, *element);
}

// Both sensors are handled alike: turned() names the step from the chassis' axes to the sensor's
// and returns the joint in the new axes, which transform() then uses for the vector that the
// sensor resolves.
void BodySensors::nameSensorAxes(const Joint& point) {
    const auto turned = [&](const TurnedSensor& sensor, const RealOrientation& R) {
        // The position stays that of the point while the axes become the sensor's. z_a is dropped
        // because it is resolved along the chassis' axes and would not fit the new ones.
        Joint axes = point;
        axes.T = &R.T;
        axes.w = &R.w;
        axes.z_a = nullptr;
        // Ends with the lambda, so the code after a call opens the sensor's scope again.
        const Inside inside(sensor);
        connector("frame_a", point);
        connectors("fixedRotation", point, axes);
        // The pointers lead into the sensor's own R and not to anything local, so the joint stays
        // valid after the return.
        return axes;
    };
    // The frame inside names its axes itself.
    const auto transform = [](const char* name, const Joint& axes, const RealVector& in) {
        const Name component(name);
        connector("frame_a", axes);
        alsoNamed("r_in", in);
        Joint place = axes;
        place.T = nullptr;
        place.w = nullptr;
        connector("basicTransformVector.frame_a", place);
    };
    static constexpr Description speed{"Velocity along the sensor's axes [m/s]"},
        rate{"Acceleration along the sensor's axes [m/s2]"};
    const Joint velocityAxes = turned(velocitySensor, velocitySensor.R);
    {
        const Inside sensor(velocitySensor);
        transform("transformAbsoluteVector", velocityAxes, velocitySensor.v_0);
        // The first direction lives on the bus, so v[0] is the second element of the velocity and
        // v[1] the third.
        const Real* v = velocitySensor.v.variables;
        alsoNamed(Label("v").element(1), speed, bus.longitudinalVelocity);
        measured("transformAbsoluteVector.basicTransformVector.r_out", speed,
                 {&bus.longitudinalVelocity, &v[0], &v[1]});
    }
    const Joint axes = turned(accelerationSensor, accelerationSensor.R);
    const Inside sensor(accelerationSensor);
    // Here the bus holds two directions, which leaves the third as the first value stored in the
    // sensor.
    const Real* up = accelerationSensor.a.variables;
    alsoNamed(Label("a").element(1), rate, bus.longitudinalAcceleration);
    alsoNamed(Label("a").element(2), rate, bus.lateralAcceleration);
    measured("transformVector_a.basicTransformVector.r_out", rate,
             {&bus.longitudinalAcceleration, &bus.lateralAcceleration, up});
    transform("transformVector_a", axes, accelerationSensor.a_0);
    connector("absoluteAngles.frame_a", axes);
    connector("transformVector_z.frame_a", axes);
    alsoNamed("transformVector_z.r_in", accelerationSensor.z_0);
    connector("transformVector_z.basicTransformVector.frame_a", axes);
    const RealVector &w = accelerationSensor.w_0, &z = accelerationSensor.z_0;
    // Each entry is one derivative block, with u a component of the angular velocity and y the
    // derivative of that component: der2[2].u is w.y and der2[2].y is z.y.
    const std::tuple<const char*, const Real&, const Real&> derivatives[] = {
        {"der2[1]", w.x, z.x}, {"der2[2]", w.y, z.y}, {"der2[3]", w.z, z.z}};
    for (const auto& [name, u, y] : derivatives) {
        const Name derivative(name);
        alsoNamed("u", "Connector of Real input signal", u);
        alsoNamed("y", "Connector of Real output signal", y);
    }
}

// Both stand at the reference point and search the road below it.
void BodySensors::nameRoadSensors(const Joint& point) {
    for (const RoadSensor* sensor : {&bodyAngles, &yawRate}) {
        const Inside inside(*sensor);
        connector("frame_a", point);
        alsoNamed("rG_0", sensor->groundCoordinates.rG_0);
        for (const char* search :
             {"groundCoordinates.wheelIdentifier", "position.wheelIdentifier", "normal.wheelIdentifier"})
            handOn(search, "Number of the point on the road", sensor->wheelID);
        alsoNamed("groundCoordinates.r0", r0);
        alsoNamed("groundCoordinates.r_0", r0);
        // The axis of the search is the constant (0, 1, 0) here; the ride heights take the y axis
        // of the chassis instead.
        alsoNamed(Label("groundCoordinates.n_spin").element(1), "Axis of the search [1]", 0);
        alsoNamed(Label("groundCoordinates.n_spin").element(2), "Axis of the search [1]", 1);
        alsoNamed(Label("groundCoordinates.n_spin").element(3), "Axis of the search [1]", 0);
    }
    {
        const Inside inside(bodyAngles);
        alsoNamed("pitchAngle", bus.pitchAngle);
        alsoNamed("rollAngle", bus.rollAngle);
        // The joint handed in must have T and w set, as both are read through their pointers in
        // this block.
        const RealMatrix& T = *point.T;
        alsoNamed("nVehicle_x", "x axis of the chassis, resolved in world frame [1]", T.e_x);
        alsoNamed("nVehicle_y", "y axis of the chassis, resolved in world frame [1]", T.e_y);
        alsoNamed("nVehicle_z", "z axis of the chassis, resolved in world frame [1]", T.e_z);
        // From here to the end of the block the labels fall under R_iso, so T and w become the
        // rows and the angular velocity of that orientation.
        const Name axes("R_iso");
        alsoNamed(Label("T").element(1), nullptr, T.e_x);
        alsoNamed(Label("T").element(2), nullptr, T.e_y);
        alsoNamed(Label("T").element(3), nullptr, T.e_z);
        alsoNamed("w", *point.w);
    }
    const Inside inside(yawRate);
    alsoNamed("r0", r0);
    alsoNamed("yawRate", bus.yawRate);
    alsoNamed("yawRate_G", bus.yawRate_G);
    alsoNamed(Label("w_G").element(3), "Angular velocity about the normal of the road [rad/s]",
              bus.yawRate_G);
}

void BodySensors::nameJoints(const Joint& chassis) {
    const Joint free = Joint(chassis).carriesNothing();
    // The velocity and acceleration of the point are those that the two sensors standing there
    // already hold.
    const Joint point = chassis.at(r0, velocitySensor.v_0, accelerationSensor.a_0).carriesNothing();
    nameSensorAxes(point);
    nameRoadSensors(point);

    const Inside sensors(*this);
    alsoNamed("chassisBus", bus);
    connector("chassisFrame", free);
    connectors("fixedTranslation_Body", free, point);
    const std::tuple<const char*, const RideHeight&, const Real&> heights[] = {
        {"fixedTranslation_RH1", rideHeight1, bus.rideHeight_1},
        {"fixedTranslation_RH2", rideHeight2, bus.rideHeight_2},
        {"fixedTranslation_RH3", rideHeight3, bus.rideHeight_3},
        {"fixedTranslation_RH4", rideHeight4, bus.rideHeight_4}};
    for (const auto& [mount, sensor, height] : heights) {
        // The mounting point turns with the chassis, so it shares the axes, but its position is
        // the sensor's own.
        Joint end = chassis.axes();
        end.r_0 = &sensor.r0;
        // carriesNothing() alters end itself, so MountingFrame below is named without loads as
        // well.
        connectors(mount, free, end.carriesNothing());
        const Inside inside(sensor);
        connector("MountingFrame", end);
        alsoNamed("rideHeight", height);
        alsoNamed("groundCoordinates.r_0", sensor.r0);
        alsoNamed("groundCoordinates.n_spin", "Axis of the search [1]", chassis.T->e_y);
        alsoNamed("add_Roughness.u2", "Connector of Real input signal 2", sensor.z);
        alsoNamed("add_Roughness.y", "Connector of Real output signal", height);
    }
}

// ---- The whole body ----

void BodyVisualiser::nameJoints() {
    const Joint free = Joint(frame_a).carriesNothing();
    const Inside visualiser(*this);
    connector("fixedShape.frame_a", free);
    connector("carLineCoordinate.frame_a", free);
    // The last entry is the coordinate in which the letter is moved away from frame_a; the other
    // two are zero. For y_label it is 2, so r_lines becomes (0, labelStart, 0).
    for (const auto& [label, start, along] :
         {std::tuple<const char*, const RealVector&, int>{"carLineCoordinate.x_label",
                                                          carLineCoordinate.x_1.start, 1},
          {"carLineCoordinate.y_label", carLineCoordinate.y_1.start, 2},
          {"carLineCoordinate.z_label", carLineCoordinate.z_1.start, 3}}) {
        const Name letter(label);
        alsoNamed("r_abs", start);
        for (int i = 1; i <= 3; i++) {
            static constexpr const char* place = "Vector from frame_a to the letter, resolved in frame_a [m]";
            if (i == along)
                handOn(Label("r_lines").element(i), place, carLineCoordinate.labelStart);
            else
                alsoNamed(Label("r_lines").element(i), place, 0);
        }
        handOn("diameter", "Diameter of strokes [m]", carLineCoordinate.diameter);
        handOn("scaledLabel", "Size of letter [m]", carLineCoordinate.scaledLabel);
        alsoNamed("animation", "=true if it is shown", 1);
    }

    // The visualiser's scope lasts to the end of the method, so these labels fall under its
    // fixedShape.
    const Name shape("fixedShape");
    handOn("lengthDirection", "Vector in length direction of outline [1]", lengthDirection);
    handOn("widthDirection", "Vector in width direction of outline [1]", widthDirection);
    handOn("r_shape", "Position of outline, resolved in chassisFrame [m]", r_shape);
    handOn("color", "Colour of outline", colour);
    handOn("specularCoefficient", "Reflection of ambient light", outline.specularCoefficient);
    alsoNamed("extra", "Additional parameter depending on shapeType", 0);
    alsoNamed("animation", "=true if it is shown", 1);
}

// The air pulls at the centre of pressure.
void Body::nameAir(const Joint& chassis) {
    const ForceArrow& arrow = aerodynamics.aeroForceXYZ;
    // The centre of pressure turns with the chassis but has a position of its own, which the force
    // arrow already holds.
    Joint centre = chassis.axes();
    centre.r_0 = &arrow.r_0;
    const Inside air(aerodynamics);
    connector("chassisFrame", chassis);
    alsoNamed("toCoP.r", aerodynamics.centre.r0CP);
    // The chassis' end carries force and torque, the centre of pressure force alone: the torque at
    // the chassis is what the lever makes of that force. carries() is called on copies so that
    // centre keeps no load from it.
    connectors("toCoP", Joint(chassis).carries(airCut.f, airCut.t),
               Joint(centre).carries(airCut.f).reaction());
    connector("force.frame_b", Joint(centre).carries(airCut.f));
    // The cut force is opposite to the force of the air, hence the factor -1: an airCut.f of 300
    // along x reads as -300 here.
    alsoNamed("force.force", "Force of the air, resolved in the chassis [N]", airCut.f, -1);
    // Done on centre itself this time, since both frames below are named without a load.
    centre.carriesNothing();
    connector("CoPVisualiser.frame_a", centre);
    connector("aeroForceXYZ.frame_a", centre);
}

void Body::nameJoints(const Joint& chassis) {
    nameAir(chassis);
    mass.nameJoints(chassis);
    sensors.nameJoints(chassis);
    visualiser.nameJoints();
    const Inside body(*this);
    // These mounts share the frame of the chassis, so they all get the same joint, loads included.
    for (const char* mount : {"frontSubFrame[1]", "rearSubFrame[1]", "frontAxleFrame", "rearAxleFrame",
                              "engineFrame", "drivelineFrame", "fuelTankFrame", "driverFrame"})
        connector(mount, chassis);

    alsoNamed("sensors.accelerationSensor.z", "Angular acceleration along the sensor's axes [rad/s2]",
              der_zChassis);

    // Lives to the end of the method, so the labels below belong to the summary although their
    // values come from the sensors.
    const Name summary("summary");
    const ChassisBus& bus = sensors.bus;
    const Real *v = sensors.velocitySensor.v.variables, *a = sensors.accelerationSensor.a.variables;
    measured("vChassis", "Velocity of the reference point along the sensor's axes [m/s]",
             {&bus.longitudinalVelocity, &v[0], &v[1]});
    measured("aChassis", "Acceleration of the reference point along the sensor's axes [m/s2]",
             {&bus.longitudinalAcceleration, &bus.lateralAcceleration, a});
    // Taken from the sensor's orientation, so it is resolved along the sensor's axes, which may be
    // turned against those of the chassis.
    alsoNamed("wChassis", "Angular velocity along the sensor's axes [rad/s]", sensors.accelerationSensor.R.w);
    alsoNamed("pitchAngle", bus.pitchAngle);
    alsoNamed("rollAngle", bus.rollAngle);
    alsoNamed("rideHeight_1", bus.rideHeight_1);
    alsoNamed("rideHeight_2", bus.rideHeight_2);
    alsoNamed("rideHeight_3", bus.rideHeight_3);
    alsoNamed("rideHeight_4", bus.rideHeight_4);
}
