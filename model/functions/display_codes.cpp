/*
 * Packs a shape's type, colour and reflection into plain numbers.
 */
#include "functions/display_codes.h"
#include <algorithm>
#include <cstdlib>
#include <utility>

double shapeTypeCode(const std::string& shapeType) {
    static constexpr std::pair<const char*, int> codes[] = {
        {"box", 101},    {"sphere", 102},  {"cylinder", 103},  {"cone", 104},   {"pipe", 105},
        {"beam", 106},   {"wirebox", 107}, {"gearwheel", 108}, {"vector", 109}, {"pipecylinder", 110},
        {"spring", 111}, {"tire", 112},    {"tyre", 112},
    };
    for (const auto& [name, code] : codes) {
        if (shapeType == name) return code;
    }
    // Text that does not start with a number counts as 0 and gives 200, while "7" gives 207.
    return 200. + std::strtol(shapeType.c_str(), nullptr, 10);    // a shape of the user's own
}

// The step of a scale up to highest.
static int step(double value, int highest) {
    const double x = (highest + 1) * value - 0.5;
    return x > 0 ? int(std::min(x, double(highest))) : 0;
}
double shapeMaterialCode(double r, double g, double b, double specularCoefficient) {
    // Two decimal digits for each colour and one for reflection: 1, 0, 0 and 0.5 give 9900004.
    return ((step(r, 99) * 100 + step(g, 99)) * 100 + step(b, 99)) * 10 + step(specularCoefficient, 9);
}
