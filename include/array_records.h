#pragma once
#include <initializer_list>

// Arrays of model code: small records that own nothing. Sizes and elements lie in the work pools or in model
// variables.
template <class T> struct ArrayOf {
    int ndims = 0;    // 0: one element
    int* dims = nullptr;
    T* data = nullptr;    // the last index varies fastest
};
using RealArray = ArrayOf<double>;
using IntegerArray = ArrayOf<int>;    // Boolean arrays too, with 0 and 1
using StringArray = ArrayOf<const char*>;
using Sizes = std::initializer_list<int>;

struct PoolPlace {
    double* Realbuffer;
    int* Integerbuffer;
    int* Sizebuffer;
    const char** Stringbuffer;
};
struct PoolMark {
    PoolPlace place, start;    // the tops, and where temporaries begin
};

PoolMark SaveMark();
void CommitMark(PoolMark* saved);
void ReleaseTemporaries();
void RestoreMark(const PoolMark& saved);
void ResetMarks();    // empties the pools and the temporary texts

double* RealbufferAlloc(long long n);
int* IntegerbufferAlloc(long long n);
int* SizebufferAlloc(long long n);
const char** StringbufferAlloc(long long n);
