/*
 * Gives further names to variables that the body's parts already hold, so that one value can be
 * read under several component paths. Control enters at Body::nameJoints, which hands the joint of
 * the chassis to the air, the mass, the sensors and the drawing, then names the mounts and the
 * summary. These steps derive local joints from it, moved, turned, loaded or stripped of members,
 * and pass them to connector or connectors. Inside and Name objects set the component that the
 * following names belong to, so their scope matters as much as the calls.
 */
#include "body/body.h"
#include "mechanics/connector.h"
#include <vector>

// A bar from the chassis holds a mass at its end.
static void nameBar(const Name& name, const Joint& chassis, const Joint& end, const CutLoad& load) {
    Joint start = chassis;
    // Only the force is swapped in this copy; its other members stay those of the chassis. The far
    // end takes the same load as a reaction, because a bar without mass passes a force on with the
    // opposite sign at its other end.
    start.f = &load.f;
    connectors(name, start, end.carries(load).reaction());
}

void BodyMass::nameJoints(const Joint& chassis) {
    const Joint atBody = chassis.at(body.body.frame_a.r_0, body.body.a_0),
                atDriver = chassis.at(driver.frame_a.r_0, driver.a_0);
    const Joint free = atBody.carriesNothing();
    const Inside mass(*this);
    connector("chassisFrame", chassis);
    nameBar("bodyPosition", chassis, atBody, bodyCut);
    nameBar("driverPosition", chassis, atDriver, driverCut);
    connector("body.frame_a", atBody);
    connector("body.frame_b", free);
    connectors("body.frameTranslation", free, free);
    // body.body.frame_a and driver.frame_a are frames of the model with variables of their own, as
    // r_0 above shows, so the frame's members are left out here and only the remaining ones are
    // named.
    connector("body.body.frame_a", atBody.without(members::frame).carries(bodyCut));
    connector("driver.frame_a", atDriver.without(members::frame));
}

// ---- Sensors ----

// A sensor shows one direction on the bus, and measures the others as well.
static void measured(const Label& label, Description description,
                     std::initializer_list<const Real*> elements) {
    // The index is raised before use, so the first pointer becomes element 1. The list must
    // therefore run in the order x, y, z, and no pointer in it may be null, as each is
    // dereferenced.
    int i = 0;
    for (const Real* element : elements) alsoNamed(label.element(++i), description, *element);
}

// Block that gives the derivative of each element.
static void differentiated(const char* block, const RealVector& u, const RealVector& y) {
    const std::pair<const Real&, const Real&> elements[] = {{u.x, y.x}, {u.y, y.y}, {u.z, y.z}};
    int i = 0;
    for (const auto& [input, output] : elements) {
        const Name element(block, ++i);
        alsoNamed("u", "Connector of Real input signal", input);
        alsoNamed("y", "Connector of Real output signal", output);
    }
}

// The sensors for velocity and acceleration share one pattern. turned names the fixed rotation and
// returns the joint of the sensor's axes; transform then names a vector as it enters, resolved in
// the world, and as it leaves, along those axes. The derivatives lead from r0 through v_0 to a_0,
// and from w_0 to z_0.
void BodySensors::nameSensorAxes(const Joint& point) {
    const auto turned = [&](const TurnedSensor& sensor) {
        // The joint is pointed at the sensor's own rotation, angular velocity and angular
        // acceleration. These are addresses of members of the sensor, so the joint stays usable
        // after the lambda returns.
        Joint axes = point.turns(sensor.rates);
        axes.T = &sensor.R.T;
        axes.w = &sensor.R.w;
        axes.z_a = &sensor.rates.z_a;
        const Inside inside(sensor);
        connector("frame_a", point);
        connectors("fixedRotation", point, axes);
        return axes;
    };
    // The frame inside names its axes itself.
    const auto transform = [](const char* name, const Joint& axes, const RealVector& in,
                              Description description, std::initializer_list<const Real*> out) {
        const Name component(name);
        connector("frame_a", axes);
        alsoNamed("r_in", in);
        measured("r_out", description, out);
        measured("basicTransformVector.r_out", description, out);
        // The constructors of both sensors already give R and the rates the name of this frame, so
        // the axes and their derivatives are left out and only the rest gets named.
        connector("basicTransformVector.frame_a",
                  axes.without(members::axes | members::der_T | members::der_w));
    };
    static constexpr Description speed{"Velocity along the sensor's axes [m/s]"},
        rate{"Acceleration along the sensor's axes [m/s2]"};
    const Joint velocityAxes = turned(velocitySensor);
    {
        const Inside sensor(velocitySensor);
        // v stores only elements 2 and 3, so v[0] is the y component and v[1] the z component; x
        // lives on the bus.
        const Real* v = velocitySensor.v.variables;
        alsoNamed(Label("v").element(1), speed, bus.longitudinalVelocity);
        transform("transformAbsoluteVector", velocityAxes, velocitySensor.v_0, speed,
                  {&bus.longitudinalVelocity, &v[0], &v[1]});
        differentiated("der1", r0, velocitySensor.v_0);
    }
    const Joint axes = turned(accelerationSensor);
    const Inside sensor(accelerationSensor);
    // Here the bus holds x and y, and the one stored element is z.
    const Real* up = accelerationSensor.a.variables;
    alsoNamed(Label("a").element(1), rate, bus.longitudinalAcceleration);
    alsoNamed(Label("a").element(2), rate, bus.lateralAcceleration);
    transform("transformVector_a", axes, accelerationSensor.a_0, rate,
              {&bus.longitudinalAcceleration, &bus.lateralAcceleration, up});
    connector("absoluteAngles.frame_a", axes);
    connector("transformVector_z.frame_a", axes);
    alsoNamed("transformVector_z.r_in", accelerationSensor.z_0);
    for (const char* out : {"transformVector_z.r_out", "transformVector_z.basicTransformVector.r_out"})
        alsoNamed(out, "Angular acceleration along the sensor's axes [rad/s2]", accelerationSensor.rates.z_a);
    connector("transformVector_z.basicTransformVector.frame_a", axes);
    differentiated("der1", velocitySensor.v_0, accelerationSensor.a_0);
    differentiated("der2", accelerationSensor.w_0, accelerationSensor.z_0);
}

// What looks up the road at the place that the search found.
static void lookUp(const GroundCoordinates& found) {
    for (const char* look : {"position", "normal"}) {
        const Name function(look);
        alsoNamed("s", found.s);
        alsoNamed("w", found.w);
    }
    alsoNamed("position.r_0", found.rG_0);
}

// Both stand at the reference point and search the road below it.
void BodySensors::nameRoadSensors(const Joint& point) {
    for (const RoadSensor* sensor : {&bodyAngles, &yawRate}) {
        const Inside inside(*sensor);
        connector("frame_a", point);
        alsoNamed("rG_0", sensor->groundCoordinates.rG_0);
        lookUp(sensor->groundCoordinates);
        for (const char* search :
             {"groundCoordinates.wheelIdentifier", "position.wheelIdentifier", "normal.wheelIdentifier",
              "groundCoordinates.wheelID", "position.wheelID", "normal.wheelID"})
            alsoCopied(search, "Number of the point on the road", sensor->wheelID);
        alsoNamed("groundCoordinates.r0", r0);
        alsoNamed("groundCoordinates.r_0", r0);
        // The constants repeat the axis {0, 1, 0} that BodySensors::angles and BodySensors::yaw
        // pass to find, so they must change together.
        alsoNamed(Label("groundCoordinates.n_spin").element(1), "Axis of the search [1]", 0);
        alsoNamed(Label("groundCoordinates.n_spin").element(2), "Axis of the search [1]", 1);
        alsoNamed(Label("groundCoordinates.n_spin").element(3), "Axis of the search [1]", 0);
    }
    {
        const Inside inside(bodyAngles);
        alsoNamed("pitchAngle", bus.pitchAngle);
        alsoNamed("rollAngle", bus.rollAngle);
        const RealMatrix& T = *point.T;
        alsoNamed("nVehicle_x", "x axis of the chassis, resolved in world frame [1]", T.e_x);
        alsoNamed("nVehicle_y", "y axis of the chassis, resolved in world frame [1]", T.e_y);
        alsoNamed("nVehicle_z", "z axis of the chassis, resolved in world frame [1]", T.e_z);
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
    // w_G stores only elements 1 and 2. The third is the component along the normal of the road,
    // which yaw puts on the bus.
    alsoNamed(Label("w_G").element(3), "Angular velocity about the normal of the road [rad/s]",
              bus.yawRate_G);
}

// The sensors hang on two joints: free is the chassis without a load, and point lies at r0 with
// the velocity and acceleration found there. Measuring takes no force, so neither joint carries
// one.
void BodySensors::nameJoints(const Joint& chassis) {
    const Joint free = chassis.carriesNothing();
    const Joint point = chassis.at(r0, velocitySensor.v_0, accelerationSensor.a_0).carriesNothing();
    nameSensorAxes(point);
    nameRoadSensors(point);

    const Inside sensors(*this);
    alsoNamed("chassisBus", bus);
    connector("chassisFrame", free);
    connectors("fixedTranslation_Body", free, point);
    for (const auto& [sensor, place, mount, height] : heightSensors) {
        const Joint end = chassis.at(sensor.r0, sensor.mount.v_0, sensor.mount.a_0).carriesNothing();
        {
            const Inside inside(mount);
            connector("frame_a", free);
            connector("frame_b", end);
        }
        const Inside inside(sensor);
        // mount is declared as MountingFrame.r_0 and holds the velocity and acceleration itself,
        // so the derivatives of the position are left out of this frame.
        connector("MountingFrame", end.without(members::der_r_0 | members::der2_r_0));
        alsoNamed("rideHeight", height);
        alsoNamed("groundCoordinates.r_0", sensor.r0);
        alsoNamed("groundCoordinates.n_spin", "Axis of the search [1]", chassis.T->e_y);
        alsoNamed("roughnessOffset.s", sensor.groundCoordinates.s);
        alsoNamed("roughnessOffset.w", sensor.groundCoordinates.w);
        alsoNamed("add_Roughness.u2", "Connector of Real input signal 2", sensor.z);
        alsoNamed("add_Roughness.y", "Connector of Real output signal", height);
        const Inside search(sensor.groundCoordinates);
        lookUp(sensor.groundCoordinates);
        alsoNamed("normal.n_z", sensor.groundCoordinates.n_z);
    }
}

// ---- The whole body ----

// Line or head of the arrow along an axis
static void nameArrow(const Name&, const Joint& frame, const Vector& axis, const Real& length,
                      const Real& width) {
    // The unnamed Name is made from the text at the call and lives until the call ends, so the
    // empty name here stands for that component itself.
    connector("", frame.orientation());
    alsoNamed("lengthDirection", "Vector in length direction of shape [1]", axis);
    alsoCopied("length", "Length of shape [m]", length);
    for (const char* across : {"width", "height"}) alsoCopied(across, "Diameter of shape [m]", width);
}

// Letter at the end of an axis. Its strokes lead from point to point in a plane, in shares of its size.
namespace {
// along is the axis, counted from 1. strokes holds four numbers for each stroke, both plane
// coordinates of its start and then both of its end, so its size is a multiple of four.
struct Letter {
    int along;
    Vector n_x, n_y;
    std::vector<double> strokes;
};
}    // namespace
// Entry i belongs to coordinates[i], whose indices are stroke, end and coordinate. The table has
// room for three strokes, so strokes may hold at most 12 numbers.
static void nameStrokes(const std::vector<double>& strokes, const Real& size) {
    static constexpr const char *place = "End of a stroke in the plane of the letter [m]",
                                *const coordinates[] = {"lines[1, 1, 1]", "lines[1, 1, 2]", "lines[1, 2, 1]",
                                                        "lines[1, 2, 2]", "lines[2, 1, 1]", "lines[2, 1, 2]",
                                                        "lines[2, 2, 1]", "lines[2, 2, 2]", "lines[3, 1, 1]",
                                                        "lines[3, 1, 2]", "lines[3, 2, 1]", "lines[3, 2, 2]"};
    for (size_t i = 0; i < strokes.size(); i++) {
        // The shares come from literals, so comparing them with 0 and 1 is exact. Share 0 becomes
        // the constant 0 and share 1 the variable size itself; another share, such as 1.5, is
        // passed along with size.
        if (strokes[i] == 0)
            alsoNamed(coordinates[i], place, 0);
        else if (strokes[i] == 1)
            alsoNamed(coordinates[i], place, size);
        else
            alsoCopied(coordinates[i], place, size, strokes[i]);
    }
}
static void nameLetter(const Name&, const Joint& chassis, const LetteredFrame& frame,
                       const LetteredFrame::Stroke& first, const Letter& letter) {
    // The place of the letter is the start of its first stroke, because that stroke begins at 0, 0
    // of the plane in x, y and z alike.
    alsoNamed("r_abs", first.start);
    connector("", chassis.orientation());
    for (int i = 1; i <= 3; i++) {
        static constexpr const char* place = "Vector from frame_a to the letter, resolved in frame_a [m]";
        // Only the component along the letter's axis differs from zero: for y, with along = 2,
        // r_lines is {0, labelStart, 0}.
        if (i == letter.along)
            alsoCopied(Label("r_lines").element(i), place, frame.labelStart);
        else
            alsoNamed(Label("r_lines").element(i), place, 0);
    }
    alsoNamed("n_x", "First axis of the letter's plane, resolved in frame_a [1]", letter.n_x);
    alsoNamed("n_y", "Second axis of the letter's plane, resolved in frame_a [1]", letter.n_y);
    nameStrokes(letter.strokes, frame.scaledLabel);
    alsoCopied("diameter", "Diameter of strokes [m]", frame.diameter);
    alsoCopied("scaledLabel", "Size of letter [m]", frame.scaledLabel);
    alsoNamed("animation", "=true if it is shown", true);
}

// The drawing carries no load, so its frames use free. The letters are described twice, as the
// seven cylinders that LetteredFrame draws and as shares of scaledLabel in a plane, and both
// descriptions must agree.
void BodyVisualiser::nameJoints(const Joint& chassis) {
    const Joint free = chassis.carriesNothing();
    const Inside visualiser(*this);
    connector("frame_a", free.without(members::frame));
    connector("fixedShape.frame_a", free);
    connector("carLineCoordinate.frame_a", free);
    const Joint axes = free.axes();
    for (const LetteredFrame::Stroke* stroke :
         {&carLineCoordinate.x_1, &carLineCoordinate.x_2, &carLineCoordinate.y_1, &carLineCoordinate.y_2,
          &carLineCoordinate.z_1, &carLineCoordinate.z_2, &carLineCoordinate.z_3}) {
        const Inside letter(*stroke);
        connector("frame_a", axes.carriesNothing());
    }
    {
        const Inside frame(carLineCoordinate);
        const Real &line = carLineCoordinate.lineLength, &diameter = carLineCoordinate.diameter,
                   &head = carLineCoordinate.headLength, &headWidth = carLineCoordinate.headWidth;
        nameArrow("x_arrowLine", chassis, {1, 0, 0}, line, diameter);
        nameArrow("x_arrowHead", chassis, {1, 0, 0}, head, headWidth);
        nameArrow("y_arrowLine", chassis, {0, 1, 0}, line, diameter);
        nameArrow("y_arrowHead", chassis, {0, 1, 0}, head, headWidth);
        nameArrow("z_arrowLine", chassis, {0, 0, 1}, line, diameter);
        nameArrow("z_arrowHead", chassis, {0, 0, 1}, head, headWidth);
        for (const char* start : {"x_arrowLine.r", "y_arrowLine.r", "z_arrowLine.r"})
            alsoNamed(start, *chassis.r_0);
    }
    // The strokes run from 0, 0 to 1, 1 and from 0, 1 to 1, 0. With n_x along x and n_y along y
    // they match draw({h, h, 0}) and draw({h, -h, 0}) in LetteredFrame::letters.
    nameLetter("carLineCoordinate.x_label", chassis, carLineCoordinate, carLineCoordinate.x_1,
               {1, {1, 0, 0}, {0, 1, 0}, {0, 0, 1, 1, 0, 1, 1, 0}});
    // The plane is turned: n_x is y and n_y is minus x. The second stroke runs from 0, 1.5 to 0.5,
    // 0.75, a step of 0.5, -0.75, which gives {0.75 * h, 0.5 * h, 0}, as y_2 draws it.
    nameLetter("carLineCoordinate.y_label", chassis, carLineCoordinate, carLineCoordinate.y_1,
               {2, {0, 1, 0}, {-1, 0, 0}, {0, 0, 1, 1.5, 0, 1.5, 0.5, 0.75}});
    // Three strokes need twelve shares. The last runs from 0, 1 to 1, 0; with n_x along z and n_y
    // along y this is {0, -h, h}, as z_3 draws it.
    nameLetter("carLineCoordinate.z_label", chassis, carLineCoordinate, carLineCoordinate.z_1,
               {3, {0, 0, 1}, {0, 1, 0}, {0, 0, 1, 0, 0, 1, 1, 1, 0, 1, 1, 0}});

    const Name shape("fixedShape");
    alsoCopied("lengthDirection", "Vector in length direction of outline [1]", lengthDirection);
    alsoCopied("widthDirection", "Vector in width direction of outline [1]", widthDirection);
    alsoCopied("r_shape", "Position of outline, resolved in chassisFrame [m]", r_shape);
    alsoCopied("color", "Colour of outline", colour);
    alsoCopied("specularCoefficient", "Reflection of ambient light", outline.specularCoefficient);
    alsoNamed("extra", "Additional parameter depending on shapeType", 0);
    alsoNamed("animation", "=true if it is shown", true);
}

// The air pulls at the centre of pressure.
void Body::nameAir(const Joint& chassis) {
    const ForceArrow& arrow = aerodynamics.aeroForceXYZ;
    const Joint centre = chassis.at(arrow.r_0, pressureCentre.v_0, pressureCentre.a_0),
                end = chassis.at(arrow.r_0);
    const Inside air(aerodynamics);
    connector("chassisFrame", chassis);
    // The chassis end takes the whole cut load, the far end only the force: no torque is carried
    // at the centre of pressure, and the lever between the two ends accounts for the one at the
    // chassis.
    connectors("toCoP", chassis.carries(airCut), end.carries(airCut.f).reaction());
    connector("force.frame_b", centre.carries(airCut.f));
    connector("force.frame_resolve", chassis.carriesNothing());
    // The factor turns the cut force into the force of the air: 400 N in airCut.f reads as -400 N
    // here.
    alsoNamed("force.force", "Force of the air, resolved in the chassis [N]", airCut.f, -1);
    connector("CoPVisualiser.frame_a", centre.carriesNothing());
    connector("aeroForceXYZ.frame_a", centre.carriesNothing());
}

// Engine, gearbox and final drive rest on the front subframe. The systems of the last group have no mass in
// the mechanics, so nothing acts on their mounts.
void Body::nameMounts(const Joint& chassis, const AxleLoads& axles) {
    const auto holds = [&](const CutLoad& load) { return chassis.carries(load).reaction(); };
    const Inside body(*this);
    connector("frontSubFrame[1]", chassis);
    connector("rearSubFrame[1]", holds(axles.rearSubFrame));
    connector("frontAxleFrame", holds(axles.front));
    connector("rearAxleFrame", holds(axles.rear));
    for (const char* mount : {"accessoriesFrame", "coolantFrame", "fuelTankFrame", "driverFrame"})
        connector(mount, chassis.carriesNothing());
    connector("systemMass.frame_resolve", chassis.without(members::frame));
}

// The parts name themselves first, each within its own component; the names of the body itself
// follow. The summary adds no variables, but gives second names to signals of the bus and the
// sensors.
void Body::nameJoints(const Joint& chassis, const AxleLoads& axles) {
    nameAir(chassis);
    mass.nameJoints(chassis);
    sensors.nameJoints(chassis);
    visualiser.nameJoints(chassis);
    nameMounts(chassis, axles);
    const Inside body(*this);

    alsoNamed("sensors.accelerationSensor.z", "Angular acceleration along the sensor's axes [rad/s2]",
              der_zChassis);

    const Name summary("summary");
    const ChassisBus& bus = sensors.bus;
    const Real *v = sensors.velocitySensor.v.variables, *a = sensors.accelerationSensor.a.variables;
    measured("vChassis", "Velocity of the reference point along the sensor's axes [m/s]",
             {&bus.longitudinalVelocity, &v[0], &v[1]});
    measured("aChassis", "Acceleration of the reference point along the sensor's axes [m/s2]",
             {&bus.longitudinalAcceleration, &bus.lateralAcceleration, a});
    alsoNamed("wChassis", "Angular velocity along the sensor's axes [rad/s]", sensors.accelerationSensor.R.w);
    alsoNamed("yawRate", bus.yawRate);
    alsoNamed("pitchAngle", bus.pitchAngle);
    alsoNamed("rollAngle", bus.rollAngle);
    alsoNamed("rideHeight_1", bus.rideHeight_1);
    alsoNamed("rideHeight_2", bus.rideHeight_2);
    alsoNamed("rideHeight_3", bus.rideHeight_3);
    alsoNamed("rideHeight_4", bus.rideHeight_4);
}
