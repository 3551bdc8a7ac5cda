/*
 * Gives the templates for storage, element access and subscripts their names for doubles. The
 * names are references to functions, so they add no code of their own, and a change to a template
 * reaches the real and the string arrays alike. Functions that need only the sizes of an array are
 * no templates and are bound as they are.
 */
#pragma once
#include "matrixop/subscripts.h"

/* The same function as StringMatchingSizes, as the element type plays no part. */
inline constexpr auto& RealMatchingSizes = arrays::matchingSizes;
inline constexpr auto& RealNrElements = arrays::nrElements;
inline constexpr auto& RealDims = arrays::dims<double>;
inline constexpr auto& RealDimsNon = arrays::dimsNon<double>;
inline constexpr auto& RealAllocateDims = arrays::allocateDims<double>;
inline constexpr auto& RealAllocate = arrays::allocate<double>;
inline constexpr auto& RealAllocateLike = arrays::allocateLike<double>;
inline constexpr auto& RealAllocateMatrix = arrays::allocateMatrix<double>;
inline constexpr auto& RealAllocateVector = arrays::allocateVector<double>;
inline constexpr auto& persistentRealArray = arrays::persistentArray<double>;

/* Takes indices from 1 and returns a place from 0, with the last index running fastest. */
inline constexpr auto& LinearIndex = arrays::linearIndex;
inline constexpr auto& RealAssign = arrays::assign<double>;
inline constexpr auto& RealElement = arrays::element<double>;
inline constexpr auto& RealSetElement = arrays::setElement<double>;
inline constexpr auto& RealSize = arrays::size<double>;
inline constexpr auto& RealSizeVector = arrays::sizeVector<double>;
/* Returns the number of elements. */
int RealPrint(const RealArray& a);

inline constexpr auto& RealCopy = arrays::copy<double>;
inline constexpr auto& RealArrayConstruct = arrays::arrayConstruct<double>;
inline constexpr auto& RealVectorConstruct = arrays::vectorConstruct<double>;
inline constexpr auto& RealCat = arrays::cat<double>;
inline constexpr auto& RealFill = arrays::fill<double>;
inline constexpr auto& RealFillAllocate = arrays::fillAllocate<double>;
inline constexpr auto& RealFillArray = arrays::fillArray<double>;
/* The result has elements of its own, so later changes to it don't reach the array it came from. */
inline constexpr auto& RealSubscript = arrays::subscript<double>;
/* The source comes first, then the array that is written to, then the subscripts. */
inline constexpr auto& RealAssignSubscript = arrays::assignSubscript<double>;

inline constexpr auto& RealView = arrays::view<double>;
inline constexpr auto& RealPromote = arrays::promote<double>;
inline constexpr auto& RealFromScalar = arrays::fromScalar<double>;
inline constexpr auto& RealScalar = arrays::scalar<double>;
inline constexpr auto& RealSubArray = arrays::subArray<double>;
inline constexpr auto& RealTransposeAll = arrays::transposeAll<double>;

/* The result uses the sizes of a, so these must stay as long as it does. */
RealArray RealFromInteger(const IntegerArray& a);
void RealArrayCopy(double* to, const RealArray& a);
