#include "platform/output_file.h"
#include "platform/descriptor.h"
#include "platform/file_position.h"
#include <cerrno>
#include <fcntl.h>
#include <filesystem>
#include <sys/mman.h>
#include <sys/stat.h>
#include <sys/xattr.h>
#include <unistd.h>
#include <utility>

namespace fs = std::filesystem;

// Locks

// Far behind the end: some file systems keep readers from what is locked.
static const off_t behindTheEnd = off_t(1) << 62;

// F_WRLCK for who writes the file. F_RDLCK for who only keeps writers off, which needs no right to write.
static bool tryToLock(int file, short kind, off_t start = behindTheEnd, off_t length = 1) {
    struct flock lock {};
    lock.l_type = kind;
    lock.l_start = start;
    lock.l_len = length;
    return fcntl(file, F_OFD_SETLK, &lock) == 0 || (errno != EAGAIN && errno != EACCES);
}
static bool lock(int file, short kind, off_t start = behindTheEnd, off_t length = 1) {
    // A run that was killed may need a moment to end.
    for (int i = 0; i < 20; i++) {
        if (tryToLock(file, kind, start, length)) return true;
        usleep(10'000);
    }
    errno = EBUSY;
    return false;
}

// "/dev/stdout" or "/dev/fd/5": a file that somebody has open, and must find again under its name.
static bool isDescriptor(const std::string& name) {
    std::error_code error;
    for (fs::path path = fs::absolute(name, error); !error;
         path = path.parent_path() / fs::read_symlink(path, error))
        if (fs::canonical(path.parent_path(), error).string().starts_with("/proc/")) return true;
    return false;
}

// An old file, behind all links.
static fs::path regularFile(const std::string& path) {
    std::error_code error;
    const fs::path file = fs::canonical(path, error);
    return fs::is_regular_file(file, error) && !isDescriptor(path) ? file : "";
}
static File openOld(const fs::path& file) {
    return File(file.empty() ? nullptr : std::fopen(file.c_str(), "re"));
}

bool holdName(const File& file, const std::string& name, bool alone) {
    const off_t place = off_t(std::hash<std::string>()(name) % behindTheEnd);
    return lock(fileno(file.get()), alone ? F_WRLCK : F_RDLCK, behindTheEnd + place);
}
bool holdAllNames(const File& file) { return lock(fileno(file.get()), F_RDLCK, behindTheEnd, 0); }

bool isWrittenElsewhere(const std::string& path) {
    const File file = openOld(regularFile(path));
    return file && !lock(fileno(file.get()), F_RDLCK);
}
std::string busyText(const std::string& path) {
    return "File \"" + path + "\" is being written by another run.";
}

void removeOutput(const std::string& path) {
    const fs::path old = regularFile(path);
    const File file = openOld(old);
    std::error_code ignored;
    if (!file || tryToLock(fileno(file.get()), F_RDLCK)) fs::remove(old, ignored);
}

// Files that grow

static bool isAt(const std::string& path, const struct stat& file) {
    struct stat there;
    return stat(path.c_str(), &there) == 0 && there.st_dev == file.st_dev && there.st_ino == file.st_ino;
}

// With the text that it has.
static File openLocked(const std::string& path) {
    // Another run may remove or replace the file until we have its lock.
    for (int attempt = 0;; attempt++) {
        const int descriptor = open(path.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0666);
        File file(descriptor < 0 ? nullptr : fdopen(descriptor, "w"));
        struct stat status;
        if (!file || fstat(descriptor, &status) != 0) return {};
        if (!S_ISREG(status.st_mode)) return file;
        if (!lock(descriptor, F_WRLCK)) return {};
        if (attempt == 10 || isAt(path, status)) return file;
    }
}

File openAlone(const std::string& path) {
    File file = openLocked(path);
    const bool isEmpty = file && (!markDescriptor(fileno(file.get())).length || cutFileAt(file.get(), 0));
    return isEmpty ? std::move(file) : File();
}

// Files that are written whole

// Some file systems say only when a file is closed that they have no room for it.
static bool isStored(std::FILE* file) { return close(dup(fileno(file))) == 0; }

static bool mayReplace(const std::string& path) {
    if (isWrittenElsewhere(path)) {
        errno = EBUSY;
        return false;
    }
    if (access(path.c_str(), W_OK) == 0) return true;
    std::error_code error;
    return errno == ENOENT && access(fs::absolute(path, error).parent_path().c_str(), W_OK) == 0;
}

// Whether the new file has room for as much, and nobody can tell one from the other but for their texts.
static bool isSubstitute(int old, int fresh) {
    struct stat a, b;
    if (fstat(old, &a) != 0 || fstat(fresh, &b) != 0 || a.st_nlink != 1 || a.st_uid != b.st_uid ||
        a.st_gid != b.st_gid || fgetxattr(old, "system.posix_acl_access", nullptr, 0) > 0 ||
        fchmod(fresh, a.st_mode & 07777) != 0)
        return false;
    errno = a.st_size ? posix_fallocate(fresh, 0, a.st_size) : 0;
    return errno == 0;
}

// One name in all runs.
static const std::string ending = ".part";
std::string unfinishedFile(const std::string& path) {
    std::error_code error;
    const bool isNew = fs::symlink_status(path, error).type() == fs::file_type::not_found;
    const fs::path target = isNew ? fs::absolute(path, error) : regularFile(path);
    return target.empty() ? "" : target.string() + ending;
}

static File openBeside(const std::string& path) {
    const File old = openOld(regularFile(path));
    std::error_code error;
    const std::string name = old || !fs::exists(path, error) ? unfinishedFile(path) : "";
    errno = 0;
    File fresh = name.empty() ? File() : openAlone(name);
    if (fresh) fresh.get_deleter().temporary = name;
    return fresh && old && !isSubstitute(fileno(old.get()), fileno(fresh.get())) ? File() : std::move(fresh);
}

File openWhole(const std::string& path, bool isPrecious) {
    if (!mayReplace(path)) return {};
    File fresh = openBeside(path);
    if (fresh || (isPrecious && (errno == ENOSPC || errno == EDQUOT))) return fresh;
    return File(fdopen(memfd_create("text", MFD_CLOEXEC), "w+"));
}

// Over the old text, which is lost only when the new one has its room. Where the first byte is no text nobody
// takes half a text for a whole one.
static bool writeOver(std::FILE* file, const std::string& path, std::string_view text) {
    const long old = markDescriptor(fileno(file)).length, size = long(text.size());
    if (old == 0) return writeDescriptor(fileno(file), text.data(), size) && isStored(file);
    if (size == 0) return cutFileAt(file, 0);

    const File reader(std::fopen(path.c_str(), "re"));
    const char first = reader ? char(std::fgetc(reader.get())) : '\xff';
    const auto put = [&](long place, std::string_view part) {
        return writeAt(file, place, part.data(), part.size());
    };
    const auto reserve = [&] {
        return (errno = posix_fallocate(fileno(file), old, size - old)) == 0 && isStored(file);
    };
    if (put(0, "\xff") && (size <= old || reserve()) && put(size - 1, "\xff"))
        return put(1, text.substr(1)) && cutFileAt(file, size) && isStored(file) &&
               put(0, text.substr(0, 1)) && isStored(file);

    const int failure = errno;
    cutFileAt(file, old);
    put(0, {&first, 1});
    errno = failure;
    return false;
}

static bool moveText(const File& stream, const std::string& path) {
    if (!stream) return false;
    std::string text(markDescriptor(fileno(stream.get())).length, '\0');
    std::rewind(stream.get());
    if (std::fread(text.data(), 1, text.size(), stream.get()) != text.size()) return false;
    const File file = openLocked(path);
    return file && writeOver(file.get(), path, text);
}

static bool takePlace(const std::string& fresh, const std::string& target) {
    const File old = openOld(target);
    return (!old || lock(fileno(old.get()), F_RDLCK)) && std::rename(fresh.c_str(), target.c_str()) == 0;
}

bool closeWhole(const std::string& path, File& stream) {
    if (std::fflush(stream.get()) != 0 || !cutFileAt(stream.get(), std::ftell(stream.get()))) return false;
    if (stream.get_deleter().temporary.empty()) return moveText(stream, path);
    if (!isStored(stream.get())) return false;
    const std::string fresh = std::exchange(stream.get_deleter().temporary, "");
    if (takePlace(fresh, fresh.substr(0, fresh.size() - ending.size()))) return true;
    // A mounted file, for example, stays where it is and takes the text. Until it has all of it, only the new
    // file is sure to be whole.
    if (!moveText(File(std::fopen(fresh.c_str(), "re")), path)) return false;
    std::remove(fresh.c_str());
    return true;
}
