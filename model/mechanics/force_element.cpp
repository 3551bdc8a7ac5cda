#include "mechanics/force_element.h"
#include "dsmodel/model_error.h"
#include "functions/tables.h"
#include "matrixop/integer_arrays.h"
#include "matrixop/real_arrays.h"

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
    object.id =
        ExternalCombiTable1D("NoName", "NoName", RealView(table, {rows, 2}), IntegerVectorConstruct({column}),
                             smoothness, extrapolation, tableOnFile, slot, true);
}
void TabulatedElement::readLimits() {
    xMin1 = getTable1DAbscissaUmin(object.id);
    xMax1 = getTable1DAbscissaUmax(object.id);
}
