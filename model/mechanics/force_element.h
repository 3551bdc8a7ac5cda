#pragma once
#include "variables/variables.h"

// Words for the damping of an element that moves along a line, or that turns.
struct DampingWords {
    const char* start;
};
inline constexpr DampingWords alongLine{"Damping at the start [N.s/m]"};
inline constexpr DampingWords aboutAxis{"Damping at the start [N.m.s/rad]"};

// What a spring or damper says of all its laws.
struct ForceLaws : Component {
    ForceLaws(const Name& name, const DampingWords& words)
        : Component(name), damping_start("damping_start", words.start, parameter(0)) {}

    Integer characteristic{"characteristic", "Law that is used", parameter(1)};
    Real damping_start;
    Real decayTime{"decayTime", "Time until the damping at the start has faded [s]", parameter(1)};
    Boolean initialDamping{"initialDamping", "=true to damp the start", parameter(false)};
    Real T{"T", "Temperature [K|degC]", parameter(293.15, {.nominal = 300})};
    Integer column{"column", "Column of the tables", parameter(2)};
    Integer derivativeMethod{"derivativeMethod", "Smoothness of the tables", parameter(2)};
    Integer extrapolationMethod{"extrapolationMethod", "Extrapolation of the tables", constant(2)};
};

// One law of a spring or damper. It gives a force only if its number is the characteristic.
struct ForceElement : Component {
    ForceElement(const Name& name, const DampingWords& words)
        : Component(name), damping_start("damping_start", words.start) {}

    Integer Characteristic{"Characteristic", "Law that is used"};
    Real damping_start;
    Real decayTime{"decayTime", "Time until the damping at the start has faded [s]"};
    Boolean initialDamping{"initialDamping", "=true to damp the start"};
    Real T{"T", "Temperature [K|degC]"};

    void take(const ForceLaws& laws);
};

// Law given by a table. An object of the table library keeps the table.
struct TabulatedElement : ForceElement {
    struct Table {
        const char *name, *description;
        const char* object;    // name of the object's identification
        int slot;              // the place of the object among all of the model
    };
    TabulatedElement(const Name& name, const DampingWords& words, const Table& table)
        : ForceElement(name, words), slot(table.slot), object(table.object, "Identification of the table") {}
    const int slot;

    Integer column{"column", "Column of the table"};
    Integer smoothness{"smoothness", "Smoothness of the table"};
    Integer extrapolation{"extrapolation", "Extrapolation of the table"};
    Boolean tableOnFile{"tableOnFile", "=true if the table is read from a file", constant(false)};
    Integer object;
    Real xMin1{"xMin1", "Lower end of the table"};
    Real xMax1{"xMax1", "Upper end of the table"};

    void take(const ForceLaws& laws);
    void readLimits();

protected:
    void createTable(const Real& first, int rows);
};
template <int rows> struct ForceTable : TabulatedElement {
    ForceTable(const Name& name, const DampingWords& words, const Table& table)
        : TabulatedElement(name, words, table), table(table.name, table.description) {}

    Reals<rows, 2> table;

    void create() { createTable(table[0], rows); }
};
