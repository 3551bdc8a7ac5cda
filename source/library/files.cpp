/*
 * Carries out file operations for model code through POSIX calls and std::filesystem. Failures end
 * in ModelicaFormatError, and the code behind such a call relies on its not returning. Functions
 * that call the system directly take the reason from errno, so nothing may disturb errno before
 * reason() is called, while those on std::filesystem use an error_code. A listing takes two passes
 * over a directory: one counts the names, the other fills an array of that size.
 */
#include "library/files.h"
#include "library/directory_listing.h"
#include "library/temporary_text.h"
#include "matrixop/string_arrays.h"
#include "messages/text_format.h"
#include "platform/file.h"
#include <cerrno>
#include <filesystem>
#include <random>
#include <string_view>
#include <sys/stat.h>
#include <unistd.h>

namespace fs = std::filesystem;

static const char* reason() { return std::strerror(errno); }

// Types

FileType fileTypeOf(const char* name) {
    std::error_code error;
    fs::file_status status = fs::status(name, error);
    const std::string_view path = name;
    // With a slash at the end a regular file is not found, so "data.txt/" is looked up again as
    // "data.txt". One slash is taken off, and the root "/" keeps its own.
    if (!fs::exists(status) && path.size() > 1 && path.ends_with('/'))
        status = fs::status(path.substr(0, path.size() - 1), error);
    if (!fs::exists(status)) return FileType::none;
    if (fs::is_regular_file(status)) return FileType::regular;
    return fs::is_directory(status) ? FileType::directory : FileType::other;
}
int ModelicaInternal_stat(const char* name) { return int(fileTypeOf(name)); }

// Changes

void ModelicaInternal_mkdir(const char* directory) {
    if (mkdir(directory, 0777) != 0)
        ModelicaFormatError("Not possible to create new directory\n\"%s\":\n%s", directory, reason());
}
void ModelicaInternal_rmdir(const char* directory) {
    if (rmdir(directory) != 0)
        ModelicaFormatError("Not possible to remove directory\n\"%s\":\n%s", directory, reason());
}
void ModelicaInternal_removeFile(const char* file) {
    if (unlink(file) != 0) ModelicaFormatError("Not possible to remove file \"%s\":\n%s", file, reason());
}

void ModelicaInternal_rename(const char* oldName, const char* newName) {
    const bool taken = fileTypeOf(newName) != FileType::none;
    // On POSIX rename() replaces a file that exists, so the target is checked first. No system
    // call has failed then, and errno is set by hand to give reason() its text.
    if (taken) errno = EEXIST;
    if (taken || std::rename(oldName, newName) != 0)
        ModelicaFormatError("renaming \"%s\" to \"%s\" failed:\n%s", oldName, newName, reason());
}

static const char* whyNotCopied(FileType type) {
    switch (type) {
    case FileType::none: return "it does not exist";
    case FileType::directory: return "it is a directory";
    case FileType::other: return "it is not a regular file";
    case FileType::regular: break;
    }
    return nullptr;
}
static bool copyBytes(std::FILE* from, File to) {
    char bytes[1 << 16];
    // A short count still has bytes to write. Zero ends the loop at the end of the file as well as
    // on a failure, and ferror tells the two apart.
    while (const size_t n = std::fread(bytes, 1, sizeof bytes, from))
        if (std::fwrite(bytes, 1, n, to.get()) < n) return false;
    // Buffered bytes may be written as late as fclose, so its result counts too. release() keeps
    // File from closing the stream a second time.
    return !std::ferror(from) && std::fclose(to.release()) == 0;
}
void ModelicaInternal_copyFile(const char* oldName, const char* newName) {
    if (const char* why = whyNotCopied(fileTypeOf(oldName)))
        ModelicaFormatError("\"%s\" cannot be copied\nbecause %s", oldName, why);
    if (fileTypeOf(newName) != FileType::none)
        ModelicaFormatError("\"%s\" cannot be copied\nbecause the target \"%s\" exists", oldName, newName);

    const File from(std::fopen(oldName, "rb"));
    if (!from) ModelicaFormatError("\"%s\" cannot be copied:\n%s", oldName, reason());
    // The x makes fopen fail if the target has appeared since the check above. So created is true
    // just for a file made by this call, and the unlink below does not hit another's.
    File to(std::fopen(newName, "wbx"));
    const bool created = bool(to);
    if (created && copyBytes(from.get(), std::move(to))) return;
    // Kept as a copy, because unlink may change errno.
    const std::string why = reason();
    if (created) unlink(newName);    // a part of the file is worse than none
    ModelicaFormatError("\"%s\" cannot be copied to \"%s\":\n%s", oldName, newName, why.c_str());
}

// Listings

static const char* nextName(DirHandle* handle) {
    while (const dirent* entry = dirRead(handle)) {
        const std::string_view name = entry->d_name;
        if (name != "." && name != "..") return entry->d_name;
    }
    return nullptr;
}

int ModelicaInternal_getNumberOfFiles(const char* directory) {
    const auto handle = dirOpen(directory);
    int files = 0;
    while (handle && nextName(handle.get())) files++;
    // A null from nextName means the end or a failure, and a nonzero errno is taken as failure. No
    // other call may come between the loop and this test.
    if (!handle || errno)
        ModelicaFormatError("Not possible to get number of files in \"%s\":\n%s", directory, reason());
    return files;
}

void ModelicaInternal_readDirectory(const char* directory, int nFiles, const char** names) {
    auto handle = dirOpen(directory);
    if (!handle) ModelicaFormatError("1: Not possible to get file names of \"%s\":\n%s", directory, reason());
    const auto fail = [&](const std::string& why) {
        ModelicaFormatError("Not possible to get file names of \"%s\":\n%s", directory, why.c_str());
    };
    int found = 0;
    while (const char* name = nextName(handle.get())) {
        // Tested before the write: with nFiles = 3 a fourth name is an error and names[3] is not
        // touched. Too few names are an error below, so a directory whose count has changed since
        // it was taken is reported.
        if (found >= nFiles)
            fail(clocSprintf("More files in this directory as reported by nFiles (= %i)", nFiles));
        names[found] = temporaryTextOrNull(name);
        if (!names[found++]) fail("Not enough storage");
    }
    if (errno) fail(reason());
    if (found < nFiles)
        fail(clocSprintf("Less files (= %d) found as defined by argument nNames (= %d)", found, nFiles));
    if (dirClose(std::move(handle)) != 0) fail(reason());
}
StringArray ModelicaInternal_readDirectoryNames(const char* directory, int nFiles) {
    const StringArray names = StringFillAllocate("", {nFiles});
    ModelicaInternal_readDirectory(directory, nFiles, names.data);
    return names;
}

// Paths

const char* ModelicaInternal_fullPathName(const char* name) {
    const fs::path path = *name ? name : ".";
    std::error_code error;
    fs::path whole = fs::canonical(path, error);
    // canonical() needs a path that exists. For a file to come the path is made absolute and
    // tidied by its text alone, so "out/../new.txt" in /work gives "/work/new.txt". This call also
    // resets error, which the test below reads.
    if (error == std::errc::no_such_file_or_directory) whole = fs::absolute(path, error).lexically_normal();
    if (error)
        ModelicaFormatError("Not possible to construct full path name of \"%s\"\n%s", name,
                            error.message().c_str());
    return temporaryText(whole);
}

// Nobody can foresee the name and put something in its place.
const char* ModelicaInternal_temporaryFileName() {
    std::error_code error;
    const fs::path folder = fs::temp_directory_path(error);
    if (error) ModelicaFormatError("Not possible to get temporary filename\n%s", error.message().c_str());
    std::random_device random;
    // Two draws of 32 bits give 16 hexadecimal digits. No file is created here.
    return temporaryText(folder / clocSprintf("qarvion.%08x%08x", random(), random()));
}

void ModelicaInternal_chdir(const char* directory) {
    if (chdir(directory) != 0)
        ModelicaFormatError("Not possible to change current working directory to\n\"%s\":\n%s", directory,
                            reason());
}
const char* ModelicaInternal_getcwd() {
    std::error_code error;
    const fs::path folder = fs::current_path(error);
    if (error)
        ModelicaFormatError("Not possible to get current working directory:\n%s", error.message().c_str());
    return temporaryText(folder);
}
