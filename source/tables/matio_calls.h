#pragma once
#include <matio.h>

// The functions of matio that are used here. It comes with some thirty other libraries, and to load them
// takes as long as the set-up of a model. So that is left to the first call: few runs have files for it.
namespace matio {

void* find(const char* name);

template <class Function> struct Call {
    const char* name;
    auto operator()(auto... arguments) const { return reinterpret_cast<Function*>(find(name))(arguments...); }
};

constexpr Call<decltype(Mat_LogInitFunc)> LogInitFunc{"Mat_LogInitFunc"};
constexpr Call<decltype(Mat_Open)> Open{"Mat_Open"};
constexpr Call<decltype(Mat_CreateVer)> CreateVer{"Mat_CreateVer"};
constexpr Call<decltype(Mat_GetVersion)> GetVersion{"Mat_GetVersion"};
constexpr Call<decltype(Mat_Close)> Close{"Mat_Close"};

constexpr Call<decltype(Mat_VarReadInfo)> VarReadInfo{"Mat_VarReadInfo"};
constexpr Call<decltype(Mat_VarGetStructField)> VarGetStructField{"Mat_VarGetStructField"};
constexpr Call<decltype(Mat_VarReadData)> VarReadData{"Mat_VarReadData"};
constexpr Call<decltype(Mat_VarCreate)> VarCreate{"Mat_VarCreate"};
constexpr Call<decltype(Mat_VarWrite)> VarWrite{"Mat_VarWrite"};
constexpr Call<decltype(Mat_VarDelete)> VarDelete{"Mat_VarDelete"};
constexpr Call<decltype(Mat_VarFree)> VarFree{"Mat_VarFree"};

}    // namespace matio
