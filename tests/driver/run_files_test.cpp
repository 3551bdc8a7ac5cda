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

// A file that is written whole begins in another one beside it.
TEST(StaleFiles, AreUnfinishedStatesThatNobodyReads) {
    const Options options{.action = Action::linearize, .files = {"dsfinal.txt.part"}};
    store("dsfinal.txt.part", "");
    removeStaleFiles(options);
    EXPECT_TRUE(std::filesystem::exists("dsfinal.txt.part"));
    EXPECT_EQ(overwriteComplaint(options), "");
    EXPECT_NE(overwriteComplaint({.files = options.files}), "");
    EXPECT_NE(overwriteComplaint({.action = Action::trim, .files = {"dsfinal.txt.part", "dsfinal.txt"}}), "");
    removeStaleFiles({});
    EXPECT_FALSE(std::filesystem::exists("dsfinal.txt.part"));
}
