/*
 * Checks how shapes get their axes, places and colours, first on three shapes alone, then on the
 * car's linkages, wheels and tyres, and last on a car in motion. The lone shapes enter the
 * declarations and the list of their fixture, whose findAxes, paint and place carry given
 * directions and colours through to what is shown. The linkage tests write fields before or after
 * model.parameters(), depending on whether the values should pass through it. The tests in motion
 * run a CarDrive and read the shapes back from the declared variables by name.
 */
#include "brakes/brakes.h"
#include "car_drive.h"
#include "mechanics/shape.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"
#include "wheels/wheel.h"
#include "whole_car.h"
#include <map>

class ShapeAxesTest : public testing::Test {
protected:
    // The order of these members matters: the shapes enter the declarations and the list, which
    // must exist before them, and the values come last, when the declarations are complete.
    Declarations declarations;
    ShapeList list;
    Frame frame{"frame"};
    Colour colour{"colour", "Colour", parameter(255, 128, 0)};
    Shape shape{"shape", frame, {.type = "box", .lengthDirection = computed()}, {sameAs(colour)}};
    FreeShape freeShape{"freeShape",
                        frame,
                        {.type = "box",
                         .lengthDirection = computed(),
                         .widthDirection = computed(),
                         .r_shape = parameter(1, 2, 3)},
                        {constant(155, 155, 155)}};
    Shape upright{"upright", frame, {.type = "box", .lengthDirection = constant(0, 0, 2)}, {constant(0)}};
    Values values{declarations};
};

// Only a result file that is to hold everything gets them: they are half of the car's variables.
TEST_F(ShapeAxesTest, StayOutOfResultsUnlessAskedFor) {
    for (size_t i = 0; i < declarations.variables.size(); i++) {
        const ModelVariableRecord record = declarations.record(i);
        // The missing first letter lets this match both shape and freeShape.
        const bool isShape = record.name.find("hape.") != std::string::npos ||
                             record.name.starts_with("upright.") || record.name.starts_with("der(shape");
        constexpr int hidden = int(Stored::onRequest) | int(Stored::never);
        // The shift comes before the &, so the bits from the sixth upwards are compared with the
        // storage classes.
        EXPECT_EQ((record.flags >> 6 & hidden) != 0, isShape) << record.name;
    }
}

TEST_F(ShapeAxesTest, AllHaveTheSameVariables) {
    std::map<std::string, int> count;
    for (size_t i = 0; i < declarations.variables.size(); i++) {
        const std::string name(declarations.record(i).name);
        // Names such as der(shape are counted under a key of their own and do not add to the 58.
        count[name.substr(0, name.find('.'))]++;
    }
    for (const char* each : {"shape", "freeShape", "upright"}) EXPECT_EQ(count[each], 58) << each;
}

TEST_F(ShapeAxesTest, FollowTheLengthAndTheWidth) {
    // The length l is scaled to 1, and (1, 0, 0) stands in when it is as short as 1e-11. The width
    // w is made square to it: (3, 4, 0) gives (0.6, 0.8, 0) and (-0.8, 0.6, 0). If w is zero or
    // nearly parallel to l, the x axis takes its place. An l of (1e-5, 1, 0) is still far enough
    // from y, while (1e-7, 1, 0) is not, and so e_y changes from -x to +x between them.
    const struct {
        Vector l, e_x, e_y, w = {0, 1, 0};
    } cases[] = {{{0, 0, 0}, {1, 0, 0}, {0, 1, 0}},
                 {{1e-11, 0, 0}, {1, 0, 0}, {0, 1, 0}},
                 {{3, 4, 0}, {0.6, 0.8, 0}, {-0.8, 0.6, 0}},
                 {{0, 2, 0}, {0, 1, 0}, {1, 0, 0}},
                 {{1e-5, 1, 0}, {1e-5, 1, 0}, {-1, 1e-5, 0}},
                 {{1e-7, 1, 0}, {1e-7, 1, 0}, {1, -1e-7, 0}},
                 {{0, 0, 2}, {0, 0, 1}, {1, 0, 0}, {1, 0, 0}},
                 {{0, 0, 1}, {0, 0, 1}, {1, 0, 0}, {0, 0, 0}}};
    for (const auto& c : cases) {
        shape.lengthDirection = freeShape.lengthDirection = c.l;
        freeShape.widthDirection = c.w;
        list.findAxes();
        expectNear(freeShape.axes.e_x, c.e_x, 1e-10, "e_x");
        expectNear(freeShape.axes.e_y, c.e_y, 1e-10, "e_y");
        // The plain shape has no width of its own here and lies across y, so it is comparable only
        // in cases whose width is y.
        if (c.w.y == 0) continue;
        expectNear(shape.axes.e_x, c.e_x, 1e-10, "e_x across y");
        expectNear(shape.axes.e_y, c.e_y, 1e-10, "e_y across y");
    }
    // The constant direction has its axes from the start, and findAxes must leave them exactly as
    // they are.
    expectNear(upright.axes.e_x, {0, 0, 1}, 0, "constant e_x");
    expectNear(upright.axes.e_y, {0, 1, 0}, 0, "constant e_y");
}

TEST_F(ShapeAxesTest, ReportWhatIsNoDirection) {
    freeShape.lengthDirection = freeShape.widthDirection = {1, 0, 0};
    // The square of NAN is NAN, so the first root, that of the length, already fails.
    shape.lengthDirection = {NAN, 0, 0};
    const auto report = [&] { return reportOf([&] { list.findAxes(); }); };
    const std::string text = "shape.lengthDirection[1]*shape.lengthDirection[1]+";
    EXPECT_TRUE(report().starts_with("\nModel error - sqrt (" + text)) << report();
    // The square of infinity is infinite and passes the first root. Infinity divided by infinity
    // then gives NAN, which is noticed only at the root for the width.
    shape.lengthDirection = {INFINITY, 0, 0};
    EXPECT_TRUE(report().starts_with("\nModel error - sqrt (shape.n_z_aux[1]*(if ")) << report();
}

TEST_F(ShapeAxesTest, TurnWithTheirFrame) {
    shape.lengthDirection = {3, 4, 0};
    freeShape.lengthDirection = {0, 0, 1};
    freeShape.widthDirection = {1, 0, 0};
    frame.r_0 = {10, 0, 0};
    frame.R.T = {{0, 1, 0}, {-1, 0, 0}, {0, 0, 1}};    // a quarter turn to the left
    // The axes must be found before place turns them into the world.
    list.findAxes();
    list.paint();
    list.place();
    // The frame's x axis points along the world's y and its y axis along -x, so (0.6, 0.8, 0) on
    // the frame becomes (-0.8, 0.6, 0).
    expectNear(shape.rxvisobj, {-0.8, 0.6, 0}, 1e-15, "length");
    expectNear(shape.ryvisobj, {-0.6, -0.8, 0}, 1e-15, "width");
    expectNear(shape.rvisobj, {10, 0, 0}, 0, "place on the frame");
    // The offset (1, 2, 3) turns into (-2, 1, 3), to which the frame's own 10 in x is added.
    expectNear(freeShape.rvisobj, {8, 1, 3}, 1e-15, "place beside the frame");
    expectNear(upright.ryvisobj, {-1, 0, 0}, 0, "width of a constant shape");
    // Each part of the colour takes two digits, as 99/255 of its value cut to a whole number: 255,
    // 128 and 0 give 99, 49 and 00. The last digit does not come from the colour.
    EXPECT_EQ(shape.Material, 9949006);
    EXPECT_EQ(freeShape.Material, 6060606);
}

class LinkageShapes : public testing::Test {
protected:
    WholeCar model;
    FrontAxle& front = model.car.vehicle.frontAxle;
};

TEST_F(LinkageShapes, LieAlongTheirComponents) {
    model.parameters();
    for (SuspensionLinkage* corner : {&front.leftLinkage, &front.rightLinkage}) {
        // The right corner mirrors the left in y. For e_x and r_shape this changes the sign of y,
        // but e_y is the mirror image turned round, so there the x part changes instead.
        const double side = corner->corner.left ? 1 : -1;
        const FreeShape& joint = corner->upperControlArmMounts.joint_2;
        expectNear(joint.axes.e_x, {-0.997402194602, side * 0.072027329219, -0.000962313748}, 1e-12, "e_x");
        expectNear(joint.axes.e_y, {side * -0.072027362569, -0.997402656424, 0}, 1e-12, "e_y");
        // This is -0.0165 times e_x: the shape begins a little behind its joint, along its own
        // length.
        expectNear(joint.r_shape, {0.016457136211, side * -0.001188450932, 0.000015878177}, 1e-12, "r_shape");
    }
    const SuspensionLinkage& left = front.leftLinkage;
    expectNear(left.upperControlArm.link_1.shape.axes.e_y, {0.841833262420, 0.537514715072, -0.048935563382},
               1e-12, "link 1");
    EXPECT_NEAR(left.lowerControlArm.bodyShapes.cylinder.length, 0.2654121577, 5e-11);
}

TEST_F(LinkageShapes, TakeTheirLooksFromParameters) {
    RockerPushrod& rocker = front.leftLinkage.rockerPushrod;
    // These fields are written before model.parameters(), which hands them on to the shapes that
    // are checked below.
    rocker.strutColour.x = rocker.compliance.colour.x = 200;
    rocker.strutReflection = rocker.bodyReflection = 0.3;
    rocker.compliance.width = 0.02;
    rocker.pushrodBody.cylinderDiameter = 0.05;
    ShownRod& rod = front.leftLinkage.upright.outerJoints.upright;
    rod.colours.rodColour.y = 100;
    rod.rodWidth = 0.04;
    model.parameters();

    // A red of 200 gives the leading 77, and the reflection of 0.3 the 2 at the end. The rod
    // further down keeps its 6 there and has 38 in the middle for its green of 100.
    EXPECT_EQ(rocker.fixedTranslation.shape.Material, 7760602);
    EXPECT_EQ(rocker.rockerShapes.sphere.Material, 6060602);
    EXPECT_EQ(rocker.compliance.toCompliance.width, 0.02);
    EXPECT_EQ(rocker.compliance.toCompliance.painted.colour.x, 200);
    EXPECT_EQ(rod.rodShape.size.y, 0.04);
    EXPECT_EQ(rod.rodShape.Material, 6038606);

    // A cylinder that is thicker than the ball at the centre of mass does not reach into it.
    const double thin = front.rightLinkage.rockerPushrod.pushrodShapes.cylinder.length;
    // The right corner keeps its thin cylinder and so gives the length without the cut. The thick
    // one is shorter by the radius of the ball.
    EXPECT_NEAR(rocker.pushrodShapes.cylinder.length, thin - rocker.pushrodBody.sphereDiameter / 2, 1e-12);
}

TEST_F(LinkageShapes, ReportTheCentreOfMassThatTheyReach) {
    // The value is set on the mass, but the report must name the variable of the body inside the
    // control arm that it reaches.
    front.leftLinkage.ucaMass.r_CM.x = NAN;
    const std::string centre = "vehicle.frontAxle.leftLinkage.upperControlArm.body.body.r_CM_a";
    std::string square;
    for (const char* i : {"[1]", "[2]", "[3]"})
        square += (square.empty() ? "" : "+") + centre + i + "*" + centre + i;
    // Three terms of 131 characters and two plus signs make 395. The report has to hold an
    // expression of this length without cutting it.
    EXPECT_EQ(square.size(), 395u);
    const std::string report = reportOf([&] { model.parameters(); });
    EXPECT_NE(report.find("(" + square + ")"), std::string::npos) << report;
}

TEST_F(LinkageShapes, NameTheAxesOfARodThatIsEndless) {
    model.parameters();
    SuspensionLinkage& left = model.car.vehicle.frontAxle.leftLinkage;
    const std::string linkage = "vehicle.frontAxle.leftLinkage.";
    const struct {
        FreeShape& shape;
        std::string begin;
    } cases[] = {
        {left.trackrod.trackrod.rodShape, "(" + linkage + "trackrod.trackrod.rodShape.e_x[2]*(if "},
        {left.upperControlArmMounts.joint_2, linkage + "upperControlArmMounts.joint_2.vis.e_x[3]*(if "}};
    // The binding refers to the shape in the model itself, so the infinite length is set there.
    // Calling findAxes on this one shape keeps the rest of the model out of the report.
    for (const auto& [shape, begin] : cases) {
        // As with the lone shape, infinity gets through the root of the length and fails at the
        // next one, which names e_x.
        shape.lengthDirection.x = INFINITY;
        const std::string report = reportOf([&] { shape.findAxes(); });
        EXPECT_TRUE(report.starts_with("\nModel error - sqrt (" + begin)) << report;
    }
}

TEST_F(LinkageShapes, SpokesStandOnTheOuterHalfOfTheRim) {
    model.parameters();
    for (Wheel* wheel : {&model.car.vehicle.wheel_1, &model.car.vehicle.wheel_2}) {
        const FreeShape& spoke = wheel->rim.visualiser.spokes[1].vis;
        // The spoke points 108 degrees from y towards z: cos(108) = -0.309 and sin(108) = 0.951.
        expectNear(spoke.axes.e_x, {0, -0.309016994375, 0.951056516295}, 1e-12, "e_x");
        expectNear(spoke.axes.e_y, {1, 0, 0}, 1e-12, "e_y");
        // Outwards is +x on the left and -x on the right, so the offset changes its sign although
        // the axes do not.
        EXPECT_NEAR(spoke.r_shape.x, wheel->left ? 0.045 : -0.045, 1e-12);
    }
}

TEST_F(LinkageShapes, TyresTakeTheColourOfTheirState) {
    model.parameters();
    Wheel& wheel = model.car.vehicle.wheel_1;
    TyreVisualiser& tyre = wheel.tyreBelt.beltVisualiser;
    auto& slip = wheel.bus.tyreForces;
    slip.kappaMax = 0.1;
    slip.alphaMax = 0.2;
    // Each slip is taken as a share of its maximum. Shares of 0.7 and 0.7 have squares that add up
    // to 0.98, below 1, and the tyre stays grey; 0.7 and 0.9 give 1.30 and slide to 0.6545.
    // Sliding blends the grey into a second colour, here 40 + 0.6545 * 215 = 180.72 for red. That
    // colour is red under loads of 100 and 5000, half red and half blue at 50, and blue at 0.
    const struct {
        double kappa, alpha, load, sliding;
        Vector colour;
    } cases[] = {{0.07, -0.14, 100, 0, {40, 40, 40}},
                 {0.07, -0.18, 100, 0.65450849719, {180.7193268958, 13.8196601124, 13.8196601124}},
                 {-0.2, 0, 5000, 1, {255, 0, 0}},
                 {-0.2, 0, 50, 1, {127.5, 0, 127.5}},
                 {0.2, 0, 0, 1, {0, 0, 255}}};
    for (const auto& [kappa, alpha, load, sliding, colour] : cases) {
        slip.kappa = kappa;
        slip.alpha = alpha;
        tyre.paint(slip, load);
        EXPECT_NEAR(tyre.slipTransition, sliding, 1e-11);
        expectNear(tyre.tyre.color, colour, 1e-8, "colour");
    }
    // This belongs to the last case, pure blue: 00, 00 and 99, followed by a 1.
    EXPECT_EQ(tyre.tyre.Material, 991);
}

// All shapes of the car, by their names.
class ShapesInMotion : public testing::Test {
protected:
    struct Shown {
        Vector x, y, place;
    };
    static std::map<std::string, Shown> shapes() {
        std::map<std::string, Shown> shapes;
        const Declarations& d = theCar().declarations;
        for (size_t i = 0; i < d.variables.size(); i++) {
            // Each shape is found by the first element of its length axis. The width axis and the
            // place follow it directly, three numbers each, so this depends on the order in which
            // shapes declare their variables.
            if (std::string_view(d.variables[i].name) != "rxvisobj" || d.variables[i].row != 1) continue;
            if (std::string_view(d.variables[i + 3].name) != "ryvisobj") continue;    // an arrow of shapes
            const std::string name(theCar().records[i].name);
            const auto vector = [&](size_t k) { return Vector{d.value(k), d.value(k + 1), d.value(k + 2)}; };
            shapes[name.substr(0, name.rfind('.'))] = {vector(i), vector(i + 3), vector(i + 6)};
        }
        return shapes;
    }
    static void expectAxesAndPlaces() {
        const Vector chassis = theCar().car.vehicle.chassisFrame.r_0;
        for (const auto& [name, shape] : shapes()) {
            EXPECT_NEAR(dot(shape.x, shape.x), 1, 1e-12) << name;
            EXPECT_NEAR(dot(shape.y, shape.y), 1, 1e-12) << name;
            EXPECT_NEAR(dot(shape.x, shape.y), 0, 1e-12) << name;
            // The limits only catch shapes that were left behind or thrown far off; the exact
            // places are checked elsewhere.
            const double farthest = name.starts_with("driver.") ? 20 : 4;    // it looks ahead
            EXPECT_LT(length(shape.place - chassis), farthest) << name;
        }
    }
    // Where the chassis holds what stands still on it
    static std::map<std::string, Vector> placesOnChassis() {
        const Frame& chassis = theCar().car.vehicle.chassisFrame;
        // The position relative to the chassis, turned into its axes, stays the same while the car
        // moves. Markers are left out because they turn.
        std::map<std::string, Vector> places;
        for (const auto& [name, shape] : shapes())
            for (const char* part : {"body.visualiser", "Mounts.adjustment", "engineBlock", "gearset"})
                if (name.find(part) != std::string::npos && !name.ends_with("marker"))
                    places[name] = chassis.R.T * (shape.place - chassis.r_0);
        return places;
    }
    // A shape starts at its place and reaches its length along its first axis.
    static Vector end(const auto& shape) { return shape.rvisobj + shape.length * shape.rxvisobj; }

    // Each rod ends at its shim, and both shims at the joint of the rods.
    static void expectRodsToMeet(const LoopShapes& loop) {
        expectNear(end(loop.rod1Shape), loop.rod1Shape1.rvisobj, 1e-12, "rod 1");
        expectNear(end(loop.rod1Shape1), loop.joint2.r, 1e-12, "shim of rod 1");
        expectNear(end(loop.rod2), loop.rod2Adjustment.rvisobj, 1e-12, "rod 2");
        expectNear(end(loop.rod2Adjustment), loop.joint2.r, 1e-12, "shim of rod 2");
    }
};

// Whoever draws a bar takes what its component says of it.
TEST_F(ShapesInMotion, HaveTheExtraSizeOfTheirComponents) {
    std::map<std::string, double> extra;
    // Each parameter gets a value of its own, 0.300, 0.301 and so on, so that a shape that takes
    // its neighbour's is noticed.
    for (const ModelVariableRecord& r : carModel().variables()) {
        if (r.name.ends_with(".extra") && (r.flags & 7) == int(Kind::parameter))
            extra.emplace(r.name, 0.3 + 0.001 * double(extra.size()));
    }
    CarDrive drive({.parameters = extra});
    ASSERT_TRUE(drive.next());

    const std::string end = ".shape.Extra";
    int found = 0;
    for (size_t i = 0; i < theCar().records.size(); i++) {
        const std::string name(theCar().records[i].name);
        if (!name.ends_with(end)) continue;
        // For a variable a.shape.Extra this looks up a.extra. Components without such a parameter
        // are skipped.
        const auto given = extra.find(name.substr(0, name.size() - end.size()) + ".extra");
        if (given == extra.end()) continue;
        EXPECT_EQ(theCar().declarations.value(i), given->second) << name;
        found++;
    }
    // A change of names could leave no pairs at all, and then the loop would check nothing.
    EXPECT_GE(found, 74);
}

TEST_F(ShapesInMotion, StayOnTheCar) {
    const std::string antiRoll = "vehicle.rearAxle.inboardSuspension.antiRoll.";
    // Shims of different lengths, one of them negative, make the rods beside them fit lengths that
    // are not the same on both sides.
    CarDrive drive({.stopTime = 1,
                    .parameters = {{"vehicle.frontAxle.setup.left.shim_4", 0.003},
                                   {antiRoll + "shim_12", 0.002},
                                   {antiRoll + "jointUPSPR.shim_2", -0.004}}});
    ASSERT_TRUE(drive.next());
    expectAxesAndPlaces();
    const auto places = placesOnChassis();
    while (drive.time() < 1 - 1e-9) ASSERT_TRUE(drive.next());
    expectAxesAndPlaces();
    EXPECT_GT(places.size(), 40u);
    // Both maps are built from the same names, so at() finds each place from the start of the
    // drive.
    for (const auto& [name, place] : placesOnChassis())
        expectNear(place, places.at(name), 1e-9, name.c_str());

    // Copies show what they are copied from.
    const Declarations& declarations = theCar().declarations;
    for (const std::vector<Declarations::Copy>* copies : {&declarations.handedOn, &declarations.followers}) {
        // The equality is exact, as a copy is one multiplication of its source and nothing else.
        for (const Declarations::Copy& copy : *copies)
            EXPECT_EQ(*copy.to, copy.factor * *copy.from) << theCar().records[copy.declaration].name;
    }

    const Vehicle& vehicle = theCar().car.vehicle;
    for (const Wheel* wheel : vehicle.wheels) {
        const FreeShape& rim = wheel->rim.visualiser.rim;
        // The mean of both ends is the middle of the cylinder, which has to lie at the centre of
        // the wheel.
        expectNear((end(rim) + rim.rvisobj) * 0.5, wheel->carrier.r_0, 1e-12, "rim");
        const Shape& tyre = wheel->tyreBelt.beltVisualiser.tyre;
        expectNear((end(tyre) + tyre.rvisobj) * 0.5, wheel->carrier.r_0, 1e-12, "tyre");
    }
    // Plain arrows are passed over in shapes(), but their heads must be among what it returns.
    EXPECT_TRUE(shapes().contains("vehicle.wheel_1.forceApplication.forceXYZ.x_arrowHead"));

    // The marker lies on the edge of its disc and turns with the wheel.
    const ShaftShapes& disc = vehicle.brakes.brake_2.discShapes;
    const Vector spoke = disc.marker.rvisobj - disc.shaft.rvisobj;
    expectNear(disc.shaft.rvisobj, vehicle.wheel_2.carrier.r_0, 1e-12, "disc");
    EXPECT_NEAR(length(spoke), 0.125, 1e-12);
    // The product with a unit axis equals the full length of the spoke only if both point the same
    // way, so the marker has turned exactly as far as the wheel.
    EXPECT_NEAR(dot(spoke, vehicle.wheel_2.rim.visualiser.frame.T.e_y), 0.125, 1e-12);

    for (const InboardSuspension* inboard : std::initializer_list<const InboardSuspension*>{
             &vehicle.frontAxle.inboardSuspension, &vehicle.rearAxle.inboardSuspension}) {
        expectNear(end(inboard->leftSpring.lineShape), inboard->leftSpring.motion.base, 1e-12, "spring");
        const Damper& damper = inboard->rightDamper;
        // The line runs from the top to the base. The top part points along it and the base part
        // back, so the two face each other.
        const Vector line = damper.damperBase.r_0 - damper.damperTop.r_0;
        expectNear(damper.topPart.vis.rxvisobj, line / length(line), 1e-12, "damper's top");
        expectNear(damper.basePart.vis.rxvisobj, line / -length(line), 1e-12, "damper's base");
    }
    expectRodsToMeet(vehicle.rearAxle.inboardSuspension.antiRoll.leftShapes);
    expectRodsToMeet(vehicle.rearAxle.inboardSuspension.antiRoll.rightShapes);
    for (const SuspensionLinkage* corner : vehicle.linkages) {
        for (const ControlArm* arm : {&corner->upperControlArm, &corner->lowerControlArm})
            expectNear(end(arm->link_1.shape), end(arm->link_2.shape), 1e-12, "links");
        expectRodsToMeet(corner->rockerPushrod.loopShapes);
        // Two struts of the upright start apart and have to end at one point, just like the two
        // links of each control arm above.
        const UprightBody& upright = corner->upright.upright;
        expectNear(end(upright.fixedTranslationBC.shape), end(upright.fixedTranslationC.shape), 1e-12,
                   "struts");
        expectNear(corner->upperControlArmMounts.adjustment.cylinder.r,
                   corner->upperControlArmMounts.mount.r_0, 1e-12, "shims");
    }
}
