#include "matrixfile/fixtures.h"
#include "platform/output_file.h"
#include <cerrno>
#include <filesystem>
#include <gtest/gtest.h>
#include <sys/stat.h>

namespace fs = std::filesystem;

static bool replace(const std::string& path, const std::string& text, bool isWhole) {
    std::unique_ptr<FileBeside> beside;
    const File file = openBeside(path, beside);
    if (!file || !beside) return false;
    std::fputs(text.c_str(), file.get());
    return !isWhole || takePlace(*beside, file.get());
}

TEST(OutputFile, KeepsItsOldTextUntilTheNewOneIsWhole) {
    store("old", "old");
    store("named", "old");
    fs::permissions("old", fs::perms(0604));
    fs::create_symlink("old", "link");
    fs::create_hard_link("named", "name");
    for (const char* path : {"old", "link", "named", "new"}) {
        const std::string before = content(path);
        EXPECT_TRUE(replace(path, "lost", false));
        EXPECT_EQ(content(path), before);
        EXPECT_TRUE(replace(path, path, true));
        EXPECT_EQ(content(path), path);
    }
    EXPECT_EQ(content("old"), "link");
    EXPECT_EQ(content("name"), "named");
    EXPECT_TRUE(fs::is_symlink("link"));
    EXPECT_EQ(fs::status("old").permissions(), fs::perms(0604));
    EXPECT_EQ(std::distance(fs::directory_iterator("."), {}), 5);
}

TEST(OutputFile, IsLeftToTheRunThatWritesIt) {
    fs::create_symlink("file", "link");
    File first = openAlone("link");
    std::fputs("first", first.get());
    std::fflush(first.get());
    EXPECT_FALSE(openAlone("file"));
    EXPECT_EQ(errno, EBUSY);
    EXPECT_TRUE(isWrittenElsewhere("link"));
    EXPECT_FALSE(replace("file", "second", true));
    removeOutput("file");
    EXPECT_EQ(content("file"), "first");

    first.reset();
    EXPECT_FALSE(isWrittenElsewhere("file"));
    EXPECT_TRUE(openAlone("file"));
    EXPECT_EQ(content("file"), "");
    removeOutput("link");
    EXPECT_FALSE(fs::exists("file"));
    EXPECT_TRUE(fs::is_symlink("link"));
    const File all = openAlone("/dev/null");
    EXPECT_TRUE(openAlone("/dev/null"));
}
