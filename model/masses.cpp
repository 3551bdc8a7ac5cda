/*
 * Walks the vehicle's masses to register systems, start bodies, place their axes, check bodies on
 * shafts and weigh the car. Two private lists drive this: visitRigidBodies hands out bodies with
 * the mass of their system, and systemsOf lists the systems. When weighing, bodies enter their
 * systems, the systems are summed, and the car's total comes last.
 */
#include "masses.h"
#include "body/body.h"
#include "brakes/brakes.h"
#include "controllers/engine_supplies.h"
#include "driveline/driveline.h"
#include "engine/accessory_drive.h"
#include "engine/engine.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"
#include "suspension/subframe.h"
#include "system/total_mass.h"
#include "transmission/transmission.h"
#include "wheels/wheel.h"

// Bodies with a frame of their own, by system.

static void visitLinkages(Axle& axle, auto visit) {
    for (RigidBody* body : axle.leftLinkage.bodies()) visit(*body, axle.systemMass);
    for (RigidBody* body : axle.rightLinkage.bodies()) visit(*body, axle.systemMass);
}
// Calls visit with a body and the mass of the system it belongs to. Three callers share this list,
// so a body added here is started, weighed and given axes together; one left out misses all three.
static void visitRigidBodies(Vehicle& vehicle, auto visit) {
    Brakes& brakes = vehicle.brakes;
    for (Brake* brake : brakes.all) visit(brake->caliper.body, brakes.systemMass);
    visitLinkages(vehicle.frontAxle, visit);
    Steering& steering = vehicle.frontAxle.steering;
    visit(steering.steeringLinkage.rack.body, vehicle.frontAxle.systemMass);
    visit(steering.lowerColumn.shaft.body, vehicle.frontAxle.systemMass);
    visitLinkages(vehicle.rearAxle, visit);
    visit(vehicle.body.mass.body.body, vehicle.body.systemMass);
    visit(vehicle.body.mass.driver, vehicle.body.systemMass);
    visit(vehicle.engine.engineBlock.body, vehicle.engine.systemMass);
    visit(vehicle.transmission.housing.body, vehicle.transmission.systemMass);
}

// The size must match the list: a seventeenth entry does not compile, while a removed one leaves a
// null pointer at the end that the loops would follow. Registration and summing both go through
// the systems in this order.
static std::array<SystemMass*, 16> systemsOf(Vehicle& vehicle) {
    return {&vehicle.driveline.systemMass,
            &vehicle.brakes.systemMass,
            &vehicle.frontAxle.systemMass,
            &vehicle.rearAxle.systemMass,
            &vehicle.body.systemMass,
            &vehicle.wheel_1.systemMass,
            &vehicle.wheel_2.systemMass,
            &vehicle.wheel_3.systemMass,
            &vehicle.wheel_4.systemMass,
            &vehicle.frontSubframe.systemMass,
            &vehicle.rearSubframe.systemMass,
            &vehicle.fead.systemMass,
            &vehicle.engine.systemMass,
            &vehicle.transmission.systemMass,
            &vehicle.engineCoolantSystem.systemMass,
            &vehicle.fuelTank.systemMass};
}
void registerSystems(Car& car) {
    // Emptied first, so that the systems enter a fresh registry.
    car.totalMass.emptyRegistry();
    for (SystemMass* system : systemsOf(car.vehicle)) system->assignSystem();
}

void startBodies(Vehicle& vehicle) {
    visitRigidBodies(vehicle, [](RigidBody& body, const SystemMass&) { body.startMotion(); });
}

void placeAxesOfBodies(Car& car) {
    visitRigidBodies(car.vehicle, [](RigidBody& body, const SystemMass&) { body.placeAxes(); });
}

// Bodies that turn in bearings.

void checkMasses(const Car& car) {
    const Vehicle& vehicle = car.vehicle;
    const Brakes& brakes = vehicle.brakes;
    for (const Brake* brake : brakes.all) brake->disc.body.checkMass();
    vehicle.frontAxle.steering.steeringWheelModel.wheelCentre.checkMass();
    vehicle.engine.flywheel.rotatingBody.checkMass();
}

void weigh(Car& car) {
    Vehicle& vehicle = car.vehicle;
    vehicle.body.mass.place(vehicle.chassisFrame);
    // The visitor passes the owning system along, and the body adds itself there. Brakes,
    // steering, wheels, engine and transmission have weigh methods of their own, called below.
    visitRigidBodies(vehicle, [](RigidBody& body, const SystemMass& system) { body.addTo(system); });
    vehicle.brakes.weigh();
    vehicle.frontAxle.steering.weigh();
    for (Wheel* wheel : vehicle.wheels) wheel->weigh();
    vehicle.engine.weigh();
    vehicle.transmission.weigh();

    // Sums come only after the bodies have entered; a body added later would be missing. The total
    // follows the system sums for the same reason.
    for (SystemMass* system : systemsOf(vehicle)) system->sumUp(vehicle.chassisFrame);
    car.totalMass.sumUp();
}
