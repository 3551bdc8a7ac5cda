/*
 * Tests the pools from which arrays take their elements, sizes and strings, and the marks that
 * release them. A function saves the mark, allocates its result, commits, works with temporaries
 * and restores, after which the result alone remains. The last test checks the capacity of each of
 * the four pools and the message when it is exhausted.
 */
#include "matrixop/model_errors.h"
#include "matrixop/strings.h"
#include "matrixop/work_pools.h"

namespace {

// Measures the distance from the bottom of the pool to the current mark. The bottom is found by a
// reset, which restoring the mark undoes, so what was in use stays in use.
long long realsInUse() {
    const PoolMark mark = SaveMark();
    RestoreMark(mark);
    ResetMarks();
    const double* bottom = SaveMark().place.Realbuffer;
    RestoreMark(mark);
    return mark.place.Realbuffer - bottom;
}

// A function with one result, which calls itself for temporary values.
double* sumUpTo(int n) {
    // The result must be allocated between saving and committing: the commit moves the saved mark
    // behind it, so that neither release below gives it free.
    PoolMark saved = SaveMark();
    double* const result = RealbufferAlloc(1);
    CommitMark(&saved);
    RealbufferAlloc(1000);
    *result = n + (n ? *sumUpTo(n - 1) : 0);
    // The result of the inner call lies among these temporaries, so its value has to be read
    // before this line.
    ReleaseTemporaries();
    RealbufferAlloc(10);
    // Drops the ten reals allocated after the release, but not the result.
    RestoreMark(saved);
    return result;
}

TEST(WorkPools, AFunctionLeavesItsResultOnly) {
    ResetMarks();
    // 4 + 3 + 2 + 1 + 0 = 10, and of the five nested calls one real remains.
    const double* const first = sumUpTo(4);
    EXPECT_EQ(realsInUse(), 1);
    const double* const second = sumUpTo(3);
    EXPECT_EQ(realsInUse(), 2);
    EXPECT_EQ(*first, 10);
    EXPECT_EQ(*second, 6);
}

TEST(WorkPools, CommitWithoutAMarkKeepsWhatIsThere) {
    ResetMarks();
    RealbufferAlloc(3);
    // There is no saved mark to move, but the release must still stop here: the 3 reals stay, the
    // 5 go.
    CommitMark(nullptr);
    RealbufferAlloc(5);
    ReleaseTemporaries();
    EXPECT_EQ(realsInUse(), 3);
}

// The last element stays free; a request that fails takes nothing.
void expectCapacity(auto allocate, long long capacity, const char* condition, const std::string& what,
                    const char* advice) {
    ResetMarks();
    const std::string message = "Out of memory for " + what + "\nIt could due to too " +
                                (what == "array dimensions" ? "many" : "large") +
                                " matrices, infinite recursion, or uninitialized variables.\nYou can " +
                                advice;
    // The capacity itself is already one too many. 2^32 would wrap to 0 as a 32-bit count, and
    // 2^61 doubles of 8 bytes would wrap to 0 as a 64-bit size in bytes.
    for (long long n : {capacity, -1LL, 1LL << 32, 1LL << 61})
        expectFailure(condition, message.c_str(), [&] { allocate(n); });
    // That the largest request succeeds now shows that the failed ones took nothing. Writing its
    // first and last element shows that the room is real.
    const auto all = allocate(capacity - 1);
    all[0] = all[capacity - 2] = {};
    expectFailure(condition, message.c_str(), [&] { allocate(1); });
    // An empty request succeeds even in a full pool and returns the position behind the last
    // element.
    EXPECT_EQ(allocate(0), all + capacity - 1);
    ResetMarks();
    EXPECT_EQ(allocate(1), all);
}
TEST(WorkPools, Capacities) {
    expectCapacity(RealbufferAlloc, 7'000'000, "currentMark.place.Realbuffer<EndRealbuffer", "reals",
                   "change the memory size by setting the variable Advanced.RealBufferSize.");
    expectCapacity(IntegerbufferAlloc, 5'000'000, "currentMark.place.Integerbuffer<EndIntegerbuffer",
                   "integers", "increase the size of 'Integerbuffer' in qarela/source/matrixop.");
    expectCapacity(SizebufferAlloc, 50'000, "currentMark.place.Sizebuffer<EndSizebuffer", "array dimensions",
                   "increase the size of 'Sizebuffer' in qarela/source/matrixop.");
    expectCapacity(StringbufferAlloc, 10'000, "currentMark.place.Stringbuffer<EndStringbuffer", "strings",
                   "increase the size of 'Stringbuffer' in qarela/source/matrixop.");
}

}    // namespace
