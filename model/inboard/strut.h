#pragma once
#include "inboard/damper.h"
#include "inboard/spring.h"

struct SuspensionLinkage;

// What results show of a damper with its spring.
struct StrutSummary {
    explicit StrutSummary(bool left)
        : damperLength(left ? "leftDamperLength" : "rightDamperLength",
                       left ? "Left damper length [m]" : "Right damper length [m]"),
          damperForce(left ? "leftDamperForce" : "rightDamperForce",
                      "Force of damper, positive when it pushes [N]"),
          springLength(left ? "leftSpringLength" : "rightSpringLength",
                       left ? "Left spring length [m]" : "Right spring length [m]"),
          springForce(left ? "leftSpringForce" : "rightSpringForce",
                      left ? "Left spring force [N]" : "Right spring force [N]") {}
    Real damperLength, damperForce, springLength, springForce;
};
struct InboardSummary : Component {
    using Component::Component;
    StrutSummary left{true}, right{false};
};

// A damper with the spring on it, between the chassis and a rocker.
struct Strut {
    Damper& damper;
    Spring& spring;
    SuspensionLinkage& linkage;
    StrutSummary& summary;

    void connectSummary();

    void dependentParameters();

    // Moves with the rocker, and pushes it and the chassis apart. A drop link may push the rocker as well;
    // its load is the opposite.
    void push(double time, const Load<double>& dropLink = {});
    void accelerate(const FrameAcceleration<double>& chassis);
    void show();

private:
    void move();
};
