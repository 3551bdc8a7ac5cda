#include "platform/output_file.h"
#include "platform/descriptor.h"
#include <cerrno>
#include <fcntl.h>
#include <filesystem>
#include <sys/stat.h>
#include <sys/xattr.h>
#include <unistd.h>

namespace fs = std::filesystem;

// Locks

static bool tryToLock(int file) {
    // A byte far behind the end: some file systems keep readers from what is locked.
    struct flock lock {};
    lock.l_type = F_WRLCK;
    lock.l_start = off_t(1) << 62;
    lock.l_len = 1;
    return fcntl(file, F_OFD_SETLK, &lock) == 0 || (errno != EAGAIN && errno != EACCES);
}
static bool lock(int file) {
    // A run that was killed may need a moment to end.
    for (int i = 0; i < 20; i++) {
        if (tryToLock(file)) return true;
        usleep(10'000);
    }
    errno = EBUSY;
    return false;
}

// An old file, behind all links.
static fs::path regularFile(const std::string& path) {
    std::error_code error;
    const fs::path file = fs::canonical(path, error);
    return fs::is_regular_file(file, error) ? file : "";
}
static File openOld(const fs::path& file) {
    return File(file.empty() ? nullptr : std::fopen(file.c_str(), "r+e"));
}

bool isWrittenElsewhere(const std::string& path) {
    const File file = openOld(regularFile(path));
    return file && !lock(fileno(file.get()));
}
std::string busyText(const std::string& path) {
    return "File \"" + path + "\" is being written by another run.";
}

void removeOutput(const std::string& path) {
    const fs::path old = regularFile(path);
    const File file = openOld(old);
    std::error_code ignored;
    if (!file || tryToLock(fileno(file.get()))) fs::remove(old, ignored);
}

// Files that grow

static bool isAt(const std::string& path, const struct stat& file) {
    struct stat there;
    return stat(path.c_str(), &there) == 0 && there.st_dev == file.st_dev && there.st_ino == file.st_ino;
}

File openAlone(const std::string& path) {
    // Another run may remove or replace the file until we have its lock.
    for (int attempt = 0;; attempt++) {
        const int descriptor = open(path.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0666);
        File file(descriptor < 0 ? nullptr : fdopen(descriptor, "w"));
        struct stat status;
        if (!file || fstat(descriptor, &status) != 0) return {};
        if (!S_ISREG(status.st_mode)) return file;
        if (!lock(descriptor)) return {};
        if (attempt < 10 && !isAt(path, status)) continue;
        if (ftruncate(descriptor, 0) != 0) return {};
        return file;
    }
}

// Files that are replaced

FileBeside::~FileBeside() { std::remove(path.c_str()); }

// Runs that end together write the same final states: they do not keep each other off.
static File openItself(const std::string& path) {
    if (!isWrittenElsewhere(path)) return File(std::fopen(path.c_str(), "we"));
    errno = EBUSY;
    return {};
}

File openBeside(const std::string& path, std::unique_ptr<FileBeside>& beside) {
    std::error_code error;
    const bool isNew = fs::symlink_status(path, error).type() == fs::file_type::not_found;
    const fs::path target = isNew ? fs::absolute(path, error) : regularFile(path);
    if (!isNew && !openOld(target)) return openItself(path);

    // Where a file can do without a name, a run that is killed leaves nothing.
    beside = std::make_unique<FileBeside>(target.string() + ".part" + std::to_string(getpid()), target);
    std::remove(beside->path.c_str());
    const int rights = isNew ? 0666 : 0600;
    int descriptor = open(target.parent_path().c_str(), O_RDWR | O_TMPFILE | O_CLOEXEC, rights);
    if (descriptor < 0)
        descriptor = open(beside->path.c_str(), O_RDWR | O_CREAT | O_EXCL | O_CLOEXEC, rights);
    if (descriptor >= 0) return File(fdopen(descriptor, "w"));
    beside.reset();
    return openItself(path);
}

// A file with other names, or of an owner that we cannot name, has no substitute.
static bool giveRights(int from, int to) {
    struct stat old, fresh;
    if (fstat(from, &old) != 0 || fstat(to, &fresh) != 0 || old.st_nlink != 1) return false;
    const bool isOwned = old.st_uid == fresh.st_uid && old.st_gid == fresh.st_gid;
    if (!isOwned && fchown(to, old.st_uid, old.st_gid) != 0) return false;
    if (fchmod(to, old.st_mode & 07777) != 0) return false;

    const char* const list = "system.posix_acl_access";
    char rights[65'536];
    const ssize_t size = fgetxattr(from, list, rights, sizeof rights);
    const int failed = size > 0 ? fsetxattr(to, list, rights, size, 0) : fremovexattr(to, list);
    return !failed || errno == ENODATA || errno == EOPNOTSUPP;
}

static bool replaceTarget(const FileBeside& beside, int file) {
    const std::string nameless = "/proc/self/fd/" + std::to_string(file);
    linkat(AT_FDCWD, nameless.c_str(), AT_FDCWD, beside.path.c_str(), AT_SYMLINK_FOLLOW);
    struct stat status;
    return fstat(file, &status) == 0 && isAt(beside.path, status) &&
           std::rename(beside.path.c_str(), beside.target.c_str()) == 0;
}

static bool copyText(int from, int to) {
    char part[65'536];
    ptrdiff_t size = lseek(from, 0, SEEK_SET);
    while (size >= 0 && (size = readDescriptor(from, part, sizeof part, true)) > 0)
        if (!writeDescriptor(to, part, size)) return false;
    return size == 0;
}

// Some file systems say only when a file is closed that they have no room for it.
static bool isStored(int file) { return close(dup(file)) == 0; }

bool takePlace(const FileBeside& beside, std::FILE* stream) {
    const int file = fileno(stream);
    if (std::fflush(stream) != 0 || !isStored(file)) return false;
    {
        const File old = openOld(beside.target);
        if (old && !lock(fileno(old.get()))) return false;
        if ((!old || giveRights(fileno(old.get()), file)) && replaceTarget(beside, file)) return true;
    }
    // The old file takes the text. It may also be mounted.
    const File target = openItself(beside.target);
    return target && copyText(file, fileno(target.get())) && isStored(fileno(target.get()));
}
