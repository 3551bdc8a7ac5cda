#include "platform/paths.h"
#include <filesystem>

namespace fs = std::filesystem;

std::string executablePath() {
    std::error_code error;
    return fs::read_symlink("/proc/self/exe", error).string();
}

static fs::path wholePath(const std::string& path) {
    std::error_code error;
    return fs::weakly_canonical(fs::absolute(path, error), error);
}

bool sameFile(const std::string& a, const std::string& b) {
    std::error_code error;
    if (a == b || fs::equivalent(a, b, error)) return true;
    const fs::path first = wholePath(a);
    return !first.empty() && first == wholePath(b);
}
