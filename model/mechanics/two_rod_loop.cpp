/*
 * Spreads the data of a two-rod loop over its joints and rods and works out the rods' geometry.
 * dependentParameters copies both shims to the adjustments that build adds to the rods, so it has
 * to run before build. placeShape reads rod1Shape.r and rod 1's frame_ia, so both must be settled
 * first.
 */
#include "mechanics/two_rod_loop.h"
#include "dsmodel/guards.h"
#include "mechanics/kinematics.h"

TwoRodLoop::TwoRodLoop(const Name& name, bool branch, const LoopRelations& relations,
                       const TwoRodLoopGiven& data)
    : Component(name),
      ownLooks(data.ownLooks),
      n1_a("n1_a", "Axis 1 of universal joint [1]", data.n1_a),
      phi_guess("phi_guess", "Guess of the revolute angle [rad]", data.phi_guess),
      shim_1("shim_1", "Shim of rod 1 [m]", data.shim_1),
      shim_2("shim_2", "Shim of rod 2 [m]", data.shim_2),
      f_crit("f_crit", "Critical frequency of the adjustment filters [Hz]", data.f_crit),
      enableCompliance("enableCompliance", "=true to enable compliance", data.enableCompliance),
      rod2Diameter("rod2Diameter", "Diameter of rod 2 [m]", data.rod2Diameter),
      rod1("rod1", relations.rod1, data.n1_a),
      revolute("revolute", branch, relations.revolute, computed()),
      rod1Compliance("rod1Compliance", data.compliance) {}

void TwoRodLoop::dependentParameters() {
    revolute.phi_guess = phi_guess;
    revolute.overrideSolution(manualOverride);
    revolute.cylinderLength = revoluteLength;
    revolute.cylinderDiameter = revoluteDiameter;
    rod1.n1_a = n1_a;
    rod1.sphereDiameter = sphereDiameter;
    rod1.rodWidth = rod1Diameter;
    rod1.rodHeight = rod1Diameter;
    rod1.cylinderLength = cylinderLength;
    rod1.cylinderDiameter = cylinderDiameter;
    rod1Compliance.enable = enableCompliance;
    rod2.span(rRod2_ib, rod2Diameter);
    rod2AdjustmentWidth = rod2Diameter;
    rod2AdjustmentHeight = rod2Diameter;
    fixedAdjustment_1 = shim_1;
    fixedAdjustment_2 = shim_2;
}

// Rod 1 is drawn without its shim.
void TwoRodLoop::displaySizes() { rod1Shape.span(rRod1_ia, rod1Diameter); }
void TwoRodLoop::placeShape() { rod1ShapeEnd = position(rod1.frame_ia, rod1Shape.r); }

void TwoRodLoop::build() {
    // The text spells out the same squared length as the vector before it, with the shim as %7, so
    // the two must change together. A rod of (0.3, 0, 0) m with a shim of 0.01 m along x gives
    // 0.31 * 0.31 = 0.0961 and a rodLength of 0.31 m.
    rod1.build(rRod1_ia + fixedAdjustment_1 * eAdjust_1,
               Expression("(%1+%7*%2)*(%1+%7*%2)+(%3+%7*%4)*(%3+%7*%4)+(%5+%7*%6)*(%5+%7*%6)", rRod1_ia.x,
                          eAdjust_1.x, rRod1_ia.y, eAdjust_1.y, rRod1_ia.z, eAdjust_1.z, fixedAdjustment_1));
    eRod1_ia = rod1.eRod_ia;
    // rodLength is a result of rod1.build and includes shim 1, so this line has to stay behind
    // that call.
    revolute.lengthConstraint = rod1.rodLength;
    revolute.hinge(n_b, rRod2_ib + fixedAdjustment_2 * eAdjust_2);
}
