/*
 * Decides when a shaft's bearing sticks or slides. slidingTorque sets the two friction limits;
 * change compares sa and the speed w with them and sets the start and lock flags, which pick the
 * branch that torque and accelerate take. watch derives the mode from the same flags, and change
 * reads that mode through pre.
 */
#include "engine/bearing_friction.h"
#include "dsmodel/evaluate.h"
#include "dsmodel/guards.h"
#include "dsmodel/model_messages.h"
#include "dsmodel/pre_values.h"
#include "dsmodel/relations.h"

void BearingFriction::slidingTorque(double friction) {
    u = friction;
    tau0 = std::abs(u);
    tau0_max = peak * tau0;
}

// A start flag outranks the old mode, which still says stuck when sliding begins. Without a sign
// of forward the answer is backward, even for a stuck bearing, so torque and accelerate ask only
// when it is not locked.
int BearingFriction::direction() const {
    if (startForward) return forward;
    if (startBackward) return backward;
    return pre(mode) == forward ? forward : backward;
}

bool BearingFriction::startsForward(bool atStart) const {
    const int before = pre(mode);
    // Sliding begins above tau0_max but, once begun, lasts down to tau0. With peak 1.5 and tau0
    // 10, an sa of 12 leaves the bearing stuck, 16 starts it, and 12 then keeps it sliding.
    if (before == stuck &&
        (greater(relations[0], sa, tau0_max) || (pre(startForward) && greater(relations[1], sa, tau0))))
        return true;
    if (before == backward && greater(relations[2], w, w_small)) return true;
    return (atStart || before == unknown) && greater(relations[3], w, 0);
}
bool BearingFriction::startsBackward(bool atStart) const {
    const auto below = [](RelationNumber number, const Real& value, const Real& limit) {
        return relation(number, value, Is::less, Side(-limit, Expression(" -%1", limit)));
    };
    const int before = pre(mode);
    if (before == stuck &&
        (below(relations[4], sa, tau0_max) || (pre(startBackward) && below(relations[5], sa, tau0))))
        return true;
    if (before == forward && below(relations[6], w, w_small)) return true;
    return (atStart || before == unknown) && relation(relations[7], w, Is::less, 0);
}

// While the runtime disturbs the states for a Jacobian, the flags stay as they are.
static bool update(Boolean& flag, const auto& decide) {
    const ModelCallArguments* const call = runningCall();
    const bool value = decide();
    if (value == flag || (call && call->IUSER->perturbed)) return false;
    flag = value;
    if (call && logsEvents(*call)) modelTraceVariable(Expression("%1", flag), decide(), call->time);
    return true;
}

bool BearingFriction::change(bool atStart) {
    const bool forwardChanged = update(startForward, [&] { return startsForward(atStart); });
    const bool backwardChanged = update(startBackward, [&] { return startsBackward(atStart); });
    // Decided last, because it reads the two flags just set. All three updates run before their
    // results are joined, so || cannot skip one.
    const bool lockedChanged = update(locked, [&] {
        return pre(mode) != forward && !startForward && pre(mode) != backward && !startBackward;
    });
    return forwardChanged || backwardChanged || lockedChanged;
}

bool BearingFriction::watchesTorque() const { return pre(mode) == stuck; }

void BearingFriction::watch() {
    const int before = pre(mode);
    // A start flag is not enough: while w is still 0 the mode becomes stuck, and sa decides again.
    if ((before == forward || before == inactive || startForward) && greater(relations[3], w, 0))
        mode = forward;
    else if ((before == backward || before == inactive || startBackward) &&
             relation(relations[7], w, Is::less, 0))
        mode = backward;
    else
        mode = stuck;
}
