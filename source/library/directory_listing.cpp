/*
 * Reads a directory through a handle whose status counts the entries handed out, with -1 for the
 * end. Positions are these counts, so dirSeek reaches one by rewinding and reading again. A null
 * handle sets EFAULT.
 */
#include "library/directory_listing.h"
#include <cerrno>

std::unique_ptr<DirHandle> dirOpen(const char* name) {
    if (!name || !*name) {
        errno = name ? ENOTDIR : EFAULT;
        return nullptr;
    }
    DIR* const search = opendir(name);
    return search ? std::make_unique<DirHandle>(DirHandle{{search, {}}}) : nullptr;
}

static bool given(const DirHandle* handle) {
    if (!handle) errno = EFAULT;
    return handle;
}

const dirent* dirRead(DirHandle* handle) {
    // readdir leaves errno alone at the end, so clearing it first lets callers tell the end from
    // an error.
    errno = 0;
    if (!given(handle) || handle->status == -1) return nullptr;
    const dirent* const entry = readdir(handle->search.get());
    handle->status = entry ? handle->status + 1 : -1;
    return entry;
}
int dirClose(std::unique_ptr<DirHandle> handle) {
    // Releasing the pointer keeps the deleter from closing the directory twice.
    return given(handle.get()) ? closedir(handle->search.release()) : -1;
}
void dirRewind(DirHandle* handle) {
    if (!given(handle)) return;
    rewinddir(handle->search.get());
    handle->status = 0;
}
int dirTell(const DirHandle* handle) { return given(handle) ? handle->status : -1; }

void dirSeek(DirHandle* handle, int position) {
    if (!given(handle)) return;
    if (position < -1)
        errno = EINVAL;
    else if (position == -1)
        handle->status = -1;
    else
        for (dirRewind(handle); handle->status < position && dirRead(handle);) {
        }
}
