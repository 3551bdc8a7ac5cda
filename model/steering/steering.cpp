#include "steering/steering.h"
#include "dsmodel/guards.h"
#include "suspension/front_axle.h"

void Steering::rackPoints() {
    r0TIJ_L = axle.leftLinkage.onItsSide(axle.leftLinkage.r0TIJ);
    r0TIJ_R = axle.rightLinkage.onItsSide(axle.rightLinkage.r0TIJ);
    r0SCLJ = (r0TIJ_L + r0TIJ_R) * 0.5;
    r0SCM = r0SCLJ;
    rackMass.r0CMR = (r0TIJ_R - r0TIJ_L) * 0.5;
}

void Steering::rackInertia() { rackMass.cylinder(steeringLinkage.rack.width, shapeLength(r0TIJ_R, r0TIJ_L)); }

void Steering::rackAxes() {
    RealVector &x = rackMass.n_XR, &y = rackMass.n_YR;
    x = direction(r0TIJ_L, r0TIJ_R);
    y.x = x.y;
    y.y = -x.x;
}

void Steering::wheelPlace() {
    FixedRotationInDegrees& rotation = fixedTranslation.rotation;
    fixedTranslation.span(r0SWC, axle.world);
    rotation.n_x = r0SCUJ - r0SWC;
    rotation.n_y.x = rotation.n_x.y;
    rotation.n_y.y = -rotation.n_x.x;
    rotation.rotate();
}
