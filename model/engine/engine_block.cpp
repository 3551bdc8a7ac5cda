/*
 * Computes the block's centre of mass, heat capacity and drawing, and prints a warning when it
 * gets too hot. dependentParameters settles the mass data before the casing uses them, then runs
 * outline and cylinderShapes in that order, as the cylinders stand on heights and positions from
 * the outline.
 */
#include "engine/engine_block.h"
#include "dsmodel/evaluate.h"
#include "dsmodel/guards.h"
#include "dsmodel/relations.h"
#include "functions/conversions.h"
#include "library/streams.h"
#include "matrixop/strings.h"

// The block is as long as the crank.
void EngineBlock::dependentParameters(double crankLength, const SystemMass& system, const World& world) {
    // The centre lies halfway along the crank; y and z keep their parameters. It goes into the
    // body before the casing's own parameters are worked out.
    rCM.x = crankLength / 2;
    body.mass.r_CM = Vector(rCM);
    Casing::dependentParameters(system, world);
    // Never less than that of 1 kg: with cp 4000, a mass of 0.5 gives 4000 J/K and not 2000, while
    // 100 gives 400000. So a block without mass still has a heat capacity to divide by.
    heatCapacity = modelMax(cp, cp * m);
    tempWarningThreshold = warningThreshold;
    engineBlockVis.outline();
    engineBlockVis.cylinderShapes();
}

void EngineBlock::warn(double temperature) const {
    if (!whenFires(isTooHot, temperature >= tempWarningThreshold)) return;
    const auto print = [](const std::string& text) { ModelicaInternal_print(text.c_str(), ""); };
    const auto text = [](double x) { return std::string(RealToString(x, 1, 0)); };
    // The default of 393.15 K prints as 120 and 248 degrees.
    const std::string line(84, '*'), threshold = text(to_degC(tempWarningThreshold)) +
                                                 " degrees celcius or " +
                                                 text(to_degF(tempWarningThreshold)) + " farenheit";
    print("\n" + line);
    print("\n   WARNING!: The temperature of the engine block has exeeded " + threshold);
    print("   Ensure that the engine thermal block heat ports are connected correctly");
    print("   The temperature was exceeded at simulation time " + text(runningInstance().modelTime));
    print("\n" + line);
    print("\n");
}

void EngineBlockVisualiser::outline() {
    // Half a stroke of crank, the rod and the clearance above each other: 0.0395 + 0.1343 + 0.02 =
    // 0.1938 m by default. H2 and the shoulders are shares of it, so it comes first.
    data.H0 = data.stroke / 2 + data.clearance + data.stroke * data.rodLength;
    data.H2 = data.H0 * data.crankcase;
    // The bottom slopes at 45 degrees, so L1 / sqrt(2) is its extent both in y and in z.
    const double slope = data.L1 * 0.7071067811865476, half = data.W1 / 2, halfTop = data.W0 / 2;
    const double top = data.H2 * data.shoulder;
    data.Table = {slope - half, -data.H1,
                  half - slope, -data.H1,    //
                  -half,        slope - data.H1,
                  half,         slope - data.H1,    //
                  -half,        data.H2,
                  half,         data.H2,    //
                  -halfTop,     top,
                  halfTop,      top,    //
                  -halfTop,     data.H0,
                  halfTop,      data.H0};
    // Starts at one pitch, not at the end of the block: a pitch of 0.2 puts the cylinders at 0.2,
    // 0.4, 0.6 and 0.8 of its length.
    for (int i = 0; i < 4; i++) cylinder_positions[i] = zBack * ((i + 1) * pitch);
    fixedRotation.angle = angle;
    fixedRotation.rotate();
    fixedRotation.width = fixedRotation.height = 0;    // it has no shape
}

void EngineBlockVisualiser::cylinderShapes() {
    for (int i = 0; i < 4; i++) {
        Shape& cylinder = cylinders[i];
        cylinder.r_shape.x = cylinder_positions[i];
        // The pipe points upwards from here, so its top is level with that of the block, at H0.
        cylinder.r_shape.z = data.H0 - data.stroke;
        cylinder.length = data.stroke;
        cylinder.width = cylinder.height = data.bore * 1.1;
        // For a pipe this is the inner diameter per outer one, here 1 / 1.1 or about 0.91.
        cylinder.extra =
            divide(data.bore, data.bore * 1.1, Expression("%1", data.bore), Expression("%1*1.1", data.bore));
    }
}
