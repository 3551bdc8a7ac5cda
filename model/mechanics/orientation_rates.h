/*
 * Keeps the first and second time derivative of a transformation matrix, computed from the
 * orientation, its angular velocity and its angular acceleration. The template parameter decides
 * how much of the second derivative is kept: assigning to LastColumns drops the x element of each
 * row, RealMatrix takes the whole matrix.
 */
#pragma once
#include "mechanics/kinematics.h"

// How a transformation matrix changes while its frame turns. Of the second derivative joints and rods have
// all columns, the frames only the last two: mounts need no more.
template <class Columns> struct OrientationRates : Component {
    using Component::Component;

    RealMatrix der{Label("T").der(1), frameAxes};
    Columns der2{Label("T").der(2), frameAxes};

    void move(const Orientation& R) { der = derivative(R.T, R.w); }
    // Uses der, so move() must have run for the same orientation.
    void accelerate(const Orientation& R, const Vector& z) { der2 = secondDerivative(R.T, der, R.w, z); }
};

// e_x, e_y and e_z are the rows of the matrix, y and z its columns 2 and 3: e_z.y is element
// (3,2), which mountAcceleration() takes as der2_T32.
struct LastColumns {
    struct Row {
        Row(const Label& label, const char* description)
            : y(label.element(2), description), z(label.element(3), description) {}
        Real y, z;

        void operator=(const Vector& row) {
            y = row.y;
            z = row.z;
        }
    };
    LastColumns(const Label& label, const char* description)
        : e_x(label.element(1), description),
          e_y(label.element(2), description),
          e_z(label.element(3), description) {}
    Row e_x, e_y, e_z;

    void operator=(const Matrix& m) {
        e_x = m.e_x;
        e_y = m.e_y;
        e_z = m.e_z;
    }
};
using FrameRates = OrientationRates<LastColumns>;
using JointRates = OrientationRates<RealMatrix>;
inline void connect(FrameRates& name, const FrameRates& rates) {
    connect(name.der, rates.der);
    // The pairs hold references, so connect() gets the rows' own variables and not copies.
    const std::pair<LastColumns::Row&, const LastColumns::Row&> rows[] = {
        {name.der2.e_x, rates.der2.e_x}, {name.der2.e_y, rates.der2.e_y}, {name.der2.e_z, rates.der2.e_z}};
    for (const auto& [rowName, row] : rows) {
        connect(rowName.y, row.y);
        connect(rowName.z, row.z);
    }
}
