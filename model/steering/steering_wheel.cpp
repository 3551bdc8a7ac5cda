#include "dsmodel/guards.h"
#include "suspension/front_axle.h"

SteeringWheel::SteeringWheel(const Name& name, const Steering& steering)
    : Component(name),
      steering(steering),
      wheelCentre("wheelCentre", {.r_CM = parameter(0), .across = parameter(0.01), .products = parameter(0)}),
      steeringColumn("steeringColumn",
                     {.include3D = parameter(true), .r_CM = parameter(0), .I_yy = parameter(0.001)}) {
    for (TurningPart* part : {&wheelRim, &spokes_1, &spokes_2}) connect(part->r_0, bearing.r_0);
}

void SteeringWheel::wheel() {
    L = shapeLength(steering.r0SWC, steering.r0SCUJ);
    mSW = steering.mSW;
    I_SW = steering.I_SW;
    diameterSW = steering.diameterSW;

    wheelCentre.m = mSW;
    wheelCentre.inertia.I_11 = I_SW;
    wheelCentre.length = diameterSW * 0.05;
    wheelCentre.width = diameterSW * 0.5;
    wheelCentre.height = wheelCentre.width;
    wheelCentre.innerCopy(steering.axle.world);
    wheelCentre.enter(steering.axle.systemMass);
}

void SteeringWheel::rimAndSpokes() {
    wheelRim.length = diameterSW * 0.05;
    wheelRim.width = diameterSW;
    wheelRim.height = wheelRim.width;
    spokes_1.width = diameterSW * 0.9;
    spokes_2.r_shape.z = diameterSW * 0.225;
    spokes_2.height = diameterSW * 0.45;
}

void SteeringWheel::column() {
    steeringColumn.m = mColumn;
    steeringColumn.m_Thermal = steeringColumn.m;
    steeringColumn.length = L;
    steeringColumn.outerDiameter = diameterSW * 0.05;
    steeringColumn.I_xx = I_Column;
    steeringColumn.dependentParameters(steering.axle.world);
}

void SteeringWheel::turnShapes(double phi, double w) {
    for (TurningPart* part : {&wheelRim, &spokes_1, &spokes_2}) part->turn(bearing.R, phi, w);
    columnShapes.turn(phi);
}
