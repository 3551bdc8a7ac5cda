/*
 * Reads images back in several ways: an image is written in hex, jotted, or packed and dumped,
 * then loaded into a map and unpacked into local variables, or peeked into without a map. Index 0
 * stands for what lies outside the arrays A, a higher index for one element of that array. Maps
 * keep the addresses of the variables, and a map loaded from memory goes on reading the caller's
 * bytes, so both must outlive the unpacking. Messages gather in the fixture until they are taken
 * and compared.
 */
#include "tpl_support.h"
#include <fstream>

using TplLoadTest = TplTest;

// The highest byte comes first, so 00 00 01 02 is 258. A text is stored with its length plus one,
// 3 for "ab", while the buffer of two bytes has a plain 2.
TEST_F(TplLoadTest, readsTheOtherByteOrder) {
    // i 258, u 1, f 1.5, I -2, U 3, j -2, v 5, c 'x', s "ab", B of 2 bytes, A with one i, i# with two
    std::string image = fromHex("74 70 6c 03 00 00 00 64 69 75 66 49 55 6a 76 63 73 42 41 28 69 29 69 23 00 "
                                "00 00 00 02 00 00 01 02 00 00 00 01 3f f8 00 00 00 00 00 00 "
                                "ff ff ff ff ff ff ff fe 00 00 00 00 00 00 00 03 ff fe 00 05 78 "
                                "00 00 00 03 61 62 00 00 00 02 01 02 00 00 00 01 00 00 00 07 "
                                "00 00 00 08 00 00 00 09");
    // Bytes 4 to 7 hold the size of the whole image. It is 94 here, which fits into the last of
    // them.
    image[7] = char(image.size());
    int32_t i = 0, element = 0, two[2] = {};
    uint32_t u = 0;
    double f = 0;
    int64_t I = 0;
    uint64_t U = 0;
    int16_t j = 0;
    uint16_t v = 0;
    char c = 0, *s = nullptr;
    TplBuffer B;
    const auto map = tpl_map("iufIUjvcsBA(i)i#", &i, &u, &f, &I, &U, &j, &v, &c, &s, &B, &element, two, 2);
    ASSERT_EQ(tpl_load(*map, TPL_MEMORY, inMemory(image)), 0) << log;
    EXPECT_EQ(tpl_unpack(*map, 0), 1);
    EXPECT_EQ(tpl_unpack(*map, 1), 1);
    EXPECT_EQ(i, 258);
    EXPECT_EQ(u, 1u);
    EXPECT_EQ(f, 1.5);
    EXPECT_EQ(I, -2);
    EXPECT_EQ(U, 3u);
    EXPECT_EQ(j, -2);
    EXPECT_EQ(v, 5);
    EXPECT_EQ(c, 'x');
    EXPECT_EQ(takeText(s), "ab");
    EXPECT_EQ(std::string(static_cast<char*>(B.address), B.size), "\x01\x02");
    tplHooks.release(B.address);
    EXPECT_EQ(element, 7);
    EXPECT_EQ(two[0] * 10 + two[1], 89);
}

// Byte 3 is 0 here and not 3 as above, and the length of "a" is a plain 1. A length of 0 then
// comes back as a null pointer.
TEST_F(TplLoadTest, readsTextsStoredWithTheirPlainLength) {
    std::string image = fromHex("74 70 6c 00 14 00 00 00 73 73 00 01 00 00 00 61 00 00 00 00");
    char *a = nullptr, *b = nullptr;
    const auto map = tpl_map("ss", &a, &b);
    ASSERT_EQ(tpl_load(*map, TPL_MEMORY, inMemory(image)), 0) << log;
    tpl_unpack(*map, 0);
    EXPECT_EQ(takeText(a), "a");
    EXPECT_EQ(takeText(b), "(none)");
}

TEST_F(TplLoadTest, tellsNoTextFromAnEmptyOne) {
    char empty[] = "", *a = empty, *b = nullptr;
    // Unpacking replaces both pointers, so a no longer points to the local array when takeText
    // releases it.
    const auto map = tpl_map("ss", &a, &b);
    tpl_pack(*map, 0);
    EXPECT_EQ(tpl_unpack(*map, 0), 1);    // straight from what was packed
    EXPECT_EQ(takeText(a), "");
    EXPECT_EQ(takeText(b), "(none)");
}

TEST_F(TplLoadTest, unpacksArraysInArrays) {
    int32_t row = 0, column = 0;
    const auto map = tpl_map("A(iA(i))", &row, &column);
    EXPECT_EQ(tpl_unpack(*map, 0), -1);
    EXPECT_EQ(takeLog(), "tpl_unpack: nothing was packed or loaded\n");
    // Inner elements are packed before the outer one that takes them along: row 2 packs columns 0
    // and 1 with index 2, then itself with index 1. Row 0 gets an empty inner array.
    for (row = 0; row < 3; row++) {
        for (column = 0; column < row; column++) tpl_pack(*map, 2);
        tpl_pack(*map, 1);
    }
    TplImage image;
    tpl_dump(*map, TPL_MEMORY, &image);
    ASSERT_EQ(tpl_load(*map, TPL_MEMORY | TPL_KEEP, &image), 0);
    EXPECT_EQ(tpl_dump(*map, TPL_MEMORY, &image), -1);
    EXPECT_EQ(takeLog(), "error: tpl_dump called for a loaded tpl\n");

    EXPECT_EQ(tpl_unpack(*map, 2), -1);
    EXPECT_EQ(takeFatal(), "must unpack parent of node before node itself\n");
    EXPECT_EQ(tpl_array_length(*map, 1), 3);
    EXPECT_EQ(tpl_array_length(*map, 2), -1);
    for (int i = 0; i < 3; i++) {
        // The result counts the elements that were left, the one just read included: 3, 2, 1, and
        // 0 when there is none.
        EXPECT_EQ(tpl_unpack(*map, 1), 3 - i);
        EXPECT_EQ(row, i);
        EXPECT_EQ(tpl_array_length(*map, 2), i);
        for (int k = 0; k < i; k++) {
            EXPECT_EQ(tpl_unpack(*map, 2), i - k);
            EXPECT_EQ(column, k);
        }
        EXPECT_EQ(tpl_unpack(*map, 2), 0);
    }
    EXPECT_EQ(tpl_unpack(*map, 1), 0);
    EXPECT_EQ(tpl_unpack(*map, 3), -1);
    EXPECT_EQ(takeLog(), "invalid index 3 to tpl_unpack\n");

    // Packing begins anew.
    EXPECT_EQ(tpl_pack(*map, 1), 0);
    // The result is 1 and not 4, as the three loaded elements are gone once packing starts again.
    EXPECT_EQ(tpl_unpack(*map, 1), 1);
}

TEST_F(TplLoadTest, refusesOtherImages) {
    double reals[3] = {1, 2, 3};
    int32_t numbers[3] = {4, 5, 6};
    std::string image = imageOf("f#i#", reals, 3, numbers, 2);
    // The temporary stream closes the file at the end of the statement, so the loads below find it
    // complete.
    std::ofstream("image.tpl", std::ios::binary) << image;
    std::ofstream("other.tpl") << "no image";
    const auto same = tpl_map("f#i#", reals, 3, numbers, 2);
    const auto longer = tpl_map("f#i#", reals, 3, numbers, 3);
    const auto shorter = tpl_map("f#", reals, 3);
    std::string more = image + "x";
    const std::string invalid = "not a valid tpl file\n";
    // The cases share maps, so a load must also work after an earlier success or failure. An empty
    // log stands for the result 0, a message for -1.
    const struct {
        TplMap& map;
        int mode;
        TplPlace place;
        std::string log;
    } cases[] = {
        {*same, TPL_FILE, "image.tpl", ""},
        {*same, TPL_MEMORY, inMemory(image), ""},
        {*longer, TPL_FILE, "image.tpl", "image.tpl: array lengths mismatch\n"},
        {*longer, TPL_MEMORY, inMemory(image), invalid},
        {*shorter, TPL_FILE, "image.tpl", "image.tpl: format signature mismatch\n"},
        {*shorter, TPL_MEMORY, inMemory(image), "format signature mismatch\n"},
        {*same, TPL_FILE, "other.tpl", "other.tpl: " + invalid},
        {*same, TPL_FILE, "none",
         "Couldn't open file none: No such file or directory\ntpl_load failed for file none\n"},
        {*same, TPL_FILE, ".", "Couldn't stat file .: Is a directory\ntpl_load failed for file .\n"},
        {*same, TPL_MEMORY, inMemory(more), invalid},
        {*same, TPL_MEMORY | TPL_EXCESS, inMemory(more), ""},
        {*same, TPL_MEMORY, "image.tpl", "invalid tpl_load mode 4\n"},
        {*same, TPL_FILE | TPL_KEEP, "image.tpl", "invalid tpl_load mode 65\n"},
        {*same, TPL_SIZE, "image.tpl", "unsupported tpl_load mode 16\n"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(tpl_load(c.map, c.mode, c.place), c.log.empty() ? 0 : -1) << c.log;
        EXPECT_EQ(takeLog(), c.log);
    }
}

TEST_F(TplLoadTest, neverReadsPastADamagedImage) {
    struct Pair {
        char letter;
        const char* text;
    } pairs[2] = {{'a', "one"}, {'b', "two"}};
    char bytes[] = "bytes";
    TplBuffer buffer{bytes, 5};
    int32_t number = 1;
    const auto source = tpl_map("S(cs)#BA(iA(B))", &pairs[0], 2, &buffer, &number, &buffer);
    tpl_pack(*source, 0);
    for (int index : {2, 2, 1, 2, 1}) tpl_pack(*source, index);
    TplImage dumped;
    tpl_dump(*source, TPL_MEMORY, &dumped);
    const std::string image = toText(dumped);

    const auto map = tpl_map("S(cs)#BA(iA(B))", &pairs[0], 2, &buffer, &number, &buffer);
    // The copied bytes are gone after the call while the map would still read them, so this map is
    // loaded repeatedly but not unpacked.
    const auto loads = [&](const std::string& bytes, int mode) {
        std::vector<char> exact(bytes.begin(), bytes.end());    // so that a sanitizer sees its end
        return tpl_load(*map, mode, TplBuffer{exact.data(), uint32_t(exact.size())}) == 0;
    };
    ASSERT_TRUE(loads(image, TPL_MEMORY));
    for (size_t size = 0; size < image.size(); size++)
        EXPECT_FALSE(loads(image.substr(0, size), TPL_MEMORY | TPL_EXCESS)) << size;
    for (size_t i = 0; i < image.size(); i++) {
        std::string damaged = image;
        damaged[i] = char(0xff);
        const bool loaded = loads(damaged, TPL_MEMORY);
        // The format has 15 characters, so the first 28 bytes must be intact: 8 of the head, 15 of
        // the format, its closing zero, and 4 for the length of S(cs)#. Damage further on may
        // load, since a changed number is still a number.
        if (i < source->format.size() + 13) {
            EXPECT_FALSE(loaded) << i;    // head, format and lengths
        }
    }
    EXPECT_EQ(takeFatal(), "");
}

TEST_F(TplLoadTest, noticesAnImageThatChangedSinceItWasLoaded) {
    char* text = nullptr;
    const char* longer = "longer";
    std::string image = imageOf("s", &longer);
    const auto map = tpl_map("s", &text);
    ASSERT_EQ(tpl_load(*map, TPL_MEMORY, inMemory(image)), 0);
    // The length of the text starts at byte 10, behind the 8 bytes of the head, the "s" and a
    // zero. 200 points far beyond the 20 bytes of the image.
    image[10] = char(200);
    EXPECT_EQ(tpl_unpack(*map, 0), -1);
    EXPECT_EQ(takeFatal(), "internal error in unpack\n");
    EXPECT_FALSE(text);
}

TEST_F(TplLoadTest, peeksIntoAnImage) {
    struct Entry {
        int32_t number;
        const char* name;
    } entry{42, "answer"};
    double reals[6] = {0.5};
    std::string image = imageOf("S(is)f##", &entry, reals, 2, 3);
    std::ofstream("image.tpl", std::ios::binary) << image;
    EXPECT_EQ(tpl_peek(TPL_MEMORY, inMemory(image)), "S(is)f##");
    std::vector<uint32_t> lengths;
    EXPECT_EQ(tpl_peek(TPL_FILE, "image.tpl", {&lengths, "", {}}), "S(is)f##");
    EXPECT_EQ(lengths, (std::vector<uint32_t>{2, 3}));

    int32_t number = 0;
    char* name = nullptr;
    double real = 0;
    // The wanted format lists the values without the brackets of S, and f takes just the first of
    // the six reals.
    EXPECT_EQ(tpl_peek(TPL_FILE, "image.tpl", {nullptr, "isf", {&number, &name, &real}}), "S(is)f##");
    EXPECT_EQ(number, 42);
    EXPECT_EQ(takeText(name), "answer");
    EXPECT_EQ(real, 0.5);

    // Head, format and array lengths take 8 + 9 + 8 = 25 bytes and the number 4, so a cut at 30
    // leaves one byte of the length of the name.
    std::string cut = image.substr(0, 30), none = "tpl";
    const struct {
        int mode;
        TplPlace place;
        TplPeek wanted;
        std::string log;
    } cases[] = {
        {TPL_MEMORY,
         inMemory(cut),
         {nullptr, "is", {&number, &name}},
         "tpl_peek: tpl has insufficient length\n"},
        {TPL_MEMORY,
         inMemory(image),
         {nullptr, "if", {&number, &real}},
         "TPL_DATAPEEK format mismatches tpl iamge\n"},
        {TPL_MEMORY, inMemory(image), {nullptr, "S(i)", {&entry}}, "invalid TPL_DATAPEEK format: S(i)\n"},
        {TPL_MEMORY,
         inMemory(image),
         {&lengths, "i", {&number}},
         "TPL_FXLENS and TPL_DATAPEEK mutually exclusive\n"},
        {TPL_MEMORY, inMemory(none), {}, "not a valid tpl file\n"},
        {TPL_FILE,
         "none",
         {},
         "Couldn't open file none: No such file or directory\ntpl_peek failed for file none\n"},
        {TPL_DESCRIPTOR, 0, {}, "unsupported tpl_peek mode 2\n"},
    };
    for (const auto& c : cases) {
        EXPECT_FALSE(tpl_peek(c.mode, c.place, c.wanted));
        EXPECT_EQ(takeLog(), c.log);
    }
    // takeText had set name to null, so a failed peek that left a text behind would show here.
    EXPECT_FALSE(name);
}
