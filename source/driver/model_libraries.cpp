#include "driver/model_libraries.h"
#include "instance/sim_instance.h"
#include <dlfcn.h>

void CloseLibrary::operator()(void* handle) const { dlclose(handle); }

// Models name their libraries in the manner of any system.
static std::string locate(const std::string& path, const std::string& dllDirectory) {
    const bool besideModel = path.starts_with("./") || path.starts_with(".\\");
    return besideModel && !dllDirectory.empty() ? dllDirectory + '/' + path.substr(2) : path;
}

void simLoadModelDlls(const std::string& dllDirectory) {
    auto& [dllPaths, dllHandles] = simInstance().libraries;
    dllHandles.resize(dllPaths.size());
    for (size_t i = 0; i < dllPaths.size(); i++)
        if (!dllHandles[i])
            dllHandles[i].reset(dlopen(locate(dllPaths[i], dllDirectory).c_str(), RTLD_LAZY | RTLD_GLOBAL));
}

void simFreeModelDlls() { simInstance().libraries.dllHandles.clear(); }
