/*
 * Checks the library's file functions on the real file system: kinds of files, copying, renaming,
 * removing, listing and path names, with the exact texts of their errors. The tests create what
 * they need under relative names and count what is left, so each needs an empty working directory
 * to begin with. Within a test the steps build on each other, so their order matters.
 */
#include "library/directory_listing.h"
#include "library/files.h"
#include "matrixfile/fixtures.h"
#include "tables/table_values.h"
#include <filesystem>
#include <set>

namespace {

TEST(Files, Types) {
    ModelicaInternal_mkdir("folder");
    store("file", "");
    // The types are 1 for nothing there, 2 for a regular file, 3 for a directory and 4 for others
    // such as a device. A slash at the end doesn't matter: "file/" is still 2, although the
    // system's own stat refuses such a path.
    const struct {
        const char* name;
        int type;
    } cases[] = {{"none", 1},    {"file", 2},      {"file/", 2}, {"folder", 3},
                 {"folder/", 3}, {"/dev/null", 4}, {"", 1}};
    for (const auto& c : cases) EXPECT_EQ(ModelicaInternal_stat(c.name), c.type) << c.name;
}

TEST(Files, CopyRenameRemove) {
    // The zero byte and both line end characters would show a copy made as text; the length 4
    // keeps the zero byte from ending the string. With 100 004 bytes the file is also longer than
    // the size limit used below.
    const std::string bytes = std::string("a\0\r\n", 4) + std::string(100'000, 'x');
    store("a", bytes);
    store("b", "b");
    ModelicaInternal_mkdir("folder");
    ModelicaInternal_copyFile("a", "folder/a");
    EXPECT_EQ(content("folder/a"), bytes);
    ModelicaInternal_rename("folder/a", "c");
    EXPECT_EQ(content("c"), bytes);
    // The rename has moved the file out of the folder and not copied it.
    EXPECT_EQ(ModelicaInternal_getNumberOfFiles("folder"), 0);

    const struct {
        void (*action)();
        const char* error;
    } cases[] = {
        {[] { ModelicaInternal_copyFile("a", "b"); },
         "\"a\" cannot be copied\nbecause the target \"b\" exists"},
        {[] { ModelicaInternal_copyFile("x", "y"); }, "\"x\" cannot be copied\nbecause it does not exist"},
        {[] { ModelicaInternal_copyFile("folder", "y"); },
         "\"folder\" cannot be copied\nbecause it is a directory"},
        {[] { ModelicaInternal_copyFile("/dev/null", "y"); },
         "\"/dev/null\" cannot be copied\nbecause it is not a regular file"},
        {[] { ModelicaInternal_copyFile("a", "x/y"); },
         "\"a\" cannot be copied to \"x/y\":\nNo such file or directory"},
        {[] { ModelicaInternal_rename("a", "b"); }, "renaming \"a\" to \"b\" failed:\nFile exists"},
        {[] { ModelicaInternal_mkdir("b"); }, "Not possible to create new directory\n\"b\":\nFile exists"},
        {[] { ModelicaInternal_rmdir("x"); },
         "Not possible to remove directory\n\"x\":\nNo such file or directory"},
        {[] { ModelicaInternal_removeFile("folder"); },
         "Not possible to remove file \"folder\":\nIs a directory"},
    };
    for (const auto& c : cases) EXPECT_EQ(errorOf(c.action), c.error);
    // The refused calls must have left the source and the existing target as they were.
    EXPECT_EQ(content("a"), bytes);
    EXPECT_EQ(content("b"), "b");

    {
        // Lets the copy of 100 004 bytes fail part of the way. The block ends the limit before the
        // next steps.
        const FileSizeLimit limit(70'000);
        EXPECT_EQ(errorOf([] { ModelicaInternal_copyFile("a", "cut"); }),
                  "\"a\" cannot be copied to \"cut\":\nFile too large");
    }
    // A copy that failed must not leave its first part behind.
    EXPECT_EQ(ModelicaInternal_stat("cut"), 1);
    ModelicaInternal_removeFile("b");
    ModelicaInternal_rmdir("folder");
    // What remains is a and c.
    EXPECT_EQ(ModelicaInternal_getNumberOfFiles("."), 2);
}

TEST(Files, Listing) {
    ModelicaInternal_mkdir("d");
    for (const char* name : {"d/one", "d/two", "d/.three"}) store(name, "");
    const StringArray names = ModelicaInternal_readDirectoryNames("d", 3);
    // Compared as a set, since a directory has no fixed order of names. Names that begin with a
    // dot belong to the list, but "." and ".." don't.
    EXPECT_EQ(std::set<std::string>(names.data, names.data + 3),
              (std::set<std::string>{"one", "two", ".three"}));
    // The number asked for has to match exactly: with three files, 2 is refused as well as 4.
    EXPECT_EQ(errorOf([] { ModelicaInternal_readDirectoryNames("d", 2); }),
              "Not possible to get file names of \"d\":\n"
              "More files in this directory as reported by nFiles (= 2)");
    EXPECT_EQ(errorOf([] { ModelicaInternal_readDirectoryNames("d", 4); }),
              "Not possible to get file names of \"d\":\n"
              "Less files (= 3) found as defined by argument nNames (= 4)");
    EXPECT_EQ(errorOf([] { ModelicaInternal_readDirectoryNames("d/one", 1); }),
              "1: Not possible to get file names of \"d/one\":\nNot a directory");
    EXPECT_EQ(errorOf([] { ModelicaInternal_getNumberOfFiles("x"); }),
              "Not possible to get number of files in \"x\":\nNo such file or directory");
}

TEST(Files, ListingIsReadAgainFromAnyPlace) {
    ModelicaInternal_mkdir("d");
    store("d/one", "");
    auto handle = dirOpen("d");
    std::vector<std::string> names;
    while (const dirent* entry = dirRead(handle.get())) names.push_back(entry->d_name);
    EXPECT_EQ(names.size(), 3u);    // with "." and ".."
    // The position behind the last entry is given as -1, and reading there yields null.
    EXPECT_EQ(dirTell(handle.get()), -1);
    EXPECT_EQ(dirRead(handle.get()), nullptr);
    // Positions count entries from 0, so 2 leads to the third name.
    dirSeek(handle.get(), 2);
    EXPECT_EQ(dirTell(handle.get()), 2);
    EXPECT_EQ(dirRead(handle.get())->d_name, names[2]);
    dirRewind(handle.get());
    EXPECT_EQ(dirRead(handle.get())->d_name, names[0]);
    // Negative positions are refused, except for the -1 that dirTell gives at the end; seeking
    // there brings back the end of the listing.
    dirSeek(handle.get(), -2);
    EXPECT_EQ(errno, EINVAL);
    dirSeek(handle.get(), -1);
    EXPECT_EQ(dirRead(handle.get()), nullptr);
    EXPECT_EQ(dirClose(std::move(handle)), 0);
    // Closing nothing and opening an empty name must fail with a defined errno. Each check of
    // errno follows its call directly, before another call can change it.
    EXPECT_EQ(dirClose(nullptr), -1);
    EXPECT_EQ(errno, EFAULT);
    EXPECT_EQ(dirOpen(""), nullptr);
    EXPECT_EQ(errno, ENOTDIR);
}

TEST(Files, Paths) {
    const std::string home = ModelicaInternal_getcwd();
    ModelicaInternal_mkdir("d");
    // A link to the root directory, so that the path through it below comes out as /tmp if links
    // are followed.
    std::filesystem::create_directory_symlink("/", "root");
    ModelicaInternal_chdir("d");
    EXPECT_EQ(ModelicaInternal_getcwd(), home + "/d");
    EXPECT_EQ(ModelicaInternal_fullPathName(""), home + "/d");
    // The parts "." and ".." are resolved even though the path leads to something that doesn't
    // exist.
    EXPECT_EQ(ModelicaInternal_fullPathName("../new/./file"), home + "/new/file");
    EXPECT_STREQ(ModelicaInternal_fullPathName("../root/tmp"), "/tmp");
    EXPECT_EQ(errorOf([] { ModelicaInternal_chdir("x"); }),
              "Not possible to change current working directory to\n\"x\":\nNo such file or directory");

    const std::string temporary = ModelicaInternal_temporaryFileName();
    // The name is just proposed and no file is created for it, yet the next call must propose
    // another one.
    EXPECT_EQ(ModelicaInternal_stat(temporary.c_str()), 1);
    EXPECT_NE(ModelicaInternal_temporaryFileName(), temporary);
    store(temporary, "");
    EXPECT_EQ(ModelicaInternal_stat(temporary.c_str()), 2);
    ModelicaInternal_removeFile(temporary.c_str());
}

}    // namespace
