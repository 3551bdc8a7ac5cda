/*
 * Sets up the steering wheel with its upper column and keeps its shapes turning with the hands.
 * The constructor ties the turning parts to the bearing, dependentParameters takes masses and
 * sizes from the steering, and turnShapes follows the current angle.
 */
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

void SteeringWheel::dependentParameters() {
    L = shapeLength(steering.r0SWC, steering.r0SCUJ);
    mSW = steering.mSW;
    I_SW = steering.I_SW;
    diameterSW = steering.diameterSW;

    wheelCentre.m = mSW;
    wheelCentre.inertia.I_11 = I_SW;
    // The shapes are fractions of the wheel's diameter. With diameterSW = 0.4 and the default
    // values the hub is 0.02 long and 0.2 wide, and the rim is 0.02 thick.
    wheelCentre.length = diameterSW * hubLength;
    wheelCentre.width = diameterSW * hubDiameter;
    wheelCentre.height = wheelCentre.width;
    wheelCentre.innerCopy(steering.axle.world);
    wheelCentre.enter(steering.axle.systemMass);

    wheelRim.length = diameterSW * rimThickness;
    wheelRim.width = diameterSW;
    wheelRim.height = wheelRim.width;
    spokes_1.width = diameterSW * innerDiameter;
    // Uses the width set just before. A diameter of 0.4 gives a width of 0.36, an offset of 0.09
    // and a height of 0.18.
    spokes_2.r_shape.z = spokes_1.width / 4;    // from the hub down
    spokes_2.height = spokes_1.width / 2;

    steeringColumn.m = mColumn;
    steeringColumn.m_Thermal = steeringColumn.m;
    steeringColumn.length = L;
    steeringColumn.outerDiameter = diameterSW * columnDiameter;
    steeringColumn.I_xx = I_Column;
    // Comes after the mass, length, diameter and inertia are set, and before columnShapes takes
    // its sizes.
    steeringColumn.dependentParameters(steering.axle.world);
    columnShapes.sizes();
}

void SteeringWheel::turnShapes(double phi, double w) {
    for (TurningPart* part : {&wheelRim, &spokes_1, &spokes_2}) part->turn(bearing.R, phi, w);
    columnShapes.turn(phi);
    // Needs the current bearing.R. bearingOf shows the result as the bearing's der_T.
    der_T = derivative(bearing.R.T, bearing.R.w);
}
