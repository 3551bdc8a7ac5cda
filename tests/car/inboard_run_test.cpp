/*
 * Evaluates the whole car model at its start and gathers the lengths, forces and torques of the
 * inboard suspension, steering and brakes in one list. A second evaluation from the initialised
 * state must give the same list. The initialization therefore has to come first, and the order
 * within the list is fixed by forces().
 */
#include "brakes/brakes.h"
#include "car_model.h"
#include "control_bus.h"
#include "state_of.h"
#include "suspension/front_axle.h"
#include "suspension/rear_axle.h"
#include "values.h"

// Dampers, springs, the anti-roll bar, steering and brakes in calls of the whole model.
class InboardInTheModel : public testing::Test {
protected:
    ModelWithVectors model{carModel()};
    Vehicle& vehicle = theCar().car.vehicle;

    std::vector<double> forces() const {
        const RearInboardSuspension& rear = vehicle.rearAxle.inboardSuspension;
        std::vector<double> all{rear.antiRoll.jointUPSPR.revolute.phi, rear.antiRoll.arbTorque,
                                rear.antiRoll.jointUPSPR1.rod1.f_rod};
        const Steering& steering = vehicle.frontAxle.steering;
        const Brakes::Summary& brakes = vehicle.brakes.summary;
        all.insert(all.end(),
                   {steering.steeringLinkage.s, steering.lowerColumn.shaft.rod1Length, brakes.brakeTorque1,
                    brakes.brakeTorque2, brakes.brakeTorque3, brakes.brakeTorque4});
        const auto add = [&](const Vector& v) { all.insert(all.end(), {v.x, v.y, v.z}); };
        // Front before rear and left before right. The index printed with a failure can be traced
        // only through this order.
        for (const InboardSuspension* axle :
             std::initializer_list<const InboardSuspension*>{&vehicle.frontAxle.inboardSuspension, &rear}) {
            add(axle->chassisFrame.f);
            add(axle->chassisFrame.t);
            for (const Strut* strut : {&axle->leftStrut, &axle->rightStrut}) {
                const StrutSummary& s = strut->summary;
                all.insert(all.end(), {s.damperLength, s.damperForce, s.springLength, s.springForce});
                add(strut->linkage.rockerFrame.f);
                add(strut->linkage.rockerFrame.t);
            }
        }
        return all;
    }
};

TEST_F(InboardInTheModel, PushesFromTheStartOn) {
    letGoOfTheWheel(model);
    ASSERT_EQ(model.evaluate(Demand::initialization), 0);
    const std::vector<double> atStart = forces();
    const Strut& strut = vehicle.frontAxle.inboardSuspension.leftStrut;
    EXPECT_NEAR(strut.summary.damperLength, 0.209214456647, 1e-7);
    // Element 1 is the torque of the anti-roll bar, the second value put into the list. The bus
    // must carry it unaltered.
    EXPECT_EQ(theCar().car.controlBus.rearSuspensionBus.arbTorque, atStart[1]);

    // Computes the variables afresh, so that values which hold only by chance after the
    // initialization would differ here.
    ASSERT_EQ(model.evaluateAnew(Demand::auxiliaries), 0);
    const std::vector<double> again = forces();
    for (size_t i = 0; i < again.size(); i++)
        EXPECT_NEAR(again[i], atStart[i], 1e-9 * std::max(1.0, std::fabs(atStart[i]))) << i;
}
