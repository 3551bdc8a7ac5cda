/*
 * Sizes the cylinder of a revolute joint by the defaults of the world.
 */
#pragma once
#include "mechanics/world.h"

// Revolute joint, shown as a cylinder along its axis.
struct HingeShape : Component, Settled {
    using Component::Component;

    Real cylinderLength{"cylinderLength", "Length of cylinder representing the joint axis [m]"};
    Real cylinderDiameter{"cylinderDiameter", "Diameter of cylinder representing the joint axis [m]"};

    // Nothing but the world counts here, so a call replaces whatever both sizes held before.
    void sizes(const World& world) {
        cylinderLength = world.defaultJointLength;
        cylinderDiameter = world.defaultJointWidth;
    }
};
