#include "car_model.h"
#include "dsmodel/model_with_vectors.h"
#include "mechanics/world.h"
#include "suspension/front_axle.h"
#include "whole_car.h"

class CarRun : public testing::Test {
protected:
    ModelWithVectors model{carModel};
    Car& car = theCar().car;

    void SetUp() override { ASSERT_EQ(model.evaluate(Demand::initialization), 0); }
};

TEST_F(CarRun, SetsTheTextsOfItsVariables) {
    const std::pair<int, const char*> expected[] = {
        {0, "modelica://TeKoLa/Images/11.png"},
        {3, "NoName"},
        {4, "circular"},
        {13, ""},
        {285, "beam"},
        {837, "Constant_Radius.vehicle.wheel_1.contact.frictionCoefficient"},
        {1016, " RelativeRotationalSensor"},
        {1019, "NoName"},
        {1050, "Manual Transmission, Gearset"},
        {1242, "sphere"},
        {1251, "NoName"}};
    for (const auto& [slot, text] : expected) EXPECT_STREQ(modelGetString(slot), text) << slot;
}

TEST_F(CarRun, StatesGoInAndDerivativesComeOut) {
    // Angle and speed of the left lower arm stand behind the states of pedals, steering wheel and brakes.
    model.X[16] = 0.2;
    EXPECT_EQ(model.evaluateAnew(Demand::outputs), 0);
    EXPECT_EQ(model.F[15], 0);
    EXPECT_EQ(model.evaluate(Demand::derivatives), 0);
    EXPECT_EQ(model.F[15], 0.2);
}

TEST_F(CarRun, ComputesParametersAtInitializationsOnly) {
    World& world = car.world;
    world.nominalLength = 2;
    EXPECT_EQ(model.evaluateAnew(Demand::auxiliaries), 0);
    EXPECT_EQ(world.axisLength, 0.5);
    EXPECT_EQ(model.evaluate(Demand::initialization), 0);
    EXPECT_EQ(world.axisLength, 1);
    world.nominalLength = 1;
}

TEST_F(CarRun, FailsWithTheFirstOfItsErrors) {
    Integer& mounts = car.vehicle.frontAxle.leftLinkage.upperControlArmMounts.n;
    mounts = 0;
    car.world.defaultWidthFraction = 0;
    EXPECT_EQ(model.evaluate(Demand::initialization), Status::modelError);
    mounts = 1;
    EXPECT_EQ(model.evaluate(Demand::initialization), Status::modelError);
    car.world.defaultWidthFraction = 20;
    EXPECT_EQ(model.evaluate(Demand::initialization), 0);
    car.world.n = {0, 0, 0};
    EXPECT_EQ(model.evaluate(Demand::initialization), Status::modelError);
    car.world.n = {0, 0, -1};
}

TEST(CarParameters, RestDuringAHomotopy) {
    WholeCar model;
    World& world = model.car.world;
    const auto axisLength = [&](double nominalLength, double lambda) {
        world.nominalLength = nominalLength;
        model.instance.homotopyLambda = lambda;
        model.parameters();
        return double(world.axisLength);
    };
    model.instance.homotopyActive = 1;
    EXPECT_EQ(axisLength(1, 0), 0.5);
    EXPECT_EQ(axisLength(2, 0.5), 0.5);
    EXPECT_EQ(axisLength(2, 0), 1);
    model.instance.homotopyActive = 0;
    EXPECT_EQ(axisLength(3, 0.5), 1.5);
}
