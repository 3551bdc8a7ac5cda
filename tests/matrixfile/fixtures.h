/*
 * Helps tests to read and write whole files as bytes, to run a Python program and to make writing
 * fail at a chosen size.
 */
#pragma once
#include "matrixfile/matrix.h"
#include <csignal>
#include <cstdio>
#include <fstream>
#include <sstream>
#include <sys/resource.h>

using Ints = std::vector<int>;
using Floats = std::vector<float>;
using Doubles = std::vector<double>;
using Texts = std::vector<std::string_view>;

inline std::string content(const std::string& path) {
    std::ostringstream text;
    text << std::ifstream(path, std::ios::binary).rdbuf();
    return text.str();
}
inline void store(const std::string& path, const std::string& text) {
    std::ofstream(path, std::ios::binary) << text;
}

// What a Python program prints that has SciPy.
inline std::string python(const std::string& program) {
    store("program.py", "import scipy.io\n" + program);
    // Errors join the output, so a program that fails shows up in the compared text.
    std::FILE* output = popen("/usr/bin/python3 program.py 2>&1", "r");
    std::string text;
    // An int, so that EOF differs from every byte.
    for (int c; (c = std::getc(output)) != EOF;) text += char(c);
    pclose(output);
    return text;
}

// Files can't grow beyond a size for a while, as on a full disk.
class FileSizeLimit {
    rlimit before;

public:
    explicit FileSizeLimit(size_t size) {
        // Passing the limit would otherwise end the process by this signal; ignored, it makes the
        // write fail with an error.
        std::signal(SIGXFSZ, SIG_IGN);
        getrlimit(RLIMIT_FSIZE, &before);
        // The hard limit stays, since an ordinary process couldn't raise it again.
        const rlimit limit{size, before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &limit);
    }
    ~FileSizeLimit() { lift(); }
    void lift() const { setrlimit(RLIMIT_FSIZE, &before); }
};
