/*
 * Checks what happens to files around a run: which old outputs are deleted beforehand, and which
 * combinations of names are refused because one file would serve two purposes. The tests fill a
 * directory or an Options record, call removeStaleFiles or overwriteComplaint, and compare what
 * remains or what is said.
 */
#include "driver/run_files.h"
#include "matrixfile/fixtures.h"
#include <filesystem>
#include <gtest/gtest.h>
#include <sys/stat.h>

TEST(StaleFiles, AreFilesThatNobodyReads) {
    for (const char* path : {"in", "old", "eventlog.txt", "dsres.mat"}) store(path, "");
    ASSERT_EQ(mkfifo("pipe", 0666), 0);
    std::filesystem::create_symlink("pipe", "link");
    // "./in" is the input under another spelling and must survive. The pipe and the link to it
    // stay because they are no ordinary files, while eventlog.txt goes although no call names it.
    for (const char* output : {"./in", "old", "pipe", "link"}) removeStaleFiles({.files = {"in", output}});

    const std::pair<const char*, bool> files[] = {
        {"in", true},   {"old", false},          {"pipe", true},
        {"link", true}, {"eventlog.txt", false}, {"dsres.mat", true}};
    // symlink_status looks at the link itself instead of following it to the pipe.
    for (const auto& [path, stays] : files)
        EXPECT_EQ(std::filesystem::exists(std::filesystem::symlink_status(path)), stays) << path;
}

// A file that is written whole begins in another one beside it.
TEST(OverwriteComplaint, NamesWhatAnOutputBeginsIn) {
    const char* const isInput = "is an input of this call";
    const char* const isShared = "would hold two outputs";
    // An empty name means that no complaint is expected. By default the final states go to
    // dsfinal.txt and begin in dsfinal.txt.part, so the first case would overwrite its own input.
    // Once they are sent to "nolog", the log may have that name.
    const std::tuple<Options, const char*, const char*> calls[] = {
        {{.files = {"dsfinal.txt.part"}}, "dsfinal.txt.part", isInput},
        {{.action = Action::trim, .files = {"in.part", "in"}}, "in.part", isInput},
        {{.action = Action::linearize, .files = {"in.part", "in"}}, "in.part", isInput},
        {{.action = Action::linearize, .files = {"dsfinal.txt.part"}}, "", ""},
        {{.files = {"in.part", "in"}}, "", ""},
        {{.files = {"dslog.txt.part"}}, "", ""},
        {{.files = {"eventlog.txt.part"}}, "", ""},
        {{.logFile = "./dsfinal.txt.part"}, "./dsfinal.txt.part", isShared},
        {{.action = Action::writeInput, .logFile = "dsin.txt.part"}, "dsin.txt.part", isShared},
        {{.logFile = "dsfinal.txt.part", .finalStatesFile = "nolog"}, "", ""},
        {{.logFile = "", .finalStatesFile = "/dev/null"}, "", ""}};
    for (const auto& [options, file, reason] : calls) {
        const std::string complaint = overwriteComplaint(options);
        EXPECT_EQ(complaint.empty(), !*file) << complaint;
        // For the cases without complaint both searches are for an empty text, which is found
        // everywhere, so only the check above decides.
        EXPECT_NE(complaint.find(file), std::string::npos) << complaint;
        EXPECT_NE(complaint.find(reason), std::string::npos) << complaint;
    }
}

TEST(StaleFiles, AreUnfinishedStatesUnlessTheyMayBeTheOnlyOnes) {
    // The unfinished file stays if it is itself the input, or if the input is dsfinal.txt, even
    // when the new states go elsewhere. Without an input it is removed.
    const std::pair<Options, bool> calls[] = {
        {{.action = Action::linearize, .files = {"dsfinal.txt.part"}}, true},
        {{.files = {"dsfinal.txt"}}, true},
        {{.files = {"dsfinal.txt"}, .finalStatesFile = "other"}, true},
        {{}, false}};
    for (const auto& [options, stays] : calls) {
        store("dsfinal.txt.part", "");
        removeStaleFiles(options);
        EXPECT_EQ(std::filesystem::exists("dsfinal.txt.part"), stays)
            << testing::PrintToString(options.files);
    }
}
