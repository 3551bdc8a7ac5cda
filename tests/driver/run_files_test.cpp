#include "driver/run_files.h"
#include "matrixfile/fixtures.h"
#include <filesystem>
#include <gtest/gtest.h>
#include <sys/stat.h>

TEST(StaleFiles, AreFilesThatNobodyReads) {
    for (const char* path : {"in", "old", "eventlog.txt", "dsres.mat"}) store(path, "");
    ASSERT_EQ(mkfifo("pipe", 0666), 0);
    std::filesystem::create_symlink("pipe", "link");
    for (const char* output : {"./in", "old", "pipe", "link"}) removeStaleFiles({.files = {"in", output}});

    const std::pair<const char*, bool> files[] = {
        {"in", true},   {"old", false},          {"pipe", true},
        {"link", true}, {"eventlog.txt", false}, {"dsres.mat", true}};
    for (const auto& [path, stays] : files)
        EXPECT_EQ(std::filesystem::exists(std::filesystem::symlink_status(path)), stays) << path;
}
