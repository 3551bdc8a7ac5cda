/*
 * Allocates arrays of several types through workAlloc, reads them back by handle and provokes its
 * three errors. Handles belong to the simulation instance, which the fixture resets around each
 * test, so no array passes from one test to the next.
 */
#include "dsblock/work_storage.h"
#include "instance/sim_instance.h"
#include <algorithm>
#include <climits>
#include <gtest/gtest.h>
#include <sys/resource.h>

namespace {

struct Storage : testing::Test {
    Storage() { simInstanceReset(); }
    ~Storage() { simInstanceReset(); }
};

// Expects the given error code and returns what workAlloc wrote to stderr meanwhile.
std::string complaint(const std::vector<int>& lengths, int type, int error, std::vector<int>& handles) {
    testing::internal::CaptureStderr();
    EXPECT_EQ(workAlloc(handles, lengths, type), error);
    return testing::internal::GetCapturedStderr();
}

TEST_F(Storage, ArraysOfEachType) {
    std::vector<int> reals, ints, texts;
    ASSERT_EQ(workAlloc(reals, {3, 1000}, 3), 0);
    ASSERT_EQ(workAlloc(ints, {17}, 1), 0);
    ASSERT_EQ(workAlloc(texts, {8}, 6), 0);
    const std::span<double> x = workReals(reals[0]);
    EXPECT_EQ(x.size(), 3u);
    EXPECT_EQ(std::count(x.begin(), x.end(), 0), 3);
    EXPECT_EQ(workReals(reals[1]).size(), 1000u);
    EXPECT_EQ(workInts(ints[0]).size(), 17u);
    EXPECT_EQ(workTexts(texts[0]).size(), 8u);

    // An array stays where it is while others come and go.
    x[2] = 5;
    // The handles 0 and 99 stand for no array here and are passed over.
    workFree({reals[1], 0, 99});
    EXPECT_TRUE(workReals(reals[1]).empty());
    std::vector<int> more;
    // Fifty new arrays make the table of handles grow, which must not move the numbers behind x.
    // The first of them gets the freed handle.
    ASSERT_EQ(workAlloc(more, std::vector<int>(50, 2), 3), 0);
    EXPECT_EQ(more[0], reals[1]);
    EXPECT_EQ(workReals(reals[0]).data(), x.data());
    EXPECT_EQ(x[2], 5);

    EXPECT_TRUE(workReals(0).empty());
    EXPECT_TRUE(workReals(ints[0]).empty());
}

TEST_F(Storage, FailuresNameTheValue) {
    std::vector<int> handles;
    EXPECT_EQ(complaint({3, 0}, 3, 1, handles), "Storage to be allocated is zero or negativ (len=0).\n");
    // The length before the faulty one has been allocated all the same, and its handle is valid.
    EXPECT_EQ(workReals(handles[0]).size(), 3u);
    EXPECT_EQ(handles[1], 0);
    EXPECT_EQ(complaint({3}, 7, 2, handles), "Storage type (= 7) to be allocated must be 1, 2, 3, 4.\n");

#ifndef __SANITIZE_ADDRESS__
    rlimit usual, small;
    getrlimit(RLIMIT_AS, &usual);
    small = usual;
    // 1 GiB of address space, while INT_MAX doubles need about 16 GiB, so the allocation fails on
    // machines with plenty of memory too.
    small.rlim_cur = 1 << 30;
    setrlimit(RLIMIT_AS, &small);
    EXPECT_EQ(complaint({INT_MAX}, 3, 3, handles),
              "Not possible to allocate storage for 2147483647 numeric elements.\n");
    setrlimit(RLIMIT_AS, &usual);
#endif
}

}    // namespace
