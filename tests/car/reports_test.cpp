/*
 * Makes the car's start fail in chosen places and checks that the messages show the failing call
 * or expression with the full names of its variables. For a case it sets up a model, writes one
 * bad value under a variable's name, starts, and searches the collected messages for the expected
 * part.
 */
#include "car_model.h"
#include "dsblock/model_under_test.h"
#include <gtest/gtest.h>

// A report tells the calls that run with their variables, by the names that engineers know.
TEST(ReportsOfTheCar, NameCallsAndVariables) {
    // Beginnings of names and calls that the expected reports below are put together from.
    const std::string angles =
        "Brakmor.Mechanics.MultiBody.Frames.TransformationMatrices.axesRotationsAngles(";
    const std::string frames = "Modelica.Mechanics.MultiBody.Frames.";
    const std::string mounts =
        "vehicle.frontAxle.leftLinkage.lowerControlArmMounts.joint_1.relativeAngles.relativeAngles.";
    const std::string sensor = "vehicle.body.sensors.accelerationSensor.absoluteAngles.";
    const std::string carrier = "vehicle.wheel_1.systemMass.frame_resolve.R.T",
                      normal = "vehicle.wheel_1.contact.findContactPoint.n_z";
    const std::string place = "0.13114754098360656*driver.planning.lateralPlanning.pathDistance[2].y)";
    // A 2 as first axis spoils a sequence of rotations. NAN travels from its variable to the call
    // or root that reports it. The -0.25 puts a limiter's upper bound below its lower one of 0.
    const struct {
        std::string parameter;
        double value;
        std::string report;
    } cases[] = {
        {"vehicle.motion.relativeAngles.sequence[1]", 2,
         angles + "vehicle.motion.relativeAngles.T, vehicle.motion.relativeAngles.sequence, 0)"},
        {sensor + "sequence[1]", 2,
         angles + sensor + "frame_a.R.T, " + sensor + "sequence, " + sensor + "guessAngle1)"},
        {mounts + "sequence[1]", 2,
         angles + mounts + "R_rel.T, " + mounts + "sequence, " + mounts + "guessAngle1)"},
        {"vehicle.engine.engineBlock.body.n_y[1]", NAN,
         "Modelica.Math.Vectors.normalize(vehicle.engine.engineBlock.body.n_y, 1E-13)"},
        {"vehicle.engine.engineBlock.body.angles_start[1]", NAN,
         frames + "to_Q(\nvehicle.engine.engineBlock.body.R_start, \n" + frames +
             "Quaternions.nullRotation())"},
        {"vehicle.brakes.brake_1.disc.body.n_x[1]", NAN,
         frames +
             "from_nxy(vehicle.brakes.brake_1.disc.body.internal.n_x, vehicle.brakes.brake_1.disc.body.internal.n_y)"},
        {"vehicle.engineController.idleSpeedControl.PID_IdleThrottleDemand.yMax", -0.25,
         "Limiter: Limits must be consistent. However, uMax (=-0.25) < uMin (=0)"},
        {"vehicle.s_start", NAN, frames + "from_nxz(vehicle.motion.n_x, vehicle.motion.n_z)"},
        {"driver.planning.lateralPlanning.pathDistance[2].k2", NAN,
         "sqrt (58.140625*(sin(" + place + "*sin(" + place + "+cos(" + place + "*cos(" + place +
             ")) = sqrt (nan)"},
        {"vehicle.frontAxle.leftLinkage.toe", NAN,
         "sqrt ((" + carrier + "[1, 2]*" + normal + "[3]-" + carrier + "[1, 3]*" + normal + "[2])*("},
    };
    for (const auto& [parameter, value, report] : cases) {
        // Built anew for a case, so that a bad value does not reach the next one.
        ModelUnderTest car(carModel());
        ASSERT_EQ(car.setUp(), 0);
        // Written between setUp() and start(), so that the start works with it. The low three bits
        // of flags hold the kind: parameters live in DP, the other variables named above in W.
        for (const ModelVariableRecord& r : carModel().variables())
            if (r.name == parameter)
                ((r.flags & 7) == int(Kind::parameter) ? blockVectors().DP : blockVectors().W)[r.index] =
                    value;
        EXPECT_NE(car.start(), 0) << parameter;
        // Searches for a part, as the messages may hold more text around it.
        EXPECT_NE(car.messages.find(report), std::string::npos) << report << "\nis not in\n" << car.messages;
    }
}
