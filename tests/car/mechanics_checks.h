#pragma once
#include "mechanics/load.h"
#include "values.h"
#include <map>
#include <utility>

// What a part of the car needs from its neighbours is the change of its momentum, less all that acts on it
// from outside. These are the means to say so with nothing but masses, places and speeds.

// A load that acts at r in a frame, in its axes.
struct Action {
    const Frame& frame;
    Vector r;
    Load<double> load;

    double power() const {
        return dot(transpose(frame.R.T) * load.f, velocity(frame, r)) + dot(load.t, frame.R.w);
    }
    // The same in the world, about its origin.
    Load<double> inWorld() const {
        const Vector f = transpose(frame.R.T) * load.f;
        return {f, cross(position(frame, r), f) + transpose(frame.R.T) * load.t};
    }
};

// A mass in a frame, with its inertia in the frame's axes.
struct MovingMass {
    const Frame& frame;
    double m;
    Vector centre;
    Matrix inertia;
    Vector spin{};    // angular momentum that it has on its own

    static MovingMass of(const RigidBody& body) {
        const Matrix R = body.R.T;
        return {body.frame_a, body.mass.m, body.r_CM_a, transpose(R) * body.I * R};
    }
    static MovingMass of(const RotatingBody& body, const Frame& frame, const Vector& r, double speed) {
        const RotatingBody::Internal& b = body.internal;
        return {frame, b.m, r + b.r_CM, b.I, {b.inertia.I_11 * speed, 0, 0}};
    }
    Action weight() const { return {frame, centre, {frame.R.T * Vector{0, 0, -9.80665 * m}, {}}}; }
};

struct Momentum {
    Vector linear, angular;    // about the world's origin
};
Momentum momentumOf(const auto& masses) {
    Momentum sum{};
    for (const MovingMass& mass : masses) {
        const Vector p = mass.m * velocity(mass.frame, mass.centre);
        sum.linear = sum.linear + p;
        sum.angular = sum.angular + cross(position(mass.frame, mass.centre), p) +
                      transpose(mass.frame.R.T) * (mass.inertia * mass.frame.R.w + mass.spin);
    }
    return sum;
}
inline Load<double> sumOf(const std::vector<Action>& actions) {
    Load<double> sum{};
    for (const Action& action : actions) sum = sum + action.inWorld();
    return sum;
}

// How a vector changes while at(time) moves the model.
Vector change(auto at, auto vector, double t) {
    constexpr double h = 1e-5;
    at(t + h);
    const Vector after = vector();
    at(t - h);
    const Vector before = vector();
    at(t);
    return (after - before) / (2 * h);
}

// The momentum that masses() has changes by the actions.
void expectMomentum(auto at, auto masses, const std::vector<Action>& actions, double t) {
    const Vector force = change(
        at, [&] { return momentumOf(masses()).linear; }, t);
    const Vector torque = change(
        at, [&] { return momentumOf(masses()).angular; }, t);
    const Load<double> sum = sumOf(actions);
    expectNear(sum.f, force, 1e-5, "force");
    expectNear(sum.t, torque, 1e-5, "torque");
}

// Where frames meet, the forces and torques that they name add up to zero, in at least two components. The
// names are those behind one of the holders.
inline void expectBalances(const Declarations& declarations, const std::vector<std::string>& holders,
                           const std::vector<std::vector<std::string>>& balances) {
    std::map<std::string, double> values;
    for (size_t i = 0; i < declarations.variables.size(); i++) {
        const std::string name(declarations.record(i).name);
        for (const std::string& holder : holders) {
            if (name.starts_with(holder)) values[name.substr(holder.size())] = declarations.value(i);
        }
    }
    for (const std::vector<std::string>& balance : balances) {
        int components = 0;
        for (const char* component : {"[1]", "[2]", "[3]"}) {
            double sum = 0;
            bool named = true;
            for (const std::string& term : balance) {
                const auto value = values.find(term.substr(1) + component);
                named = named && value != values.end();
                if (named) sum += term[0] == '+' ? value->second : -value->second;
            }
            if (!named) continue;
            EXPECT_NEAR(sum, 0, 1e-10) << balance[0] << component;
            components++;
        }
        EXPECT_GE(components, 2) << balance[0];
    }
}

// all(x) computes with columns what it computes with numbers, for each of its unknowns.
template <size_t count> void expectColumns(auto all) {
    const std::vector<double> none = all(std::array<double, count>{});
    for (size_t unknown = 0; unknown < count; unknown++) {
        std::array<double, count> x{};
        std::array<Columns, count> columns;
        x[unknown] = 1;
        columns[unknown] = Columns::unknown(unknown % 2);
        const std::vector<double> one = all(x);
        const std::vector<Columns> column = all(columns);
        for (size_t row = 0; row < one.size(); row++) {
            EXPECT_NEAR(column[row][unknown % 2], one[row] - none[row], 1e-9) << unknown << ' ' << row;
            EXPECT_EQ(column[row][1 - unknown % 2], 0);
        }
    }
}

// How many variables work() writes again after they were lost.
int storedBy(Values& values, auto work) {
    int stored = 0;
    for (double& value : values[Kind::auxiliary]) {
        const double before = std::exchange(value, NAN);
        work();
        stored += !std::isnan(value);
        value = before;
    }
    return stored;
}
