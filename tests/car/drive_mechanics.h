/*
 * Finds the accelerations of the powertrain as the solution of seven linear equations. The same
 * template, leftOver, serves three ends: with unit unknowns it gives the matrix, with zeros the
 * constant part, and with the solution it stores the results in the vehicle. The equations must
 * therefore stay linear in the unknowns while one pass runs.
 */
#pragma once
#include "car.h"
#include "driveline/driveline.h"
#include "engine/engine.h"
#include "solvers/linpack.h"
#include "transmission/transmission.h"
#include "wheels/wheel.h"
#include <array>
#include <cmath>
#include <stdexcept>

// The powertrain of a car whose chassis rests, at least in the powertrain's eyes. Each rear wheel rolls
// without slip under half of a rigid mass.
struct DriveMechanics {
    Vehicle& vehicle;
    Real& busTorque;    // of the engine
    // A mass m rolling at radius r acts on its wheel like an inertia m * r * r, here about 7.578.
    static constexpr double radius = 0.2567052, inertia = 115 * radius * radius;

    enum Unknown {
        sa,
        driveShaftTorque,
        inputShaft,
        outputShaft,
        variatorInput,
        leftWheel,
        rightWheel,
        count
    };
    template <class T> using Numbers = std::array<T, count>;

    // One pass: solves for the accelerations and stores everything.
    void solve() {
        // Taken once, so that the matrix, the constant part and the final evaluation all rest on
        // the same demand.
        const double demand = vehicle.transmission.gearset.kinematicClutch_ZeroGearDisconnect.demand();
        Numbers<double> matrix[count], solution;
        // Columns carries the coefficients of two unknowns, so seven unknowns take four
        // evaluations; the last one fills a single column. matrix[k] holds column k, the layout
        // that LINPACK expects.
        for (int j = 0; j < count; j += 2) {
            Numbers<Columns> unknowns;
            for (int k = j; k < std::min(j + 2, int(count)); k++) unknowns[k] = Columns::unknown(k - j);
            const Numbers<Columns> columns = leftOver(unknowns, demand);
            for (int i = 0; i < count; i++)
                for (int k = j; k < std::min(j + 2, int(count)); k++) matrix[k][i] = columns[i][k - j];
        }
        // With all unknowns at zero only the constant part is left over; moved to the other side
        // it becomes the negative right-hand side.
        const Numbers<double> known = leftOver(Numbers<double>{}, demand);
        for (int i = 0; i < count; i++) solution[i] = -known[i];

        int ipvt[count], info;
        dgefa(matrix[0].data(), count, count, ipvt, info);
        // A zero pivot would make dgesl divide by zero.
        if (info) throw std::runtime_error("the accelerations are not determined");
        dgesl(matrix[0].data(), count, count, ipvt, solution.data(), 0);
        // The return value isn't needed here. This evaluation has to come last, so that the
        // vehicle keeps the values that belong to the solution.
        leftOver(solution, demand);
    }

    template <class T> Numbers<T> leftOver(const Numbers<T>& u, double demand) {
        const T rest = 0;
        Engine& engine = vehicle.engine;
        const T flywheel = engine.accelerate(u[sa], rest);
        const GearsetAccelerations<T> shafts{u[inputShaft], u[outputShaft], u[variatorInput]};
        const GearsetTorques<T> gearset = vehicle.transmission.accelerate(shafts, rest);
        const T slip = vehicle.transmission.gearset.accelerateSlip(shafts, rest);
        const DrivelineTorques<T> driveline =
            vehicle.driveline.accelerate(u[driveShaftTorque], u[outputShaft], u[leftWheel], u[rightWheel]);
        const ZeroGearClutch& zeroGear = vehicle.transmission.gearset.kinematicClutch_ZeroGearDisconnect;
        // Each entry is zero at the solution. Their order only numbers the rows and needn't match
        // the enum, but it must be the same for every evaluation.
        return {engine.torqueLeftOver(u[sa], flywheel, rest, busTorque),
                gearset.variatorLeftOver,
                zeroGear.leftOver(demand, slip, gearset.input),
                gearset.output + driveline.input,
                driveline.differentialLeftOver,
                inertia * store(vehicle.wheel_3.rim.mass.w.der, u[leftWheel]) + driveline.leftHub,
                inertia * store(vehicle.wheel_4.rim.mass.w.der, u[rightWheel]) + driveline.rightHub};
    }
};
