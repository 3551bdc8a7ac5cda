/*
 * Checks how tpl_gather cuts a stream of bytes into tpl images, read from a descriptor with or
 * without waiting, or handed over in memory. The waiting mode leaves one image in the TplGather at
 * each call, while the other two pass each finished image to a receiver and keep the unfinished
 * rest for the next call. In these tests 1 means that the stream can go on, 0 that it ended
 * between two images, and a negative number that gathering failed or was stopped.
 */
#include "instance/tpl_gather.h"
#include "tpl_support.h"
#include <fcntl.h>
#include <thread>
#include <unistd.h>

// A pipe into which images go.
struct TplGatherTest : TplTest {
    int ends[2] = {-1, -1};
    TplGather gather;
    std::vector<std::string> received;
    const TplReceiver receiver = [this](TplImage& image) {
        received.push_back(toText(image));
        return 0;
    };

    TplGatherTest() { EXPECT_EQ(pipe(ends), 0); }
    ~TplGatherTest() override {
        close(ends[0]);
        closeInput();
    }
    // Sets the end to -1 as it closes it, so the destructor does not close the descriptor a second
    // time after a test has done so.
    void closeInput() {
        if (ends[1] >= 0) close(std::exchange(ends[1], -1));
    }
    void put(const std::string& bytes) {
        ASSERT_EQ(write(ends[1], bytes.data(), bytes.size()), ssize_t(bytes.size()));
    }
    static std::string image(int32_t number) { return imageOf("i", &number); }
};

TEST_F(TplGatherTest, waitsForOneImageAfterTheOther) {
    // Larger than the pipe and the first memory, so that both sides wait for each other.
    std::string large(300'000, 'x');
    large.back() = 'y';
    TplBuffer buffer = inMemory(large), copy;
    // With this a full pipe makes write fail instead of block, so tpl_jot itself has to wait for
    // room. The writer needs its own thread because the pipe empties only while the main thread
    // reads.
    fcntl(ends[1], F_SETFL, O_NONBLOCK);
    std::thread writer([&] {
        EXPECT_EQ(tpl_jot(TPL_DESCRIPTOR, ends[1], "B", &buffer), 0);
        put(image(5));
        closeInput();
    });
    const auto map = tpl_map("B", &copy);
    // Must read no further than the end of the large image, since the small one behind it is
    // gathered next.
    EXPECT_EQ(tpl_load(*map, TPL_DESCRIPTOR, ends[0]), 0);
    EXPECT_EQ(tpl_unpack(*map, 0), 1);
    EXPECT_TRUE(std::string(static_cast<char*>(copy.address), copy.size) == large);
    tplHooks.release(copy.address);

    EXPECT_EQ(tpl_gather(TPL_DESCRIPTOR, ends[0], gather), 1);
    EXPECT_EQ(toText(gather.image), image(5));
    // The writer has closed its end and nothing is left, which is the regular end of the stream.
    EXPECT_EQ(tpl_gather(TPL_DESCRIPTOR, ends[0], gather), 0);
    writer.join();
    EXPECT_EQ(log, "");
}

TEST_F(TplGatherTest, takesWhatIsThereAndKeepsTheBeginningOfTheNext) {
    fcntl(ends[0], F_SETFL, O_NONBLOCK);
    const int mode = TPL_DESCRIPTOR | TPL_NO_WAIT;
    // An empty pipe whose writing end is still open is no error and no end: the call returns 1 and
    // the receiver gets nothing.
    EXPECT_EQ(tpl_gather(mode, ends[0], gather, receiver), 1);
    // The five bytes of the third image stop within its length field, which takes bytes 4 to 7, so
    // not even its size is known yet.
    put(image(1) + image(2) + image(3).substr(0, 5));
    EXPECT_EQ(tpl_gather(mode, ends[0], gather, receiver), 1);
    EXPECT_EQ(received, (std::vector{image(1), image(2)}));
    put(image(3).substr(5));
    closeInput();
    // The rest of the image and the end of the input come together: the image is still delivered,
    // and the result is 0.
    EXPECT_EQ(tpl_gather(mode, ends[0], gather, receiver), 0);
    EXPECT_EQ(received.back(), image(3));
    EXPECT_EQ(log, "");
}

TEST_F(TplGatherTest, takesImagesOutOfMemoryInPieces) {
    std::string stream = image(1) + image(2) + image(3);
    // An image has 14 bytes and the stream 42. Pieces of 1 split everything, pieces of 7 halve
    // each image, pieces of 20 cut the second and third image off their borders, and 45 takes all
    // at once.
    for (size_t size : {1, 7, 20, 45}) {
        received.clear();
        for (size_t i = 0; i < stream.size(); i += size) {
            std::string piece = stream.substr(i, size);
            EXPECT_EQ(tpl_gather(TPL_MEMORY, inMemory(piece), gather, receiver), 1);
        }
        EXPECT_EQ(received, (std::vector{image(1), image(2), image(3)})) << size;
    }
}

TEST_F(TplGatherTest, saysWhatIsWrongWithTheInput) {
    // The first gives a length of 8, which is the beginning alone without a format. The second
    // gives 7f ff ff ff, highest byte first, which is 2,147,483,647.
    const std::string tooShort = fromHex("74 70 6c 00 08 00 00 00"),
                      large = fromHex("74 70 6c 01 7f ff ff ff");
    const std::string partial = "tpl_gather: partial tpl image precedes EOF\n";
    const int later = TPL_DESCRIPTOR | TPL_NO_WAIT;
    // A maxLength of 0 sets no limit. The limits 13 and 14 lie on both sides of the 14 bytes of an
    // image, so an image of just the greatest length is still taken.
    const struct {
        int mode;
        std::string input;
        uint32_t maxLength;
        int result;
        std::string log;
    } cases[] = {
        {TPL_DESCRIPTOR, "no image", 0, -1, "tpl_gather_fd_blocking: non-tpl input\n"},
        {TPL_DESCRIPTOR, tooShort, 0, -1, "tpl_gather_fd_blocking: non-tpl input\n"},
        {TPL_DESCRIPTOR, image(1), 13, -2, "tpl exceeds max length 13\n"},
        {TPL_DESCRIPTOR, image(1), 14, 1, ""},
        {TPL_DESCRIPTOR, image(1).substr(0, 13), 0, -1, partial},
        {TPL_DESCRIPTOR, large, 0, -1, partial},    // without taking 2 GB
        {later, "no image", 0, -3, "tpl prefix invalid\n"},
        {later, large, 1000, -2, "tpl exceeds max length 1000\n"},
        {later, "tp", 0, -1, partial},
    };
    // Static, so that the hook can reach it without a capture.
    static size_t largest = 0;
    tplHooks.reallocate = [](void* memory, size_t size) {
        largest = std::max(largest, size);
        return std::realloc(memory, size);
    };
    for (const auto& c : cases) {
        int pair[2];
        ASSERT_EQ(pipe(pair), 0);
        ASSERT_EQ(write(pair[1], c.input.data(), c.input.size()), ssize_t(c.input.size()));
        // Closed before gathering, so that a waiting read meets the end of the input instead of
        // waiting forever.
        close(pair[1]);
        tplHooks.maxLength = c.maxLength;
        EXPECT_EQ(tpl_gather(c.mode, pair[0], gather, receiver), c.result) << c.log;
        EXPECT_EQ(takeLog(), c.log);
        close(pair[0]);
    }
    // Memory must grow with the bytes that arrive and not with the length that an image claims.
    EXPECT_LT(largest, 100'000u);
}

TEST_F(TplGatherTest, stopsWhenTheReceiverSaysSo) {
    std::string stream = image(1) + image(2);
    const TplReceiver refuses = [](TplImage&) { return -1; };
    // A receiver that returns -1 ends the gathering at the first image, and the call passes on the
    // failure.
    EXPECT_EQ(tpl_gather(TPL_MEMORY, inMemory(stream), gather, refuses), -1);
    EXPECT_EQ(takeLog(), "tpl_mem_gather aborted by app callback\n");
    put(stream);
    EXPECT_EQ(tpl_gather(TPL_DESCRIPTOR | TPL_NO_WAIT, ends[0], gather, refuses), -1);
    EXPECT_EQ(takeLog(), "tpl_fd_gather aborted by app callback\n");
    EXPECT_EQ(tpl_gather(TPL_DESCRIPTOR, ends[0], gather), 1);    // the second image is still to be had
    EXPECT_EQ(toText(gather.image), image(2));

    // An unsupported mode is reported as fatal, while a descriptor that is not open gives an
    // ordinary message with the reason from the system.
    EXPECT_EQ(tpl_gather(TPL_FILE, "file", gather), -1);
    EXPECT_EQ(takeFatal(), "unsupported tpl_gather mode 1\n");
    EXPECT_EQ(tpl_gather(TPL_DESCRIPTOR, 9999, gather), -1);
    EXPECT_EQ(takeLog(), "tpl_gather_fd_blocking failed: Bad file descriptor\n");
}
