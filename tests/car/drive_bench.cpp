/*
 * Simulates the car's powertrain and engine control while the chassis rests, and reads results out
 * of the stored rows. The settings sit in one static that the equations read at each evaluation,
 * so they must be in place before a run starts. Within an evaluation, parameters and start values
 * come first, then the chassis is held still, and then the opened levels solve for the
 * accelerations and handle mode changes. Afterwards the lookups of BenchRun find a signal by its
 * name in the car's records.
 */
#include "drive_bench.h"
#include "controllers/engine_controller.h"
#include "dsmodel/section_end.h"
#include "equations.h"
#include "powertrain.h"
#include "system/total_mass.h"

// The equations travel as a plain function pointer, which can't carry data, so the settings reach
// them through this static. A later setBench therefore also acts on models made earlier.
static BenchSettings settings;
void setBench(const BenchSettings& s) { settings = s; }

static void restChassis(Car& car) {
    car.totalMass.T = Matrix{{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};
    car.totalMass.rates.der = Matrix{};
    car.controlBus.chassisBus.longitudinalAcceleration = 0;
    car.controlBus.driverBus.acceleratorPedalPosition = 0.1 * settings.pedal;
}

static void start(Car& car) {
    Vehicle& vehicle = car.vehicle;
    // A car speed of 5 m/s gives 5 / 0.2567052 = 19.48 rad/s at both rear wheels, as they roll
    // without slip.
    vehicle.wheel_3.rim.mass.w = settings.speed / DriveMechanics::radius;
    vehicle.wheel_4.rim.mass.w = vehicle.wheel_3.rim.mass.w;
    turnKey(car);
    startSpeeds(car);
    Real &engine = vehicle.engine.flywheel.rotatingBody.w, &shaft = vehicle.transmission.gearset.inputShaft.w;
    // With 0 the flywheel takes the speed that the input shaft has after startSpeeds; 1600 rev/min
    // becomes 167.55 rad/s. The shaft then gets the same speed, so the two start without a
    // difference.
    engine = settings.engine ? settings.engine / 9.549296585513721 : double(shaft);
    shaft = engine;
    startControls(car);
}

// The passes until the bearing knows whether it slides, with shorter attempts at events.
static void accelerate(Car& car, ModelCallArguments& call) {
    BearingFriction& bearing = car.vehicle.engine.friction.bearingFrictionVariableInput;
    DriveMechanics mechanics{car.vehicle, car.controlBus.engineBus.torque};
    const auto differences = [&] {
        std::array<double, 8> values;
        for (int i = 0; i < 8; i++) values[i] = call.instance.relations[68 + i].value;
        return values;
    };
    bool again = true;
    for (int pass = 1; again && pass <= 13; pass++) {
        const std::array<double, 8> before = differences();
        const double saBefore = bearing.sa;
        mechanics.solve();
        again = bearing.change(initial(call));
        if (pass == 1 || !call.instance.eventModeWord) continue;

        // A difference that changes sign during the pass marks a crossing, placed by a straight
        // line: from 2 to -6 it lies at 2 / 8 = 0.25 of the step. The earliest crossing counts,
        // and sa then goes 0.251 of its way, just past it. From 0.999 on, this would be the whole
        // step anyway.
        double fraction = 1;
        const std::array<double, 8> now = differences();
        for (int i = 0; i < 8; i++)
            if (before[i] * now[i] < 0) fraction = std::min(fraction, before[i] / (before[i] - now[i]));
        if (fraction >= 0.999) continue;
        bearing.sa = saBefore + (bearing.sa - saBefore) * (fraction + 0.001);
        // The mode has to be judged again with the shortened sa. The stored accelerations still
        // belong to the full step, so another pass is asked for whatever the answer.
        bearing.change(initial(call));
        again = true;
    }
}

static void equations(ModelCallArguments& call) {
    Car& car = theCar().car;
    EngineController& controller = car.vehicle.engineController;
    car.vehicle.initialGear = settings.gear;
    car.driver.ignition.offset = settings.key;
    // The height is added to the offset at the start time: key 3 and keyAfter 2 give 3 + (-1) = 2.
    // With equal keys the step vanishes.
    car.driver.ignition.height = settings.keyAfter - settings.key;
    car.driver.ignition.startTime = settings.keyTime;
    sections(call, [&] {
        takeParameters(car, call);
        takeStartValues(car, call);
        restChassis(car);
        if (openInitialEquations(call)) start(car);
        if (openInitialPass(call)) modelPreUpdate(call, SectionEnd::initialization);
        if (openLevel(call, 1)) {
            runPowertrain(car);
            accelerate(car, call);
        }
        if (openLevel(call, 2)) changePowertrain(car);
        if (openLevel(call, 3)) {
            controller.watch();
            car.vehicle.engine.friction.bearingFrictionVariableInput.watch();
        }
        if (openLevel(call, 4)) controller.restartIdleIntegral();
        modelPreUpdate(call, SectionEnd::simulation);
    });
}

ModelDescription carWith(void (*equations)(ModelCallArguments&)) {
    ModelDescription model = carModel();
    model.equations = equations;
    model.stateEffects = {};
    return model;
}
ModelDescription driveBench() {
    return carWith(
        [](ModelCallArguments& call) { theCar().vectors.runPart(call, [&] { equations(call); }); });
}

// The comma makes setBench run before driveBench, and both before the other constructor starts.
BenchRun::BenchRun(const BenchSettings& s, double stopTime, int intervals)
    : BenchRun((setBench(s), driveBench()), stopTime, intervals) {}
BenchRun::BenchRun(const ModelDescription& model, double stopTime, int intervals) : RunOfModel(model) {
    experiment = {.StopTime = stopTime, .nInterval = intervals, .Tolerance = 1e-8, .Algorithm = 4};
}

// The lowest three bits of the flags choose the vector; a kind other than state or output is
// looked up among the auxiliaries. The result refers into the row itself, so writing to it changes
// the stored value.
double& BenchRun::value(SignalRow& row, const std::string& name) const {
    for (const ModelVariableRecord& r : theCar().records) {
        if (r.name != name) continue;
        switch (r.flags & 7) {
        case int(Kind::state): return row.X()[r.index];
        case int(Kind::output): return row.Y()[r.index];
        default: return row.W()[r.index];
        }
    }
    throw std::invalid_argument(name);
}
// Takes the first row within 1e-9 s and doesn't interpolate, so the time must be that of an output
// point or an event.
double BenchRun::at(double time, const std::string& name) {
    for (SignalRow& row : rows)
        if (std::abs(row.time() - time) < 1e-9) return value(row, name);
    throw std::invalid_argument("no row at this time");
}
// Compares neighbouring rows exactly and gives the time of the later one. This suits signals that
// jump; a continuous one would show up at nearly every row.
std::vector<double> BenchRun::changes(const std::string& name) {
    std::vector<double> times;
    for (size_t i = 1; i < rows.size(); i++)
        if (value(rows[i], name) != value(rows[i - 1], name)) times.push_back(rows[i].time());
    return times;
}
// Sees stored rows only, so an extreme between two rows is missed unless the intervals are short.
// Without rows the result is infinite.
double BenchRun::lowest(const std::string& name) {
    double least = INFINITY;
    for (SignalRow& row : rows) least = std::min(least, value(row, name));
    return least;
}
double BenchRun::highest(const std::string& name) {
    double most = -INFINITY;
    for (SignalRow& row : rows) most = std::max(most, value(row, name));
    return most;
}
