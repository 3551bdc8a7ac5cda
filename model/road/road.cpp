/*
 * Lays out a circular, banked road: its lengths and tables, its drawing, and its shape and target
 * speed at a given distance. dependentParameters comes first, since it fills the data from which
 * createTables makes the tables; velocity and velocityRate in turn need the velocity table. at
 * computes a place from radius and banking alone.
 */
#include "road/road.h"
#include "dsmodel/guards.h"
#include "functions/display_codes.h"
#include "functions/road.h"
#include "functions/tables.h"
#include "matrixop/integer_arrays.h"
#include "matrixop/real_arrays.h"
#include "tables/table_curves.h"
#include <numbers>

void Road::dependentParameters(const Real& itsStart) {
    innerRadius = radius - width / 2;
    outerRadius = radius + width / 2;
    length = radius * 2 * std::numbers::pi;
    sMax = length;
    s_start = itsStart;

    // Row 0 and column 0 hold the distances, so only the four inner cells take mue.
    for (const int row : {1, 2}) {
        for (const int column : {1, 2}) frictionData(row, column) = mue;
    }
    // Speed over distance in three points. With the given parameters they are (0, 5), (50, 5) and
    // (55, 5), or (55, 5.25) without constantVelocity. v_start must be above 0, or the last two
    // points share one distance.
    velocityData(0, 1) = v_start;
    velocityData(1, 0) = startAccelerationAfter;
    velocityData(1, 1) = v_start;
    velocityData(2, 0) = startAccelerationAfter + v_start * unitTime;
    velocityData(2, 1) = v_start + (constantVelocity ? 0 : a_x * unitTime);

    // Needs length, and must run before nu and nv are handed on below.
    gridPoints();
    road.roadColour = roadColour;
    road.length = length;
    road.width = width;
    road.nu = nu;
    road.nv = nv;
    // Passes the grid and colour on to the drawing, so the fields above must be set first.
    road.draw();
    road.drawPoints(radius);
}

// So many points that the texture keeps its proportions, and at least both ends.
static double points(double a, double b) { return modelMax(modelMax(a, b) + 1, 2); }

// Without lateral looping the two edges are enough.
double Road::pointsAcross() const {
    if (!roadType.repeatY) return 2;
    const double strips = divide(width, roadType.length * roadType.widthFactor, Expression("%1", width),
                                 Expression("%1*%2", roadType.length, roadType.widthFactor));
    const double part =
        divide(roadType.length, length, Expression("%1", roadType.length), Expression("%1", length));
    return points(modelFloor(strips), modelFloor(part));
}
// With the given values 2 * 47.91 / 3 makes 31 squares and 47.91 / 10 makes 4 loops, so nu =
// max(31, 4) + 1 = 32, while nv = 2.
void Road::gridPoints() {
    textureSquares = modelFloor(reciprocal(width) * roadType.widthFactor * length);
    textureLoops = modelFloor(reciprocal(roadType.length) * length);
    nu = modelFloor(animationResolution * points(textureSquares, textureLoops));
    nv = modelFloor(animationResolution * pointsAcross());
}

// The grid goes from here to surface and from there to drawing. The qualified operator assigns the
// RoadGrid part alone, so it leaves texture and colour as they are.
void RoadVisualiser::draw() {
    surface.RoadGrid::operator=(*this);
    surface.colour = roadColour;
    drawing.RoadGrid::operator=(surface);
    drawing.wireframe = surface.wireframe;
    const RoadTexture& texture = drawing.texture;
    const double repeated = double(texture.repeatY) * 100 + double(drawing.repeatX);
    // Decimal digits: the flags for repeating, two places for the texture, then a 1. Texture 11
    // repeated along the road gives (1 * 100 + 11) * 10 + 1 = 1111. A number above 99 would run
    // into the flags.
    drawing.extra_ = texture.useTexture ? (repeated * 100 + texture.texture) * 10 + 1 : 0;
    drawing.material = shapeMaterialCode(1, 1, 1, surface.specularCoefficient);
    drawing.alpha = 1 - surface.transparency;
}

void RoadVisualiser::drawPoints(double radius) {
    const Running call(
        "road.road.surface.surface.surfaceCharacteristic_Unique'\"road.road.surface.surface\"'("
        "32, 2, false, 7.625, 3.0, road.banking)");
    const roads::SurfacePoints points =
        roads::surfaceCharacteristic(32, 2, multiColouredSurface, radius, width, banking);
    // 64 is 32 * 2, the size of each array, and must follow the two numbers in the call above.
    std::copy_n(points.X.data, 64, drawing.x.data());
    std::copy_n(points.Y.data, 64, drawing.y.data());
    std::copy_n(points.Z.data, 64, drawing.z.data());
}

void Road::createTables() {
    {
        // The braces end this Running before the one for the second table begins.
        const Running call("Modelica.Blocks.Types.ExternalCombiTable2D(road.frictionTableNameToUse, (if  not "
                           "road.frictionTableExists then \"NoName\" else road.frictionFileNameToUse), "
                           "road.frictionData, Modelica.Blocks.Types.Smoothness.LinearSegments, "
                           "Modelica.Blocks.Types.Extrapolation.HoldLastPoint,  not road.constMue, 0, 1)");
        frictionTable =
            ExternalCombiTable2D("NoName", "NoName", RealView(frictionData.data(), {3, 3}),
                                 frictionSmoothness, frictionExtrapolation, !constMue, frictionSlot, true);
    }
    const Running call(
        "Modelica.Blocks.Types.ExternalCombiTable1D(\"NoName\", \"NoName\", road.velocityData, "
        "{2}, Modelica.Blocks.Types.Smoothness.LinearSegments, "
        "Modelica.Blocks.Types.Extrapolation.LastTwoPoints, true, 1, 1)");
    velocityTable = ExternalCombiTable1D("NoName", "NoName", RealView(velocityData.data(), {3, 2}),
                                         IntegerVectorConstruct({velocityColumn}), velocitySmoothness,
                                         velocityExtrapolation, true, velocitySlot, true);
}

// Where the road is banked, w is measured horizontally.
RoadPoint Road::at(double s, double w) const {
    // s = 0 lies at (0, -radius, 0) and leads towards +x, counterclockwise seen from above. s
    // needs no wrapping, as sine and cosine repeat after a lap. Outside the centre line a step in
    // s covers more ground: at w = 1.5 about 1.2 m per metre.
    const double angle = s / radius, rise = std::sin(banking);
    const Vector outward{std::sin(angle), -std::cos(angle), 0}, heading{-outward.y, outward.x, 0};
    return {.r_0 = {(radius + w) * outward.x, (radius + w) * outward.y, w * rise},
            .n_z = {-rise * outward.x, -rise * outward.y, std::cos(banking)},
            .along = (1 + w / radius) * heading,
            .across = {outward.x, outward.y, rise},
            .normalAlong = -rise / radius * heading};
}

// One profile for the speed and its rate, so that they agree. With lap false and so large an sMax,
// s counts on beyond the first lap.
static roads::VelocityProfile profileOf(const Road& road) {
    return {.table = road.velocityTable,
            .smoothness = road.velocitySmoothness,
            .sMin = 0,
            .sMax = 1e60,
            .lap = false,
            .useTable = true,
            .constantVelocity = 0};
}
double Road::velocity(double s) const { return roads::velocity(s, profileOf(*this)); }
double Road::velocityRate(double s, double der_s) const {
    return roads::velocityFromTable_der(s, profileOf(*this), der_s);
}
