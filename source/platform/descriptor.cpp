/*
 * Reads, writes and rewinds with system calls that a signal may interrupt or a descriptor may
 * refuse for now. After a failed call tryAgain decides whether to repeat it, and waits in poll
 * without a time limit. A read may bring less than asked, while a write goes on until all is out.
 */
#include "platform/descriptor.h"
#include <cerrno>
#include <poll.h>
#include <sys/stat.h>
#include <unistd.h>

// Whether to try again: after a signal, and when the other side is ready at last.
static bool tryAgain(int fd, short event) {
    if (errno == EINTR) return true;
    if (errno != EAGAIN && errno != EWOULDBLOCK) return false;
    pollfd ready{fd, event, 0};
    return poll(&ready, 1, -1) >= 0 || errno == EINTR;
}

ptrdiff_t readDescriptor(int fd, void* to, size_t size, bool waits) {
    for (;;) {
        const ssize_t got = read(fd, to, size);
        // Without waiting, EAGAIN must be caught before tryAgain, which would block in poll.
        if (got >= 0 || (!waits && errno != EINTR) || !tryAgain(fd, POLLIN)) return got;
    }
}

bool writeDescriptor(int fd, const void* data, size_t size) {
    const char* next = static_cast<const char*>(data);
    while (size > 0) {
        const ssize_t written = write(fd, next, size);
        if (written < 0 && !tryAgain(fd, POLLOUT)) return false;
        if (written < 0) continue;
        next += written;
        size -= written;
    }
    return true;
}

DescriptorMark markDescriptor(int fd) {
    struct stat status;
    // A pipe or socket gets a mark with regularFile false, since it has no length to go back to.
    if (fstat(fd, &status) != 0 || !S_ISREG(status.st_mode)) return {};
    return {true, status.st_size, lseek(fd, 0, SEEK_CUR)};
}

bool rewindDescriptor(int fd, const DescriptorMark& mark) {
    // ftruncate leaves the position where it was, and a write from there could leave a gap of
    // zeros.
    return ftruncate(fd, mark.length) == 0 && lseek(fd, mark.position, SEEK_SET) >= 0;
}
