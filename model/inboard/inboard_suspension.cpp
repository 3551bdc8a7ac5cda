#include "inboard/inboard_suspension.h"

InboardSuspension::InboardSuspension(const Name& name, const Axle& axle, int firstTable)
    : Component(name),
      axle(axle),
      world(axle.world),
      leftSetup("leftSetup", {.left = true}),
      rightSetup("rightSetup", {.left = false}),
      adjustmentControl("adjustmentControl", copyOf(axle.adjustable)),
      leftDamper("leftDamper", *this, {r0RP_L, r0DT_L, r0DB_L, parameter(0), firstTable}),
      leftSpring("leftSpring", *this,
                 {r0DT_L, r0DB_L, r0ST_L, r0SB_L, leftSetup, springColour, firstTable + 2}),
      rightDamper("rightDamper", *this, {r0RP_R, r0DT_R, r0DB_R, 0, firstTable + 4}),
      rightSpring("rightSpring", *this,
                  {r0DT_R, r0DB_R, r0ST_R, r0SB_R, rightSetup, jointColour, firstTable + 6}) {}

void InboardSuspension::takeSetup() {}             // to be written
void InboardSuspension::mountPoints() {}           // to be written
void RearInboardSuspension::antiRollPoints() {}    // to be written
