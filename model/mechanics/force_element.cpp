/*
 * Hands the settings that all laws of a spring or damper share to a single law, and links laws
 * given by a table to the table library. createTable() stores the id that readLimits(), valueAt()
 * and shiftFor() pass on, so it has to run before them; shiftFor() also needs the limits.
 */
#include "mechanics/force_element.h"
#include "functions/tables.h"
#include "matrixop/integer_arrays.h"
#include "matrixop/real_arrays.h"

static std::string nameOf(const LateText& text) { return text; }

void ForceElement::take(const ForceLaws& laws) {
    Characteristic = laws.characteristic;
    damping_start = laws.damping_start;
    decayTime = laws.decayTime;
    T = laws.T;
}
void TabulatedElement::take(const ForceLaws& laws) {
    ForceElement::take(laws);
    column = laws.column;
    smoothness = laws.derivativeMethod;
    extrapolation = laws.extrapolationMethod;
}

void TabulatedElement::createTable(double* table, int rows) {
    const Running call("Modelica.Blocks.Types.ExternalCombiTable1D((if %1.tableOnFile then %1.tableName else "
                       "\"NoName\"), (if %1.tableOnFile then %1.fileName else \"NoName\"), ...)",
                       *this);
    // Only one column is handed over for interpolation, which is why valueAt() asks for output 1
    // whatever column is.
    object.id =
        ExternalCombiTable1D("NoName", "NoName", RealView(table, {rows, 2}), IntegerVectorConstruct({column}),
                             smoothness, extrapolation, tableOnFile, slot, true);
}
void TabulatedElement::readLimits() {
    xMin1 = getTable1DAbscissaUmin(object.id);
    xMax1 = getTable1DAbscissaUmax(object.id);
}

double TabulatedElement::valueAt(double u, const LateText& text) const {
    // A law that is not picked gives 0 without asking the library.
    if (!picked()) return 0;
    const Running call("Brakmor.Blocks.Tables.Functions.interpolateTable1D(\n%1, \n1, \n%2, \n%3, \n1)",
                       object, text, smoothness);
    return interpolateTable1D(object.id, 1, u, smoothness);
}
double TabulatedElement::shiftFor(const Real& preload) const {
    const Running call("Brakmor.Blocks.Tables.Functions.searchForOffset(\n%1, \n%2, \n%3, \n%4, \n%5)",
                       object, preload, xMin1, xMax1, smoothness);
    // act() subtracts the law's force from the preload, so the curve has to reach -preload for the
    // element to push with the preload. The offset found for it changes sign as well.
    return -searchForOffset(object.id, -preload, xMin1, xMax1, smoothness);
}
