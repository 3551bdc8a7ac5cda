#pragma once
#include <memory>
#include <string>
#include <vector>

// Libraries that the external functions of a model need.
struct CloseLibrary {
    void operator()(void* handle) const;
};
struct ModelLibraries {
    std::vector<std::string> dllPaths;
    std::vector<std::unique_ptr<void, CloseLibrary>> dllHandles;    // empty where loading failed
};

// Loads those of the current instance that are not loaded yet. A path that begins with "./" lies in the
// directory, if there is one.
void simLoadModelDlls(const std::string& dllDirectory = "");
void simFreeModelDlls();
