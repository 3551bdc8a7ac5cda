#pragma once

// Flags of records in a constant table: the kind, with the attributes that all variables of this kind have.
namespace Flags {
enum {
    parameter = 1 | 0x118 << 6,
    state = 2 | 0x110 << 6,
    derivative = 3 | 0x100 << 6,
    output = 4 | 0x104 << 6,
    input = 5 | 0x100 << 6,
    auxiliary = 6 | 0x100 << 6,
    aliasOfAuxiliary = 7 | 5 << 3 | 0x100 << 6,
    // and what some variables have besides
    constant = 1 << 5,
    boolean = 1 << 6,
    integer = 2 << 6
};
}
