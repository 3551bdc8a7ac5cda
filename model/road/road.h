/*
 * Holds what is known of a circular road and of its drawing. Road has the given and computed
 * values; its RoadVisualiser takes over grid, size and colour and passes what the drawing needs
 * through surface to drawing. Users ask the road through at, which returns a RoadPoint with the
 * place, the normal and their changes, and through velocity and velocityRate, which need the
 * tables to exist.
 */
#pragma once
#include "mechanics/fixed_frame.h"

// Texture of the road's surface.
struct RoadType : Component {
    using Component::Component;

    Integer id{"id", "Identification of the road type", constant(11)};
    // A larger factor raises textureSquares and with it the number of points along the road.
    Real widthFactor{"widthFactor", "Length per width of the texture in pixels [1]", constant(2)};
    Real length{"length", "Length of the texture for looping [m]", constant(10)};
    // While false, pointsAcross gives 2 and skips its divisions.
    Boolean repeatY{"repeatY", "=true if the texture may be looped laterally", constant(false)};
};

// Points of the drawn road.
struct RoadGrid : Component, Settled {
    // surface and drawing leave repeat as computed, since draw hands repeatX on to them from the
    // visualiser, which has it as a parameter.
    explicit RoadGrid(const Name& name, const Given& repeat = computed())
        : Component(name), repeatX("repeatX", "=true to repeat the texture along the road", repeat) {}

    Integer nu{"nu", "Number of points along the road"};
    Integer nv{"nv", "Number of points across the road"};
    Boolean multiColouredSurface{"multiColouredSurface", "=true if each point has a colour", constant(false)};
    Boolean repeatX;
};

// Its texture. Across the road it is never repeated.
struct RoadTexture : Component {
    using Component::Component;
    // If false, draw sets extra_ to 0, whatever the other two fields say.
    Boolean useTexture{"useTexture", "=true if the road has a texture", constant(true)};
    Integer texture{"texture", "Number of the texture", constant(11)};
    // Goes into the digits of extra_; the number of points across depends on RoadType::repeatY
    // instead.
    Boolean repeatY{"repeatY", "=true to repeat the texture across the road", constant(false)};
};

// The road as it is drawn.
struct RoadVisualiser : RoadGrid {
    // sameAs ties the bank angle to the one handed in, so there is a single angle to set. In the
    // initialisers banking means the parameter, which hides the member.
    RoadVisualiser(const Name& name, const Real& banking)
        : RoadGrid(name, parameter(true)),
          banking("banking", "Bank angle of the circuit [rad|deg]", sameAs(banking)) {}

    FixedFrame frame{"frame_a"};
    RoadTexture texture{""};
    Colour roadColour{"roadColour", "Colour of road"};
    Real length{"length", "Length of road [m]"};
    Real width{"width", "Width of road [m]"};
    Real banking;
    struct Surface : RoadGrid {
        using RoadGrid::RoadGrid;
        FixedFrame frame{"frame_a"};
        RoadTexture texture{""};
        Colour colour{"colour", "Colour of surface"};
        // draw turns it into alpha = 1 - transparency, so 0 gives 1.
        Real transparency{"transparency", "Transparency of surface: 0 opaque, 1 transparent", parameter(0)};
        Boolean wireframe{"wireframe", "=true to show the surface as a wireframe", parameter(false)};
        Real specularCoefficient{"specularCoefficient", "Reflection of ambient light",
                                 parameter(0, atLeast(0))};
    } surface{"surface"};

    // as the animation knows it
    struct Drawing : RoadGrid {
        // Reads members of surface, so surface must be declared before drawing.
        Drawing(const Name& name, const Surface& surface)
            : RoadGrid(name),
              transparency("transparency", "Transparency of surface: 0 opaque, 1 transparent",
                           sameAs(surface.transparency)),
              specularCoefficient("specularCoefficient", "Reflection of ambient light",
                                  sameAs(surface.specularCoefficient)) {}
        FixedFrame frame{""};
        Boolean wireframe{"wireframe", "=true to show the surface as a wireframe"};
        RoadTexture texture{""};
        Colour color{"color", "Colour of surface", constant(255)};
        Real transparency, specularCoefficient;
        Real extra_{"extra_", "Texture and how it is repeated, as digits"};
        Real material{"material", "Colour and reflection, as digits"};
        Real alpha{"alpha", "Opacity of surface: 0 transparent, 1 opaque"};
        static constexpr const char* point = "Points of the surface, along and across the road [m]";
        // The size is fixed in the type, while nu and nv are computed. The constants for radius,
        // width, texture and resolution lead to just 32 and 2; whoever changes them must adapt
        // this size and the numbers in drawPoints.
        Reals<32, 2> x{"x", point}, y{"y", point}, z{"z", point};
    } drawing{"surface.surface", surface};

    // To be called once the road has filled in grid and colour.
    void draw();
    void drawPoints(double radius);
};

// A place on the surface, its normal, and how both change along the road (s) and across it (w).
struct RoadPoint {
    // along and across are the derivatives of r_0 by s and w, not unit vectors: along grows with
    // w. normalAlong is the derivative of n_z by s; none is needed by w, as the normal stays the
    // same across the road.
    Vector r_0, n_z, along, across, normalAlong;
};

// Circular test road with the friction of its surface and the speed at which it is to be driven.
struct Road : Component, Settled {
    using Component::Component;
    // One slot for each of the two tables that createTables makes.
    const OwnTable frictionSlot = 0, velocitySlot = 1;

    // given
    RoadType roadType{"roadType"};
    // Fills every inner cell of frictionData, so the table has the same value everywhere.
    Real mue{"mue", "Default friction coefficient of the road [1]", parameter(1)};
    Colour noFrictionColour{"noFrictionColour", "Colour of road without friction", parameter(170, 170, 170)};
    Colour roadColour{"roadColour", "Colour of road", parameter(95, 95, 95)};
    // Takes a_x out of the last point of velocityData, which leaves the table level.
    Boolean constantVelocity{"constantVelocity", "=true for a test at constant velocity", parameter(true)};
    Real v_start{"v_start", "Target start velocity [m/s]", parameter(5)};
    Real startAccelerationAfter{"startAccelerationAfter",
                                "Distance to travel before the acceleration starts [m]", parameter(50)};
    // Met exactly at v_start only. The table rises linearly over distance, by 0.25 m/s in 5 m with
    // these values, so a car that follows it accelerates by 0.05 times its speed: 0.25 m/s2 at 5
    // m/s, but 0.5 m/s2 at 10 m/s.
    Real a_x{"a_x", "Target longitudinal acceleration [m/s2]", parameter(0.25)};
    // Turns v_start into a distance and a_x into a speed for the last table point. Its size
    // cancels out of the slope a_x / v_start.
    Real unitTime{"unitTime", "Time constant that corrects units [s]", parameter(1)};
    // A divisor in at, so it must not be 0.
    Real radius{"radius", "Radius of the circle's centre line [m]", constant(7.625)};
    Real width{"width", "Width of road [m]", constant(3)};
    Real banking{"banking", "Bank angle of the circuit [rad|deg]", parameter(0)};
    Boolean constMue{"constMue", "=true for constant friction, =false to read it from a file",
                     constant(true)};
    Boolean frictionTableExists{"frictionTableExists", "=true if friction is read from a file",
                                constant(false)};
    Integer animationResolution{"animationResolution", "Factor for the number of points drawn", constant(1)};

    // computed
    RealVector centre{"centre", "Centre of the circle, resolved in world frame [m]", constant(0)};
    Real innerRadius{"innerRadius", "Radius of the inner edge [m]"};
    Real outerRadius{"outerRadius", "Radius of the outer edge [m]"};
    Real length{"length", "Length of road [m]"};
    Real sMin{"sMin", "Start of a lap [m]", constant(0)};
    Real sMax{"sMax", "End of a lap [m]"};
    // GroundCoordinates::startValues takes its first s from here.
    Real s_start{"s_start", "Guess of the start position along the road [m]"};
    Integer textureSquares{"textureSquares", "How often the width fits into the road's length"};
    Integer textureLoops{"textureLoops", "How often the texture fits into the road's length"};
    Integer nu{"nu", "Number of points along the road"};
    Integer nv{"nv", "Number of points across the road"};
    // The first column holds the distances 0 and 1, the first row -1 and 1; dependentParameters
    // fills the rest.
    Reals<3, 3> frictionData{"frictionData",
                             "Friction coefficient over the distances along and across the road",
                             {0, -1, 1, 0, computed(), computed(), 1, computed(), computed()}};
    // Each row is a distance and the speed there. The distances must rise from row to row.
    Reals<3, 2> velocityData{"velocityData",
                             "Target velocity over distance",
                             {0, computed(), computed(), computed(), computed(), computed()}};
    static constexpr const char *smoothness = "Smoothness of the table",
                                *extrapolation = "Extrapolation of the table";
    Integer frictionSmoothness{"frictionSmoothness", smoothness, constant(1)};
    Integer frictionExtrapolation{"frictionExtrapolation", extrapolation, constant(1)};
    Integer velocitySmoothness{"velocitySmoothness", smoothness, constant(1)};
    // Continues the line through the last two points, so the speed goes on rising beyond the
    // table, whereas friction holds its last value.
    Integer velocityExtrapolation{"velocityExtrapolation", extrapolation, constant(2)};
    // Counted from 1, so column 2 is velocityData(row, 1).
    Integer velocityColumn{"velocityColumn", "Column of the table with the velocities", constant(2)};
    Integer frictionTable{"frictionTableID.id", "Identification of the friction table"};
    // Set by createTables. velocity and velocityRate pass it on, so they may be called only
    // afterwards.
    Integer velocityTable{"velocityTableID.id", "Identification of the velocity table"};

    // components
    RoadVisualiser road{"road", banking};

    // Must run before createTables, which reads the two matrices filled here. itsStart becomes
    // s_start.
    void dependentParameters(const Real& itsStart);
    void createTables();

    // s: distance along the centre line, w: across it, outwards
    RoadPoint at(double s, double w) const;
    double velocity(double s) const;    // to be driven at
    // The rate over time, hence der_s: the slope of the table alone would be per metre.
    double velocityRate(double s, double der_s) const;

private:
    // Reads length, so it is called only after that is set.
    void gridPoints();
    double pointsAcross() const;
};
