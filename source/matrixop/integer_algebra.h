/*
 * Gives the array templates their Integer names by binding references to the int instantiations,
 * so a call through such a name runs the template itself and there is no second implementation to
 * keep in step. Each initializer must denote a single function, hence an overload that also
 * matches int would make it ambiguous. Ranges and the logical operations are ordinary functions.
 */
#pragma once
#include "matrixop/array_algebra.h"

inline constexpr auto& IntegerAddInto = arrays::addInto<int>;
inline constexpr auto& IntegerAdd = arrays::add<int>;
inline constexpr auto& IntegerSubtractInto = arrays::subtractInto<int>;
inline constexpr auto& IntegerSubtract = arrays::subtract<int>;
inline constexpr auto& IntegerScaleInto = arrays::scaleInto<int>;
inline constexpr auto& IntegerScale = arrays::scale<int>;
inline constexpr auto& IntegerNegateInto = arrays::negateInto<int>;
inline constexpr auto& IntegerNegate = arrays::negate<int>;

inline constexpr auto& IntegerSum = arrays::sum<int>;
inline constexpr auto& IntegerSumAbs = arrays::sumAbs<int>;
inline constexpr auto& IntegerProduct = arrays::product<int>;
inline constexpr auto& IntegerMax = arrays::max<int>;
inline constexpr auto& IntegerMin = arrays::min<int>;

// IntegerTranspose exchanges only the first two dimensions; IntegerSymmetric mirrors the upper
// triangle into a new array.
inline constexpr auto& IntegerTranspose = arrays::transpose<int>;
inline constexpr auto& IntegerSymmetric = arrays::symmetric<int>;
inline constexpr auto& IntegerOuterProduct = arrays::outerProduct<int>;
inline constexpr auto& IntegerDiagonal = arrays::diagonal<int>;
inline constexpr auto& IntegerIdentity = arrays::identity<int>;
inline constexpr auto& IntegerCross = arrays::cross<int>;
inline constexpr auto& IntegerSkew = arrays::skew<int>;

inline constexpr auto& IntegerMultiplyMMInto = arrays::multiplyMMInto<int>;
inline constexpr auto& IntegerMultiplyMVInto = arrays::multiplyMVInto<int>;
inline constexpr auto& IntegerMultiplyVMInto = arrays::multiplyVMInto<int>;
inline constexpr auto& IntegerMultiplyMM = arrays::multiplyMM<int>;
inline constexpr auto& IntegerMultiplyMV = arrays::multiplyMV<int>;
inline constexpr auto& IntegerMultiplyVM = arrays::multiplyVM<int>;
inline constexpr auto& IntegerScalarProduct = arrays::scalarProduct<int>;
inline constexpr auto& IntegerPower = arrays::power<int>;

// Includes stop when the steps reach it exactly; a step of 0 is a model error.
IntegerArray IntegerRange(int start, int stop, int step);

// Boolean arrays, element by element.
IntegerArray IntegerAnd(const IntegerArray& a, const IntegerArray& b);
IntegerArray IntegerOr(const IntegerArray& a, const IntegerArray& b);
// Gives 1 for 0 and 0 for anything else, in a new array.
IntegerArray IntegerNot(const IntegerArray& a);
