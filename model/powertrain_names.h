#pragma once
#include "car.h"
#include "mechanics/connector.h"

// What the parts of the powertrain call the places where they are joined.

// A shaft as its flanges show it.
struct TurningShaft {
    const Real& phi;
    const RealWithDer& w;
};

// The end of a shaft, with the frame of its bearing.
void shaftEnd(const Name& name, const Joint& bearing, const TurningShaft& shaft);
void shaftEnd(const Name& name, const Joint& bearing, const TurningShaft& shaft, const Real& tau,
              double sign = 1);
void freeEnd(const Name& name, const Joint& bearing, const TurningShaft& shaft);

// Two shafts that meet in one axis, and a sensor that shows the rotation of a shaft in the world's axes.
void turnAlike(const Name& name);
void resolvedInWorld(const Name& sensor);

// Between a flange with the axes of the chassis and one with those of the powertrain. tau acts on the first.
void transform(const Name& name, const Joint& onChassis, const Joint& inPowertrain, const TurningShaft& shaft,
               const Real& tau, double sign = 1);
void freeTransform(const Name& name, const Joint& onChassis, const Joint& inPowertrain,
                   const TurningShaft& shaft);

// The places. Those of the chassis have its axes, the others lie across the car.
struct PowertrainJoints {
    explicit PowertrainJoints(const Vehicle& vehicle);
    const Vehicle& vehicle;
    const TurningShaft crank, inputShaft, outputShaft;
    Joint chassis, mount;
    Joint blockOnChassis, endOnChassis, gearboxOnChassis, inputOnChassis, outputOnChassis;
    Joint block, crankEnd, gearbox, input, output;
    Joint differential;    // with the axes of the chassis

    void nameMounts() const;
    void nameEngine() const;
    void nameTransmission() const;
    void nameDriveline() const;
    void nameSupplies() const;
    void nameSystems() const;

private:
    void nameCrank() const;
    void nameStarter() const;
    void nameEngineEnds() const;
    void nameSensors() const;
    void nameSignals() const;
    void nameTransmissionEnds() const;
    void nameClutch() const;
    void nameGearset() const;
};

void nameJointsOfPowertrain(const Car& car);
