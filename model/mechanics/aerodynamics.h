/*
 * Holds the data of a body's drag, side force and lift, and the shapes that show them.
 * PressureCentre keeps the point where the forces act with its colours and sizes; Aerodynamics
 * adds coefficients and areas, and builds a force arrow and a ball from the centre's data.
 */
#pragma once
#include "mechanics/force_arrow.h"
#include "mechanics/joint_shapes.h"

// Where the air's forces act, and how they are shown.
struct PressureCentre : Component, Settled {
    using Component::Component;

    RealVector r0CP{"r0CP", "Vector from frame to centre of pressure, resolved in frame [m]", given()};

    // displayed
    Displayed displayed;
    // The three entries are the colour's channels, each given on its own.
    Colour sphereColour{
        "sphereColour", "Colour of sphere at centre of pressure", {given(), given(200), given(255)}};
    Real sphereDiameter{"sphereDiameter", "Diameter of CoP sphere [m]", given(0.1)};
    Colour forceColour_x{"forceColour_x", "Colour of arrow along x", {given(255), given(), given()}};
    Colour forceColour_y{"forceColour_y", "Colour of arrow along y", {given(), given(255), given()}};
    Colour forceColour_z{"forceColour_z", "Colour of arrow along z", {given(), given(), given(255)}};
    // A larger value shortens the arrows: at 1000 N/m a force of 500 N is drawn 0.5 m long.
    Real scale{"scale", "Force per length of arrows [N/m]", given(1000)};
    Real specularCoefficient{"specularCoefficient", "Reflection of ambient light", given(0.7)};
};

// Drag, side force and lift of a body in the air. The data are its own parameters or its holder's.
struct Aerodynamics : Component {
    using Component::Component;

    Settled settled;
    Real Cd{"Cd", "Drag coefficient [1]", given()};
    Real Ad{"Ad", "Reference area of drag [m2]", given()};
    Real Cy{"Cy", "Side force coefficient [1]", given()};
    // Declared without given, unlike Ad, so no default comes with it here; the same holds for Al.
    Real Ay{"Ay", "Reference area of side force [m2]"};
    Real Cl{"Cl", "Lift coefficient [1]", given()};
    Real Al{"Al", "Reference area of lift [m2]"};
    // Must stay above aeroForceXYZ and CoPShape. Members are initialized in the order of
    // declaration, and both take their looks from the centre. CoPShape also uses the arrow's r_0
    // and R, so it comes last.
    PressureCentre centre{"", given()};
    Moving moving;
    ForceArrow aeroForceXYZ{
        "aeroForceXYZ", 0.02, {centre.forceColour_x, centre.forceColour_y, centre.forceColour_z}};
    Ball CoPShape{"CoPShape",
                  {aeroForceXYZ.r_0, aeroForceXYZ.R},
                  centre.sphereDiameter,
                  {sameAs(centre.sphereColour), sameAs(centre.specularCoefficient)}};
};
