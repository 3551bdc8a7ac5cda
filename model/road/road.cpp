#include "road/road.h"
#include "dsmodel/guards.h"
#include "functions/display_codes.h"
#include "functions/road.h"
#include "functions/tables.h"
#include "matrixop/integer_arrays.h"
#include "matrixop/real_arrays.h"
#include "tables/table_curves.h"
#include <numbers>

static constexpr int frictionSlot = 0, velocitySlot = 1;
static constexpr int linearSegments = int(Smoothness::LinearSegments);

void Road::friction() {
    for (const int row : {1, 2}) {
        for (const int column : {1, 2}) frictionData(row, column) = mue;
    }
}
void Road::createFrictionTable() {
    const Running call("Modelica.Blocks.Types.ExternalCombiTable2D(road.frictionTableNameToUse, (if  not "
                       "road.frictionTableExists then \"NoName\" else road.frictionFileNameToUse), "
                       "road.frictionData, Modelica.Blocks.Types.Smoothness.LinearSegments, "
                       "Modelica.Blocks.Types.Extrapolation.HoldLastPoint,  not road.constMue, 0, 1)");
    frictionTable =
        ExternalCombiTable2D("NoName", "NoName", RealView(frictionData.data(), {3, 3}), linearSegments,
                             int(Extrapolation::HoldLastPoint), !constMue, frictionSlot, true);
}

void Road::dimensions(const Real& itsStart) {
    length = radius * 2 * std::numbers::pi;
    sMax = length;
    s_start = itsStart;
}

// So many points that the texture keeps its proportions, and at least both ends.
static double points(double a, double b) { return modelMax(modelMax(a, b) + 1, 2); }

double Road::pointsAcross() const {
    if (!roadType.repeatY) return 2;
    const double strips = divide(width, roadType.length * roadType.widthFactor, Expression("%1", width),
                                 Expression("%1*%2", roadType.length, roadType.widthFactor));
    const double part =
        divide(roadType.length, length, Expression("%1", roadType.length), Expression("%1", length));
    return points(modelFloor(strips), modelFloor(part));
}
void Road::gridPoints() {
    const int squares = modelFloor(reciprocal(width) * roadType.widthFactor * length);
    const int loops = modelFloor(reciprocal(roadType.length) * length);
    nu = int(animationResolution * points(squares, loops));
    nv = int(animationResolution * pointsAcross());
}

void Road::visualiser() {
    road.roadColour = roadColour;
    road.length = length;
    road.width = width;
    road.nu = nu;
    road.nv = nv;
}

void RoadVisualiser::draw() {
    surface.RoadGrid::operator=(*this);
    surface.colour = roadColour;
    drawing.RoadGrid::operator=(surface);
    drawing.wireframe = surface.wireframe;
    const Drawing& d = drawing;
    const double repeated = double(d.repeatY) * 100 + double(d.repeatX);
    drawing.extra_ = d.useTexture ? (repeated * 100 + d.texture) * 10 + 1 : 0;
    drawing.material = shapeMaterialCode(1, 1, 1, surface.specularCoefficient);
    drawing.alpha = 1 - surface.transparency;
}

void Road::speedProfile() {
    velocityData(0, 1) = v_start;
    velocityData(1, 0) = startAccelerationAfter;
    velocityData(1, 1) = v_start;
    velocityData(2, 0) = startAccelerationAfter + v_start * unitTime;
    velocityData(2, 1) = v_start + (constantVelocity ? 0 : a_x * unitTime);
}
void Road::createVelocityTable() {
    const Running call(
        "Modelica.Blocks.Types.ExternalCombiTable1D(\"NoName\", \"NoName\", road.velocityData, "
        "{2}, Modelica.Blocks.Types.Smoothness.LinearSegments, "
        "Modelica.Blocks.Types.Extrapolation.LastTwoPoints, true, 1, 1)");
    velocityTable = ExternalCombiTable1D("NoName", "NoName", RealView(velocityData.data(), {3, 2}),
                                         IntegerVectorConstruct({2}), linearSegments,
                                         int(Extrapolation::LastTwoPoints), true, velocitySlot, true);
}

// Where the road is banked, w is measured horizontally.
RoadPoint Road::at(double s, double w) const {
    const double angle = s / radius, rise = std::sin(banking);
    const Vector outward{std::sin(angle), -std::cos(angle), 0}, heading{-outward.y, outward.x, 0};
    return {.r_0 = {(radius + w) * outward.x, (radius + w) * outward.y, w * rise},
            .n_z = {-rise * outward.x, -rise * outward.y, std::cos(banking)},
            .along = (1 + w / radius) * heading,
            .across = {outward.x, outward.y, rise},
            .normalAlong = -rise / radius * heading};
}

static roads::VelocityProfile profileOf(const Road& road) {
    return {.table = road.velocityTable,
            .smoothness = linearSegments,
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
