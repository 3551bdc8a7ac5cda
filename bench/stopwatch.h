/*
 * Times a callable with the steady clock, which changes of the system time can't disturb.
 */
#pragma once
#include <chrono>

inline double seconds(auto work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}
inline double milliseconds(auto work) { return 1e3 * seconds(work); }

// On average of many runs, which may ask for their number.
inline double microseconds(int runs, auto work) {
    const auto run = [&](int i) {
        // A work without a parameter fails this test, and its call with a number is then never
        // compiled.
        if constexpr (requires { work(i); })
            work(i);
        else
            work();
    };
    const double time = seconds([&] {
        for (int i = 0; i < runs; i++) run(i);
    });
    return 1e6 * time / runs;
}
