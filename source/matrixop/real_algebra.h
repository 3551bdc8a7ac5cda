/*
 * Gives the array templates their names for doubles and declares the few functions that exist for
 * doubles alone. Each name is a reference to one instance of a template, so a call goes straight
 * to that function and no wrapper has to be kept in step. The element type is fixed here and is
 * not deduced from the arguments.
 */
#pragma once
#include "matrixop/array_algebra.h"

// A reference to a function carries no default arguments: callers pass every one.
inline constexpr auto& RealAddInto = arrays::addInto<double>;
inline constexpr auto& RealAdd = arrays::add<double>;
inline constexpr auto& RealSubtractInto = arrays::subtractInto<double>;
inline constexpr auto& RealSubtract = arrays::subtract<double>;
inline constexpr auto& RealScaleInto = arrays::scaleInto<double>;
inline constexpr auto& RealScale = arrays::scale<double>;
inline constexpr auto& RealNegateInto = arrays::negateInto<double>;
inline constexpr auto& RealNegate = arrays::negate<double>;

// auto& needs a single match, so a second template that also fits max<double> would make this line
// ambiguous.
inline constexpr auto& RealSum = arrays::sum<double>;
inline constexpr auto& RealSumAbs = arrays::sumAbs<double>;
inline constexpr auto& RealProduct = arrays::product<double>;
inline constexpr auto& RealMax = arrays::max<double>;
inline constexpr auto& RealMin = arrays::min<double>;

inline constexpr auto& RealTranspose = arrays::transpose<double>;
inline constexpr auto& RealSymmetric = arrays::symmetric<double>;
inline constexpr auto& RealOuterProduct = arrays::outerProduct<double>;
inline constexpr auto& RealDiagonal = arrays::diagonal<double>;
inline constexpr auto& RealIdentity = arrays::identity<double>;
inline constexpr auto& RealCross = arrays::cross<double>;
inline constexpr auto& RealSkew = arrays::skew<double>;

inline constexpr auto& RealMultiplyMMInto = arrays::multiplyMMInto<double>;
inline constexpr auto& RealMultiplyMVInto = arrays::multiplyMVInto<double>;
inline constexpr auto& RealMultiplyVMInto = arrays::multiplyVMInto<double>;
inline constexpr auto& RealMultiplyMM = arrays::multiplyMM<double>;
inline constexpr auto& RealMultiplyMV = arrays::multiplyMV<double>;
inline constexpr auto& RealMultiplyVM = arrays::multiplyVM<double>;
inline constexpr auto& RealScalarProduct = arrays::scalarProduct<double>;
inline constexpr auto& RealPower = arrays::power<double>;

// t must not be 0.
RealArray RealScaleDiv(const RealArray& a, double t);
double RealDiff(const RealArray& a, const RealArray& b);    // sum of the relative differences
// step must not be 0. From 1 to 0 by 1 the result is empty.
RealArray RealRange(double start, double stop, double step);
// n is at least 2, and both ends are included.
RealArray RealLinspace(double x1, double x2, int n);
// A must be square.
RealArray RealInverse(const RealArray& A);
