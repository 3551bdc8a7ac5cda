#pragma once
#include "dsmodel/linear_system.h"
#include "late_text.h"
#include "road/road.h"
#include <optional>

// The place on the road under a point of the car. The line from one to the other is square to an axis and to
// the road's direction across that axis. Without an axis it is the road's normal.
struct GroundCoordinates : Component {
    struct Names {
        const char *w = "w", *z = "z_int", *s = "s", *rG_0 = "rG_0";
        const char *n_z = "n_z", *n_x_Contact = "n_x_Contact", *n = "n";
    };
    GroundCoordinates(const Name& name, const SystemNumbers& numbers = {});
    GroundCoordinates(const Name& name, const SystemNumbers& numbers, const Names& names);

    Real w, z, s;
    RealVector rG_0, n_z, n_x_Contact, n;

    void startValues(const Road& road);

    // Finds w, z and s, and with them the vectors.
    void find(ModelCallArguments& call, const Road& road, RealVector& point, RealVector& axis);
    void find(ModelCallArguments& call, const Road& road, RealVector& point, const Vector& axis);
    void find(ModelCallArguments& call, const Road& road, RealVector& point);

    // From the road's surface to the point, along the normal.
    double distance(const Spatial auto& point) const { return dot(point - rG_0, n_z); }

    // The equations behind it. The derivatives are those by w, z and s.
    using Axis = std::optional<Vector>;
    Vector residual(const RoadPoint& place, const Vector& point, const Axis& axis,
                    const LateText& square = "n_z*n_z");
    std::array<Vector, 3> jacobian(const RoadPoint& place, const Axis& axis) const;

protected:
    struct Directions {
        Vector n_x_Contact, n;
    };
    Directions rates(const Vector& axis, const Vector& der_axis, const Vector& der_n_z) const;

private:
    NonlinearSystem system;
    void find(ModelCallArguments& call, const Road& road, const RealVector& point, const auto& axis,
              const LateText& square, std::span<Real* const> inputs);
};

// The same for a point whose place on the road is followed.
struct GroundPath : GroundCoordinates {
    // Places of w, z and s among the unknowns of the linear system for the rates.
    using Order = std::array<int, 3>;
    GroundPath(const Name& name, const SystemNumbers& numbers, const Names& names,
               const SystemNumbers& ratesNumbers, const Order& order);

    Real der_w, der_z, der_s;
    RealVector der_n_x_Contact, der_n;

    // The rates, and the velocity of the place itself.
    Vector follow(ModelCallArguments& call, const Road& road, const Vector& velocity, const Vector& axis,
                  const Vector& der_axis);

private:
    const Order order;
    LinearSystem system;
};
