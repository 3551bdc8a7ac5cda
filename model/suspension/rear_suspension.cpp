/*
 * Fills in the design of the rear suspension. Hardpoints and masses are the same for both corners,
 * while shims, preload and arm angle are set side by side for left and right.
 */
#include "suspension/axle.h"

// Both corners take the points of the left side.
static void hardpoints(SuspensionLinkage& corner) {
    corner.r0WC = {-1.547, 0.6, 0};
    corner.r0LCAFJ = {-1.29, 0.2, -0.125};
    corner.r0LCARJ = {-1.64, 0.23, -0.125};
    corner.r0LCAOJ = {-1.547, 0.505, -0.125};
    corner.r0UCAFJ = {-1.31, 0.24, 0.065};
    corner.r0UCARJ = {-1.64, 0.255, 0.065};
    corner.r0UCAOJ = {-1.547, 0.495, 0.09};
    corner.r0TIJ = {-1.68, 0.2345, -0.07};
    corner.r0TOJ = {-1.64, 0.505, -0.0665};
    corner.r0RP = {-1.357586, 0.225022, 0.121098};
    corner.r0PIJ = {-1.4565, 0.16, 0.1408};
    corner.r0POJ = {-1.54, 0.43, -0.118};
}

void designRearSuspension(Axle& axle) {
    for (SuspensionLinkage* corner : {&axle.leftLinkage, &axle.rightLinkage}) {
        hardpoints(*corner);
        corner->uprightMass.set(2, {0.08, 0.05, 0}, {0.1, 0.1, 0.1});
        corner->ucaMass.set(1, {0, 0.15, 0}, {0.01, 0.01, 0.01});
        corner->lcaMass.set(1, {0, 0.15, 0}, {0.01, 0.01, 0.01});
        // The centre lies at half the rod's length: r0TIJ and r0TOJ are 0.2735 apart, half of
        // which is 0.137. A slender rod then has 0.3 * 0.2735^2 / 12 = 0.0019 across its axis, so
        // a change of these points calls for new values here.
        corner->trackrodMass.set(0.3, {0.137, 0, 0}, {3e-5, 0.0019, 0.0019});
    }

    SuspensionSetup& left = axle.setup.left;
    left.shim_1 = 0.002789163107;
    left.shim_3 = -0.005529373313;
    left.shim_5 = -0.000564107704;
    left.preload_9 = 0.012490395257;
    // The arm's angle changes its sign between the sides. Shims and preload keep theirs and differ
    // by about 2e-7 at most.
    left.phiLowerControlArm = -0.033171949502;
    left.fUpright = -34;
    left.fTrackrod = -110;
    left.fPushrod = 845;

    SuspensionSetup& right = axle.setup.right;
    right.shim_1 = 0.002789158682;
    right.shim_3 = -0.005529401631;
    right.shim_5 = -0.000564107136;
    right.preload_9 = 0.012490193316;
    right.phiLowerControlArm = 0.033172095793;
    right.fUpright = -34;
    right.fTrackrod = -110;
    right.fPushrod = 845;
}
