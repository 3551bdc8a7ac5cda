/*
 * Resolves paths through the links of the file system, and tells whether two of them mean one
 * file.
 */
#include "platform/paths.h"
#include <filesystem>

namespace fs = std::filesystem;

std::string executablePath() {
    std::error_code error;
    return fs::read_symlink("/proc/self/exe", error).string();
}

std::string wholePath(const std::string& path) {
    std::error_code error;
    fs::path whole = fs::absolute(path, error);
    if (!error) whole = fs::weakly_canonical(whole, error);
    if (error == std::errc::not_enough_memory) throw std::bad_alloc();
    return whole.string();
}

bool sameFile(const std::string& a, const std::string& b) {
    std::error_code error;
    if (a == b || fs::equivalent(a, b, error)) return true;
    const std::string first = wholePath(a);
    // Two paths that could not be resolved are both empty, and that must not make them equal.
    return !first.empty() && first == wholePath(b);
}
