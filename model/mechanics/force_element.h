#pragma once
#include "dsmodel/model_error.h"
#include "variables/variables.h"

// What elements between two points call their quantities, and how it differs for those that turn.
struct ElementKind {
    struct Quantity {
        const char* name;
        Description description;
    };
    const char* laws;    // with their numbers, and the parameters that they take
    const char* damping_start;
    Given initialDamping;    // laws along a line follow one switch, those about an axis have their own
    Quantity law, initial, flange;
};
inline constexpr ElementKind::Quantity initialForce{"fInit", "Force of the damping at the start [N]"},
    flangeForce{"flange_a.f", {"Force that pushes the ends apart [N]", true}};
inline constexpr ElementKind springAlongLine{
    "Law that is used: 1 c, 2 stiffnessTable, 3 forceTable, else none",
    "Damping at the start [N.s/m]",
    computed(),
    {"f_c", "Force of the law, positive when pulled [N]"},
    initialForce,
    flangeForce},
    damperAlongLine{"Law that is used: 1 d, 2 forceTable, 3 dampingTable, else none",
                    "Damping at the start [N.s/m]",
                    computed(),
                    {"f_d", "Force of the law, positive when lengthening [N]"},
                    initialForce,
                    flangeForce},
    springAboutAxis{"Law that is used: 1 c, 2 stiffnessTable, 3 torqueTable, else none",
                    "Damping at the start [N.m.s/rad]",
                    parameter(false),
                    {"tau_c", "Torque of the law [N.m]"},
                    {"tauInit", "Torque of the damping at the start [N.m]"},
                    {"flange_a.tau", {"Torque on flange_a [N.m]", true}}};

// What a spring or damper says of all its laws.
struct ForceLaws : Component, Settled {
    struct Limits {
        Settings characteristic, derivativeMethod, extrapolationMethod;
    };
    ForceLaws(const Name& name, const ElementKind& kind, const Limits& limits = {})
        : Component(name),
          characteristic("characteristic", kind.laws, parameter(1, limits.characteristic)),
          damping_start("damping_start", kind.damping_start, parameter(0)),
          derivativeMethod("derivativeMethod", "Smoothness of the tables",
                           parameter(2, limits.derivativeMethod)),
          extrapolationMethod("extrapolationMethod", "Extrapolation of the tables",
                              constant(2, limits.extrapolationMethod)) {}

    Integer characteristic;
    Real damping_start;
    Real decayTime{"decayTime", "Time until the damping at the start has faded [s]", parameter(1)};
    Real T{"T", "Temperature [K|degC]", parameter(293.15, {.nominal = 300})};
    Integer column{"column", "Column of the tables", parameter(2)};
    Integer derivativeMethod, extrapolationMethod;
};

// The damping at the start fades without an event.
inline double fadingDamping(const Real& damping_start, const Real& decayTime, double speed, double time) {
    return damping_start * speed * (decayTime > time ? decayTime - time : 0);
}

// One law of a spring or damper. It gives a force only if its number is the characteristic.
struct ForceElement : Component {
    ForceElement(const Name& name, int law, const ElementKind& kind)
        : Component(name),
          law(law),
          Characteristic("Characteristic", kind.laws),
          damping_start("damping_start", kind.damping_start),
          initialDamping("initialDamping", "=true to damp the start", kind.initialDamping),
          lawForce(kind.law.name, kind.law.description),
          startForce(kind.initial.name, kind.initial.description),
          force(kind.flange.name, kind.flange.description) {}
    const int law;

    Settled settled;
    Integer Characteristic;
    Real damping_start;
    Real decayTime{"decayTime", "Time until the damping at the start has faded [s]"};
    Boolean initialDamping;
    Real T{"T", "Temperature [K|degC]"};

    // motion
    Moving moving;
    Real lawForce, startForce, force;

    void take(const ForceLaws& laws);
    bool picked() const { return *placeOf(Characteristic) == law; }    // 2.5 is no law

    // The force of the law, less the preload that it works against.
    void act(double preload, double ofLaw, double speed, double time) {
        lawForce = ofLaw;
        startForce = fadingDamping(damping_start, decayTime, speed, time);
        force = preload - (lawForce + (initialDamping && picked() ? startForce : 0.0));
    }
};

// Law given by a table. An object of the table library keeps the table.
struct TabulatedElement : ForceElement {
    struct Table {
        const char *name, *description;
        const char* object;    // name of the object
        int slot;              // its place among all objects of the model
    };
    TabulatedElement(const Name& name, int law, const ElementKind& kind, const Table& table)
        : ForceElement(name, law, kind), slot(table.slot), object(table.object) {}
    const OwnTable slot;

    Settled settled;
    Integer column{"column", "Column of the table"};
    Integer smoothness{"smoothness", "Smoothness of the table"};
    Integer extrapolation{"extrapolation", "Extrapolation of the table"};
    Boolean tableOnFile{"tableOnFile", "=true if the table is read from a file", constant(false)};
    struct Object : Component {
        using Component::Component;
        Integer id{"id", "Identification of the table"};
    } object;
    Real xMin1{"xMin1", "Lower end of the table"};
    Real xMax1{"xMax1", "Upper end of the table"};

    void take(const ForceLaws& laws);

    // The table's value if the law is used, else 0. Reports name u by the text.
    double valueAt(double u, const LateText& text) const;

    // How far a force curve is moved so that the element pushes with the preload where it rests.
    double shiftFor(const Real& preload) const;

protected:
    void createTable(double* table, int rows);
    void readLimits();
};
template <int rows> struct ForceTable : TabulatedElement {
    ForceTable(const Name& name, int law, const ElementKind& kind, const Table& table)
        : TabulatedElement(name, law, kind, table), table(table.name, table.description) {
        readBehindParameters([this](bool anew) { read(anew); });
    }

    Reals<rows, 2> table;

    void read(bool anew) {
        if (anew) createTable(table.data(), rows);
        readLimits();
    }
};
