/*
 * Pins down the bytes of tpl images and the behaviour on wrong formats, places and lack of room. A
 * format string is mapped to variables with tpl_map, tpl_pack copies their values, and tpl_dump
 * writes the image; tpl_load and tpl_unpack go the other way. Index 0 stands for what is outside
 * of arrays, and 1 for the first A(...). Ordinary and fatal messages are kept apart, and the tests
 * take each of them after a failure.
 */
#include "tpl_support.h"
#include <csignal>
#include <fcntl.h>
#include <fstream>
#include <sys/resource.h>
#include <unistd.h>

using TplImageTest = TplTest;

TEST_F(TplImageTest, writesTheseBytes) {
    int32_t seven = 7;
    double reals[] = {1.5, -2};
    const char* texts[] = {"abc", "", nullptr};
    // The image begins with "tpl", a byte of flags and the length of the whole, here 2c = 44,
    // lowest byte first. The format with its closing zero and one count for each # follow, then
    // the values without padding.
    EXPECT_EQ(
        imageOf("if#s", &seven, reals, 2, texts),
        fromHex("74 70 6c 02 2c 00 00 00 69 66 23 73 00 02 00 00 00 07 00 00 00 00 00 00 00 00 00 f8 3f "
                "00 00 00 00 00 00 00 c0 04 00 00 00 61 62 63"));
    // The stored length of a text is one more than its characters, which keeps an empty text apart
    // from none: 4 for "abc", 1 for "" and 0 for nullptr. The closing zero itself is not written.
    EXPECT_EQ(imageOf("s#", texts, 3), fromHex("74 70 6c 02 1e 00 00 00 73 23 00 03 00 00 00 "
                                               "04 00 00 00 61 62 63 01 00 00 00 00 00 00 00"));

    // Buffers alone need no flag for texts.
    char bytes[8] = {};
    TplBuffer eight{bytes, 8}, four{bytes, 4};
    double three[3] = {};
    int32_t two[2] = {};
    const std::string image = imageOf("BBf#i#", &eight, &four, three, 3, two, 2);
    // 8 bytes at the beginning, 7 for the format, 8 for two counts, 12 and 8 for the buffers with
    // their lengths, 24 for the doubles and 8 for the integers make 75.
    EXPECT_EQ(image.size(), 75u);
    EXPECT_EQ(image[3], 0);
}

TEST_F(TplImageTest, growsAnArrayByEachPacking) {
    int32_t number = 1;
    const char* text = "x";
    const auto map = tpl_map("A(is)", &number, &text);
    // Each call reads the mapped variables at that moment and appends one element, so number and
    // text can be used again for the next.
    EXPECT_EQ(tpl_pack(*map, 1), 0);
    number = 2;
    text = nullptr;
    EXPECT_EQ(tpl_pack(*map, 1), 0);
    TplImage image;
    EXPECT_EQ(tpl_dump(*map, TPL_MEMORY, &image), 0);
    EXPECT_EQ(toText(image),
              fromHex("74 70 6c 02 23 00 00 00 41 28 69 73 29 00 02 00 00 00 01 00 00 00 02 00 "
                      "00 00 78 02 00 00 00 00 00 00 00"));
    // The format has a single array, so 1 is the highest index.
    EXPECT_EQ(tpl_pack(*map, 2), -1);
    EXPECT_EQ(takeLog(), "invalid index 2 to tpl_pack\n");
}

TEST_F(TplImageTest, dumpsZerosForWhatWasNeverPacked) {
    int32_t number = 5, pair[2] = {5, 5};
    char* text = nullptr;
    const auto map = tpl_map("isi#A(i)", &number, &text, pair, 2, &number);
    TplImage image;
    ASSERT_EQ(tpl_dump(*map, TPL_MEMORY, &image), 0);
    // 8 bytes, 9 for the format and 4 for the count of i# come first. The 20 zeros are an integer,
    // a text length, two integers and the number of array elements; the fives of the variables
    // must not appear.
    EXPECT_EQ(toText(image).substr(21), std::string(20, '\0'));
}

namespace {
// The alignment of value leaves gaps after letter and after half. The structure takes 24 bytes in
// memory, but only 1 + 8 + 2 = 11 in an image.
struct Inner {
    char letter;
    double value;
    int16_t half;
};
struct Outer {
    int32_t number;
    Inner inner[2];
    uint8_t bytes[3];
    char* text;
    int16_t last;
};
}    // namespace

TEST_F(TplImageTest, findsMembersWhereTheCompilerPutsThem) {
    char a[] = "a", b[] = "bc";
    Outer from[2] = {{1, {{'p', 0.5, 2}, {'q', 0.25, 3}}, {4, 5, 6}, a, 7},
                     {8, {{'r', 0.125, 9}, {'s', 2.5, 10}}, {11, 12, 13}, b, 14}};
    std::string image = imageOf("S(i$(cfj)#c#sj)#", &from[0], 2, 3, 2);
    // 9 is the beginning and the zero of the format, 16 the format itself, 3 * 4 the counts 2, 3
    // and 2. In each element the second 4 is the length of the text, and the last 3 are the
    // characters of "a" and "bc".
    ASSERT_EQ(image.size(), 9 + 16 + 3 * 4 + 2 * (4 + 2 * (1 + 8 + 2) + 3 + 4 + 2) + 3u);

    Outer to[2] = {};
    const auto map = tpl_map("S(i$(cfj)#c#sj)#", &to[0], 2, 3, 2);
    ASSERT_EQ(tpl_load(*map, TPL_MEMORY, inMemory(image)), 0);
    ASSERT_EQ(tpl_unpack(*map, 0), 1);
    for (int i = 0; i < 2; i++) {
        EXPECT_EQ(to[i].number, from[i].number);
        for (int k = 0; k < 2; k++) {
            EXPECT_EQ(to[i].inner[k].letter, from[i].inner[k].letter);
            EXPECT_EQ(to[i].inner[k].value, from[i].inner[k].value);
            EXPECT_EQ(to[i].inner[k].half, from[i].inner[k].half);
        }
        EXPECT_EQ(to[i].bytes[2], from[i].bytes[2]);
        EXPECT_EQ(takeText(to[i].text), from[i].text);
        EXPECT_EQ(to[i].last, from[i].last);
    }
}

TEST_F(TplImageTest, refusesFormatsWithErrors) {
    int32_t n = 0;
    double x = 0;
    TplBuffer buffer;
    // The members c, f, j fill the 24 bytes of Inner. With cfff they would need 32 and with cf
    // only 16, so tpl_map_va can tell that the format does not describe this structure.
    Inner inner[2];
    const std::string wrongArgument = "argument 1 does not fit i\n";
    const struct {
        std::string format;
        std::vector<TplArgument> arguments;
        std::string log, fatal;
    } cases[] = {
        {"x", {&n}, "unsupported option x\n", ""},
        {"Ai", {&n}, "", ""},
        {"A()", {}, "", ""},
        {"A(i", {&n}, "", ""},
        {"i)", {&n}, "", ""},
        {"(i)", {&n}, "", ""},
        {"$(i)", {&n}, "", ""},
        {"A(i)#", {&n, 2}, "", ""},
        {"B#", {&buffer, 2}, "", ""},
        {"#", {2}, "", ""},
        {"S(B)", {&inner[0]}, "", ""},
        {"S(A(i))", {&inner[0]}, "", ""},
        {"S(S(i))", {&inner[0]}, "", ""},
        {"i", {&x}, wrongArgument, ""},
        {"i", {}, wrongArgument, ""},
        {"i", {&n, &n}, "too many arguments\n", ""},
        {"S(cfff)", {&inner[0]}, "structure of 24 bytes does not fit its members\n", ""},
        {"S(cf)#", {&inner[0], 2}, "structure of 24 bytes does not fit its members\n", ""},
        {"i#", {&n, 0}, "", "non-positive iteration count 0\n"},
        {"i###########", {&n, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1}, "", "contiguous # exceeds hardcoded limit\n"},
        {"f##", {&x, 100'000, 100'000}, "", "out of memory\n"},
    };
    for (const auto& c : cases) {
        EXPECT_FALSE(tpl_map_va(c.format, c.arguments)) << c.format;
        EXPECT_EQ(takeFatal(), c.fatal) << c.format;
        // Errors in the format end with a line of the parser in the ordinary log, while fatal ones
        // leave that log empty.
        const std::string parser = c.fatal.empty() ? "failed to parse " + c.format + "\n" : "";
        EXPECT_EQ(takeLog(), c.log + parser) << c.format;
    }
    // Ten # in a row are the most that is accepted; the table above has eleven.
    EXPECT_TRUE(tpl_map_va("i##########", {&n, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1}));
}

TEST_F(TplImageTest, dumpsToEveryPlace) {
    // 258 is 0x0102, so the order of the bytes shows in the image as 02 01 00 00.
    int32_t n = 258;
    const std::string expected = fromHex("74 70 6c 00 0e 00 00 00 69 00 02 01 00 00");
    const auto map = tpl_map("i", &n);
    tpl_pack(*map, 0);

    const auto contents = [](const char* path) {
        std::ifstream file(path, std::ios::binary);
        return std::string(std::istreambuf_iterator<char>(file), {});
    };
    // The old content is longer than the image, so a file that was not shortened would keep a tail
    // behind it.
    std::ofstream("file.tpl") << "something longer than the image";
    EXPECT_EQ(tpl_dump(*map, TPL_FILE, "file.tpl"), 0);
    EXPECT_EQ(contents("file.tpl"), expected);

    std::ofstream("more.tpl") << "head";
    const int fd = open("more.tpl", O_WRONLY | O_APPEND);
    EXPECT_EQ(tpl_dump(*map, TPL_DESCRIPTOR, fd), 0);
    close(fd);
    EXPECT_EQ(contents("more.tpl"), "head" + expected);

    size_t size = 0;
    EXPECT_EQ(tpl_dump(*map, TPL_SIZE, &size), 0);
    EXPECT_EQ(size, 14u);
    std::string room(15, '?');
    // The room has 15 bytes filled with '?'. A size of 13 is refused with the size needed, 14 is
    // just enough, and the last '?' must survive.
    EXPECT_EQ(tpl_dump(*map, TPL_BUFFER, TplBuffer{room.data(), 13}), -1);
    EXPECT_EQ(takeLog(), "tpl_dump: buffer too small, need 14 bytes\n");
    EXPECT_EQ(tpl_dump(*map, TPL_BUFFER, TplBuffer{room.data(), 14}), 0);
    EXPECT_EQ(room, expected + "?");
}

TEST_F(TplImageTest, saysWhyADumpFails) {
    int32_t n = 1;
    const auto map = tpl_map("i", &n);
    tpl_pack(*map, 0);
    TplImage image;
    // Opening this device succeeds, but each write to it fails for lack of space, so the error
    // comes from writing.
    const int fd = open("/dev/full", O_WRONLY);
    const std::string number = std::to_string(fd);
    const struct {
        int mode;
        TplPlace place;
        std::string log;
    } cases[] = {
        {TPL_FILE, "none/file.tpl", "Couldn't open file none/file.tpl: No such file or directory\n"},
        {TPL_DESCRIPTOR, fd, "error writing to fd " + number + ": No space left on device\n"},
        {TPL_FILE, fd, "unsupported tpl_dump mode 1\n"},
        {TPL_EXCESS, &image, "unsupported tpl_dump mode 32\n"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(tpl_dump(*map, c.mode, c.place), -1);
        EXPECT_EQ(takeLog(), c.log);
    }
    close(fd);
    // tpl_jot takes fewer modes than tpl_dump: a buffer of the caller is refused here.
    EXPECT_EQ(tpl_jot(TPL_BUFFER, TplBuffer{}, "i", &n), -1);
    EXPECT_EQ(takeLog(), "invalid tpl_jot mode\n");
}

// Ends the process with 0 when the image was refused. A limit on the length of files stands for the full
// disk.
static void dumpToFullDisk(int fd) {
    // Without this the signal would end the process at the limit. Ignored, it lets write fail with
    // an error that tpl_jot can handle, after the first 5000 bytes of the file have been used up.
    // The limit holds for the whole process, so this runs only in the child of the test.
    signal(SIGXFSZ, SIG_IGN);
    const rlimit limit{5000, 5000};
    setrlimit(RLIMIT_FSIZE, &limit);
    std::string large(100'000, 'x');
    TplBuffer buffer = inMemory(large);
    _exit(tpl_jot(TPL_DESCRIPTOR, fd, "B", &buffer) == -1 ? 0 : 1);
}

TEST_F(TplImageTest, takesBackAnImageThatTheDiskCantHold) {
    std::ofstream("file") << "before";
    const int fd = open("file", O_RDWR | O_APPEND);
    EXPECT_EXIT(dumpToFullDisk(fd), testing::ExitedWithCode(0), "");
    // The part of the image that did get written must be cut off again, back to the 6 bytes of
    // "before".
    EXPECT_EQ(lseek(fd, 0, SEEK_END), 6);
    close(fd);
}

TEST_F(TplImageTest, survivesLackOfMemory) {
    int32_t n = 3;
    const auto map = tpl_map("i", &n);
    tpl_pack(*map, 0);
    TplImage image;
    tplHooks.allocate = [](size_t) -> void* { return nullptr; };
    EXPECT_EQ(tpl_dump(*map, TPL_MEMORY, &image), -1);
    EXPECT_EQ(takeFatal(), "out of memory\n");
    tplHooks.allocate = before.allocate;
    // The same map dumps once memory is there again, so the failure has not used up or spoiled
    // what was packed.
    EXPECT_EQ(tpl_dump(*map, TPL_MEMORY, &image), 0);
}
