#pragma once
#include "variables/variables.h"

// How the damping at the start differs between elements that move along a line and those that turn.
struct StartDamping {
    const char* description;
    Given enabled;    // all laws along a line follow one switch, those about an axis have their own
};
inline constexpr StartDamping alongLine{"Damping at the start [N.s/m]", computed()};
inline constexpr StartDamping aboutAxis{"Damping at the start [N.m.s/rad]", parameter(false)};

// What a spring or damper says of all its laws.
struct ForceLaws : Component {
    ForceLaws(const Name& name, const StartDamping& damping)
        : Component(name), damping_start("damping_start", damping.description, parameter(0)) {}

    Integer characteristic{"characteristic", "Law that is used", parameter(1)};
    Real damping_start;
    Real decayTime{"decayTime", "Time until the damping at the start has faded [s]", parameter(1)};
    Real T{"T", "Temperature [K|degC]", parameter(293.15, {.nominal = 300})};
    Integer column{"column", "Column of the tables", parameter(2)};
    Integer derivativeMethod{"derivativeMethod", "Smoothness of the tables", parameter(2)};
    Integer extrapolationMethod{"extrapolationMethod", "Extrapolation of the tables", constant(2)};

    bool uses(int law) const { return *placeOf(characteristic) == law; }    // 2.5 is no law
};

// One law of a spring or damper. It gives a force only if its number is the characteristic.
struct ForceElement : Component {
    ForceElement(const Name& name, const StartDamping& damping)
        : Component(name),
          damping_start("damping_start", damping.description),
          initialDamping("initialDamping", "=true to damp the start", damping.enabled) {}

    Integer Characteristic{"Characteristic", "Law that is used"};
    Real damping_start;
    Real decayTime{"decayTime", "Time until the damping at the start has faded [s]"};
    Boolean initialDamping;
    Real T{"T", "Temperature [K|degC]"};

    void take(const ForceLaws& laws);
};

// Law given by a table. An object of the table library keeps the table.
struct TabulatedElement : ForceElement {
    struct Table {
        const char *name, *description;
        const char* object;    // name of the object
        int slot;              // its place among all objects of the model
    };
    TabulatedElement(const Name& name, const StartDamping& damping, const Table& table)
        : ForceElement(name, damping), slot(table.slot), object(table.object) {}
    const int slot;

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
    void readLimits();

protected:
    void createTable(double* table, int rows);
};
template <int rows> struct ForceTable : TabulatedElement {
    ForceTable(const Name& name, const StartDamping& damping, const Table& table)
        : TabulatedElement(name, damping, table), table(table.name, table.description) {}

    Reals<rows, 2> table;

    void create() { createTable(table.data(), rows); }
};
