#include "dsmodel/model_error.h"
#include <dlfcn.h>
#include <matio.h>

// The functions of matio that are used here. It comes with some thirty other libraries, and to load them
// takes as long as the set-up of a model. So that is left to the first call: few runs have files for it.

static void* find(const char* name) {
    static void* const matio = dlopen(MATIO_NAME, RTLD_LAZY);
    if (!matio) modelError("Not possible to load " MATIO_NAME ", which files of MATLAB need.\n");
    return dlsym(matio, name);
}
template <class Function, class... Arguments>
static auto call(Function*, const char* name, Arguments... arguments) {
    return reinterpret_cast<Function*>(find(name))(arguments...);
}

int Mat_LogInitFunc(const char* program, void (*log)(int, char*)) {
    return call(Mat_LogInitFunc, __func__, program, log);
}
mat_t* Mat_Open(const char* path, int mode) { return call(Mat_Open, __func__, path, mode); }
mat_t* Mat_CreateVer(const char* path, const char* header, mat_ft version) {
    return call(Mat_CreateVer, __func__, path, header, version);
}
mat_ft Mat_GetVersion(mat_t* file) { return call(Mat_GetVersion, __func__, file); }
int Mat_Close(mat_t* file) { return call(Mat_Close, __func__, file); }

matvar_t* Mat_VarReadInfo(mat_t* file, const char* name) {
    return call(Mat_VarReadInfo, __func__, file, name);
}
matvar_t* Mat_VarGetStructField(matvar_t* variable, void* name, int by, int index) {
    return call(Mat_VarGetStructField, __func__, variable, name, by, index);
}
int Mat_VarReadData(mat_t* file, matvar_t* variable, void* data, int* start, int* stride, int* edge) {
    return call(Mat_VarReadData, __func__, file, variable, data, start, stride, edge);
}
matvar_t* Mat_VarCreate(const char* name, matio_classes kind, matio_types type, int rank, size_t* sizes,
                        void* data, int options) {
    return call(Mat_VarCreate, __func__, name, kind, type, rank, sizes, data, options);
}
int Mat_VarWrite(mat_t* file, matvar_t* variable, matio_compression compression) {
    return call(Mat_VarWrite, __func__, file, variable, compression);
}
int Mat_VarDelete(mat_t* file, const char* name) { return call(Mat_VarDelete, __func__, file, name); }
void Mat_VarFree(matvar_t* variable) { call(Mat_VarFree, __func__, variable); }
