/*
 * Checks that the libraries of a model are loaded from a given directory, share one handle when
 * named twice, give null without a message when absent, and are released again.
 */
#include "driver/model_libraries.h"
#include "models/models.h"
#include "simulation/run_of_model.h"
#include <cmath>
#include <dlfcn.h>
#include <filesystem>
#include <gtest/gtest.h>

TEST(ModelLibraries, LieInTheirDirectory) {
    Dl_info library;
    // The cast picks one overload of erf; dladdr() then names the library file that holds it,
    // which serves as a real library to copy.
    ASSERT_TRUE(dladdr(reinterpret_cast<void*>(static_cast<double (*)(double)>(std::erf)), &library));
    std::filesystem::create_directory("libraries");
    std::filesystem::copy_file(library.dli_fname, "libraries/own.so");

    RunOfModel run(pendulumModel());
    auto& [dllPaths, dllHandles] = run.instance.libraries;
    dllPaths = {"./own.so", ".\\own.so", "./none.so"};
    simLoadModelDlls("libraries");
    ASSERT_EQ(dllHandles.size(), 3u);
    void* const handle = dllHandles[0].get();
    EXPECT_NE(handle, nullptr);
    EXPECT_EQ(dllHandles[1].get(), handle) << "loaded twice";
    EXPECT_EQ(dllHandles[2], nullptr);
    simLoadModelDlls();
    EXPECT_EQ(dllHandles[0].get(), handle);
    EXPECT_EQ(run.messages, "");

    // RTLD_NOLOAD asks for the library without loading it.
    const auto isLoaded = [] { return dlopen("libraries/own.so", RTLD_LAZY | RTLD_NOLOAD) != nullptr; };
    simFreeModelDlls();
    EXPECT_FALSE(isLoaded());
}
