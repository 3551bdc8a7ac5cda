/*
 * Binds the Integer names of the basic array operations to the int instantiations of the
 * templates, and declares the conversions from real numbers. The allocating names leave the
 * elements unset, so IntegerFill, IntegerAssign or IntegerSetElement has to follow before the
 * array is read.
 */
#pragma once
#include "matrixop/subscripts.h"

// This name and the next work on sizes alone, so they are not tied to int and take arrays of other
// element types too.
inline constexpr auto& IntegerMatchingSizes = arrays::matchingSizes;
inline constexpr auto& IntegerNrElements = arrays::nrElements;
// Sets the sizes only; the data pointer stays as it was.
inline constexpr auto& IntegerDims = arrays::dims<int>;
inline constexpr auto& IntegerDimsNon = arrays::dimsNon<int>;
inline constexpr auto& IntegerAllocateDims = arrays::allocateDims<int>;
inline constexpr auto& IntegerAllocate = arrays::allocate<int>;
inline constexpr auto& IntegerAllocateLike = arrays::allocateLike<int>;
inline constexpr auto& IntegerAllocateMatrix = arrays::allocateMatrix<int>;
inline constexpr auto& IntegerAllocateVector = arrays::allocateVector<int>;
inline constexpr auto& persistentIntegerArray = arrays::persistentArray<int>;

inline constexpr auto& IntegerAssign = arrays::assign<int>;
inline constexpr auto& IntegerElement = arrays::element<int>;
inline constexpr auto& IntegerSetElement = arrays::setElement<int>;
inline constexpr auto& IntegerSize = arrays::size<int>;
inline constexpr auto& IntegerSizeVector = arrays::sizeVector<int>;
int IntegerPrint(const IntegerArray& a);

inline constexpr auto& IntegerCopy = arrays::copy<int>;
inline constexpr auto& IntegerArrayConstruct = arrays::arrayConstruct<int>;
inline constexpr auto& IntegerVectorConstruct = arrays::vectorConstruct<int>;
inline constexpr auto& IntegerCat = arrays::cat<int>;
inline constexpr auto& IntegerFill = arrays::fill<int>;
inline constexpr auto& IntegerFillAllocate = arrays::fillAllocate<int>;
inline constexpr auto& IntegerFillArray = arrays::fillArray<int>;
inline constexpr auto& IntegerSubscript = arrays::subscript<int>;
inline constexpr auto& IntegerAssignSubscript = arrays::assignSubscript<int>;

// IntegerView, IntegerPromote and IntegerSubArray share the elements they are given; IntegerCopy
// makes an independent array.
inline constexpr auto& IntegerView = arrays::view<int>;
inline constexpr auto& IntegerPromote = arrays::promote<int>;
inline constexpr auto& IntegerFromScalar = arrays::fromScalar<int>;
inline constexpr auto& IntegerScalar = arrays::scalar<int>;
inline constexpr auto& IntegerSubArray = arrays::subArray<int>;
inline constexpr auto& IntegerTransposeAll = arrays::transposeAll<int>;

// Truncate. What no integer can hold becomes the smallest one.
int IntegerFloor(double x);
// Rounds towards zero, so -1.5 becomes -1. data must hold as many elements as dims ask for.
IntegerArray IntegerFromReal(const double* data, Sizes dims);
// Rounds down, so -1.5 becomes -2.
IntegerArray IntegerFloorArray(const RealArray& a);
