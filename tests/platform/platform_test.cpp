/*
 * Checks the clocks, the path of the running program and the comparison of files, which has to see
 * through links and detours and also to work for names where no file exists yet.
 */
#include "platform/clocks.h"
#include "platform/paths.h"
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <thread>

namespace {

TEST(Platform, Clocks) {
    using namespace std::chrono_literals;
    const double cpu = cpuMilliseconds(), start = monotonicMilliseconds();
    std::this_thread::sleep_for(50ms);
    const double slept = monotonicMilliseconds() - start;
    EXPECT_GE(slept, 50);
    EXPECT_LT(cpuMilliseconds() - cpu, 25);
    const double busy = cpuMilliseconds();
    // Waits for processor time. One thread can't use more of it than time passes, so the other
    // clock must advance by at least 10 ms as well.
    while (cpuMilliseconds() < busy + 10) {
    }
    EXPECT_GE(monotonicMilliseconds() - start, slept + 10);
}

TEST(Platform, ExecutableLiesWhereItSays) {
    EXPECT_EQ(std::filesystem::path(executablePath()).filename(), "platform_tests");
    EXPECT_TRUE(std::filesystem::is_regular_file(executablePath()));
}

TEST(Platform, SameFile) {
    // Both files have the same text, so a comparison of contents would wrongly take b for a.
    std::ofstream("a") << "a";
    std::ofstream("b") << "a";
    std::filesystem::create_symlink("a", "link");
    std::filesystem::create_hard_link("a", "hard");
    std::filesystem::create_directory("folder");
    struct Case {
        const char *first, *second;
        bool same;
    };
    const Case cases[] = {
        {"a", "folder/../a", true},
        {"a", "link", true},
        {"a", "hard", true},
        {"a", "b", false},
        {"new", "./folder/../new", true},
        {"new", "a", false},
        {"new", "other", false},
        {"", "", true},
        {"", "a", false},
    };
    for (const Case& c : cases) EXPECT_EQ(sameFile(c.first, c.second), c.same) << c.first << ' ' << c.second;
}

}    // namespace
