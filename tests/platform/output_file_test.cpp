/*
 * Checks how output files get a new text: through a neighbour with the ending .part where
 * possible, otherwise in place, and not at all while another writer has them. Size limits, a
 * blocked neighbour and the close() defined here make single steps fail. The tests use relative
 * names and count directory entries, so they need a working directory of their own.
 */
#include "matrixfile/fixtures.h"
#include "platform/output_file.h"
#include <cerrno>
#include <filesystem>
#include <gtest/gtest.h>
#include <sched.h>
#include <sys/mount.h>
#include <sys/syscall.h>
#include <unistd.h>

namespace fs = std::filesystem;

// fputs may do no more than fill the buffer, so its success counts only together with that of
// closeWhole().
static bool replaceFile(const std::string& path, const std::string& text) {
    File file = openWhole(path);
    return file && std::fputs(text.c_str(), file.get()) >= 0 && closeWhole(path, file);
}

// Only closing it says that it has no room, as on a network drive.
static const char* fullFile = nullptr;
extern "C" int close(int file) {
    std::error_code ignored;
    // Has to be found out before closing, while /proc/self/fd still lists the descriptor. The
    // files are compared, not their names, so a mount of the file elsewhere is recognized too.
    const bool isFull =
        fullFile && fs::equivalent("/proc/self/fd/" + std::to_string(file), fullFile, ignored);
    const int result = int(syscall(SYS_close, file));
    if (!isFull) return result;
    errno = ENOSPC;
    return -1;
}

TEST(OutputFile, KeepsItsOldTextUntilTheNewOneIsWhole) {
    store("old", "old");
    store("named", "old");
    fs::permissions("old", fs::perms(0604));
    fs::create_symlink("old", "link");
    fs::create_hard_link("named", "name");
    store("old.part", "what a killed run has left");
    for (const char* path : {"old", "link", "named", "new"}) {
        const std::string before = content(path);
        {
            // The four bytes of "lost" exceed this limit, which ends with the block so that the
            // next replacement can succeed.
            const FileSizeLimit limit(2);
            EXPECT_FALSE(replaceFile(path, "lost"));
            EXPECT_EQ(errno, EFBIG);
        }
        EXPECT_EQ(content(path), before);
        EXPECT_TRUE(replaceFile(path, path));
        EXPECT_EQ(content(path), path);
    }
    // Writing through the link has changed its target, and the hard link still shares its file
    // with "named".
    EXPECT_EQ(content("old"), "link");
    EXPECT_EQ(content("name"), "named");
    EXPECT_TRUE(fs::is_symlink("link"));
    EXPECT_EQ(fs::status("old").permissions(), fs::perms(0604));
    // These are old, link, named, name and new; no .part file is left.
    EXPECT_EQ(std::distance(fs::directory_iterator("."), {}), 5);

    store("old.part", "what a killed run has left");
    // The unfinished file belongs beside the target of the link: old.part, not link.part.
    removeOutput(unfinishedFile("link"));
    EXPECT_FALSE(fs::exists("old.part"));
}

// Where no other file can stand beside it, as on a full disk.
TEST(OutputFile, TakesTheNextTextItself) {
    store("file", "first");
    // A directory of this name keeps the unfinished file from being created. Shorter texts after
    // longer ones then show that no old tail remains.
    fs::create_directory("file.part");
    for (const std::string text : {"old", "a longer one", "new", "", "last"}) {
        EXPECT_TRUE(replaceFile("file", text));
        EXPECT_EQ(content("file"), text);
    }
    for (const std::string text : {"text", "a longer one"}) {
        const FileSizeLimit limit(3);
        EXPECT_FALSE(replaceFile("file", text));
    }
    EXPECT_EQ(content("file"), "last");
}

// Containers mount single files, which no other file can replace.
TEST(OutputFile, TakesTheNextTextItselfWhereItIsMounted) {
    store("file", "old");
    store("place", "");
    // Runs in the child process of EXPECT_EXIT, so that its namespaces, its mount and fullFile
    // don't reach other tests.
    const auto replaceMounted = [] {
        if (unshare(CLONE_NEWUSER | CLONE_NEWNS) != 0 ||
            mount("file", "place", nullptr, MS_BIND, nullptr) != 0)
            return true;    // not everybody may
        if (!replaceFile("place", "new") || content("file") != "new" || fs::exists("place.part"))
            return false;

        // The new text stays until the file has it, and half a text doesn't look whole.
        fullFile = "file";
        return !replaceFile("place", "longer") && content("file") == "new" &&
               content("place.part") == "longer" && !replaceFile("place", "one") &&
               content("file") != "one" && content("place.part") == "one";
    };
    EXPECT_EXIT(std::exit(!replaceMounted()), testing::ExitedWithCode(0), "");
}

TEST(OutputFile, IsLeftToTheRunThatWritesIt) {
    fs::create_symlink("file", "link");
    File first = openAlone("link");
    std::fputs("first", first.get());
    std::fflush(first.get());
    EXPECT_FALSE(openAlone("file"));
    EXPECT_EQ(errno, EBUSY);
    EXPECT_FALSE(openWhole("link"));
    EXPECT_EQ(errno, EBUSY);
    EXPECT_FALSE(replaceFile("file", "second"));
    removeOutput("file");
    EXPECT_EQ(content("file"), "first");

    first.reset();
    EXPECT_FALSE(isWrittenElsewhere("file"));
    // Opening it has emptied the file. The temporary handle is closed at the end of the statement,
    // so the file can be removed afterwards.
    EXPECT_TRUE(openAlone("file"));
    EXPECT_EQ(content("file"), "");
    removeOutput("link");
    EXPECT_FALSE(fs::exists("file"));
    EXPECT_TRUE(fs::is_symlink("link"));
    const File all = openAlone("/dev/null");
    EXPECT_TRUE(openAlone("/dev/null"));
}

TEST(OutputFile, StaysWhereItIsOpen) {
    store("file", "old");
    const File reader(std::fopen("file", "r"));
    const std::string path = "/dev/fd/" + std::to_string(fileno(reader.get()));
    removeOutput(path);
    EXPECT_TRUE(replaceFile(path, "new"));
    EXPECT_EQ(content("file"), "new");
    // The reader was opened before the change, so it finds the 'n' only if the text went into this
    // very file and not into a new one.
    EXPECT_EQ(std::fgetc(reader.get()), 'n');
}

TEST(NamesAtAFile, AreHeldAsLongAsItIsOpen) {
    const auto open = [] { return File(std::fopen("file", "a+")); };
    File first = open(), second = open();
    // With true a name is held alone, with false it is shared: both files hold b, but second can
    // neither join in a nor have b alone.
    EXPECT_TRUE(holdName(first, "a", true) && holdName(first, "b", false));
    EXPECT_TRUE(holdName(second, "b", false) && holdName(second, "c", true));
    EXPECT_FALSE(holdName(second, "a", false) || holdName(second, "b", true));
    EXPECT_FALSE(holdAllNames(open()));
    first.reset();
    second.reset();
    EXPECT_TRUE(holdAllNames(open()));
}
