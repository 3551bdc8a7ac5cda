/*
 * Times two numeric helpers by wall clock: a small matrix product together with its pool mark, and
 * a lookup in a delay buffer. Their results go into one sum that decides the exit code, so the
 * measured work has a visible use.
 */
#include "dsblock5/dsblock5.h"
#include "matrixop/matrixop.h"
#include <chrono>
#include <cmath>
#include <cstdio>
#include <sys/resource.h>

static double nanoseconds(int calls, auto work) {
    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < calls; i++) work(i);
    return std::chrono::duration<double, std::nano>(std::chrono::steady_clock::now() - start).count() / calls;
}

int main() {
    rusage usage;
    getrusage(RUSAGE_SELF, &usage);
    printf("memory after the start: %.1f MB\n", usage.ru_maxrss / 1024.);

    const int calls = 5'000'000;
    double sum = 0;
    const RealArray a = RealView(RealRange(1, 9, 1).data, {3, 3}), b = RealTranspose(a);
    printf("product of two 3 by 3 matrices with its marks: %.1f ns\n", nanoseconds(calls, [&](int) {
               // The element is read between saving and restoring the mark, so the product is not
               // used after the pool has gone back.
               const PoolMark mark = SaveMark();
               sum += RealMultiplyMM(a, b).data[4];
               RestoreMark(mark);
           }));

    std::vector<DelayBuffer> buffers(1);
    delayAllocate(buffers, 20'000);
    const auto delay = [&](int i) { sum += delayContinuous(buffers, 0, 1, 1, i * 1e-3, i, "x"); };
    // Fills the ring untimed with 40,000 calls, twice the 20,000 given to delayAllocate. The
    // measured calls go on at i + 40,000, so time keeps rising, from 40 on in steps of 0.001.
    nanoseconds(40'000, delay);
    printf("delay on a full ring: %.1f ns\n", nanoseconds(calls, [&](int i) { delay(i + 40'000); }));
    return std::isnan(sum);
}
