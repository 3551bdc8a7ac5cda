/*
 * Gives the array templates their names for arrays of texts, with const char* as the element type.
 * Such an array holds pointers only, so its pool memory and its texts have separate lifetimes. An
 * array with temporary texts must not be used after those texts are released, unless
 * StringArrayMakePersistent has moved them before.
 */
#pragma once
#include "matrixop/subscripts.h"

// The elements are pointers: no operation copies a text.
inline constexpr auto& StringMatchingSizes = arrays::matchingSizes;
// Counts elements, not characters.
inline constexpr auto& StringNrElements = arrays::nrElements;
// The names below are references to template instances, as for the real arrays.
inline constexpr auto& StringDims = arrays::dims<const char*>;
inline constexpr auto& StringDimsNon = arrays::dimsNon<const char*>;
inline constexpr auto& StringAllocateDims = arrays::allocateDims<const char*>;
inline constexpr auto& StringAllocate = arrays::allocate<const char*>;
inline constexpr auto& StringAllocateLike = arrays::allocateLike<const char*>;
inline constexpr auto& StringAllocateMatrix = arrays::allocateMatrix<const char*>;
inline constexpr auto& StringAllocateVector = arrays::allocateVector<const char*>;
inline constexpr auto& persistentStringArray = arrays::persistentArray<const char*>;

inline constexpr auto& StringAssign = arrays::assign<const char*>;
inline constexpr auto& StringElement = arrays::element<const char*>;
inline constexpr auto& StringSetElement = arrays::setElement<const char*>;
inline constexpr auto& StringSize = arrays::size<const char*>;
inline constexpr auto& StringSizeVector = arrays::sizeVector<const char*>;
// Writes the sizes and then one message for each text. Returns the number of elements.
int StringPrint(const StringArray& a);

inline constexpr auto& StringCopy = arrays::copy<const char*>;
inline constexpr auto& StringArrayConstruct = arrays::arrayConstruct<const char*>;
inline constexpr auto& StringVectorConstruct = arrays::vectorConstruct<const char*>;
inline constexpr auto& StringCat = arrays::cat<const char*>;
inline constexpr auto& StringFill = arrays::fill<const char*>;
inline constexpr auto& StringFillAllocate = arrays::fillAllocate<const char*>;
inline constexpr auto& StringFillArray = arrays::fillArray<const char*>;
// The new array points to the same texts as the old one.
inline constexpr auto& StringSubscript = arrays::subscript<const char*>;
// The source comes first, then the array that is written to. It replaces pointers and leaves the
// characters of the old texts alone.
inline constexpr auto& StringAssignSubscript = arrays::assignSubscript<const char*>;

inline constexpr auto& StringView = arrays::view<const char*>;
inline constexpr auto& StringPromote = arrays::promote<const char*>;
inline constexpr auto& StringFromScalar = arrays::fromScalar<const char*>;
inline constexpr auto& StringScalar = arrays::scalar<const char*>;
inline constexpr auto& StringSubArray = arrays::subArray<const char*>;
inline constexpr auto& StringTransposeAll = arrays::transposeAll<const char*>;
inline constexpr auto& StringTransposeAllInto = arrays::transposeAllInto<const char*>;
// For doubles, this name and the next are in real_algebra.h, as there is no algebra of texts.
inline constexpr auto& StringTranspose = arrays::transpose<const char*>;
inline constexpr auto& StringSymmetric = arrays::symmetric<const char*>;

// Copies what would go with the temporary texts.
StringArray StringArrayMakePersistent(StringArray& result, const StringArray& a);
