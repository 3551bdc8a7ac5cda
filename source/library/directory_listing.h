#pragma once
#include <dirent.h>
#include <memory>

// The entries of a directory, one after the other in the system's order. What fails leaves its reason in
// errno.
struct CloseDirectory {
    void operator()(DIR* search) const { closedir(search); }
};
struct DirHandle {
    std::unique_ptr<DIR, CloseDirectory> search;
    int status = 0;    // how many entries were handed out, -1 at the end
};

std::unique_ptr<DirHandle> dirOpen(const char* name);
const dirent* dirRead(DirHandle* handle);    // null at the end; valid until the next call
int dirClose(std::unique_ptr<DirHandle> handle);
void dirRewind(DirHandle* handle);
int dirTell(const DirHandle* handle);
void dirSeek(DirHandle* handle, int position);    // a status of before
