/*
 * Redirects the reporting hooks for the length of a test, and turns hex, images and unpacked texts
 * into strings that can be compared. Messages add up until takeLog or takeFatal hands them out and
 * empties the store, so each check sees just what is new. The hooks point into the fixture and
 * must not outlive it.
 */
#pragma once
#include "instance/tpl_image.h"
#include <gtest/gtest.h>

// Keeps what is reported through the hooks, and sets them back at the end.
struct TplTest : testing::Test {
    const TplHooks before = tplHooks;
    std::string log, fatal;

    TplTest() {
        tplHooks.log = [this](const std::string& text) { log += text; };
        tplHooks.fatal = [this](const std::string& text) { fatal += text; };
    }
    ~TplTest() override { tplHooks = before; }

    std::string takeLog() { return std::exchange(log, {}); }
    std::string takeFatal() { return std::exchange(fatal, {}); }
};

inline std::string fromHex(const std::string& hex) {
    std::string bytes;
    // Each byte takes two digits and a space, so a text put together from several literals needs a
    // space at the end of each but the last.
    for (size_t i = 0; i + 1 < hex.size(); i += 3) bytes += char(std::stoi(hex.substr(i, 2), nullptr, 16));
    return bytes;
}

inline std::string toText(const TplImage& image) { return {image.bytes.get(), image.size}; }
inline TplBuffer inMemory(std::string& bytes) { return {bytes.data(), uint32_t(bytes.size())}; }

inline std::string imageOf(const std::string& format, auto&&... variables) {
    TplImage image;
    EXPECT_EQ(tpl_jot(TPL_MEMORY, &image, format, variables...), 0);
    return toText(image);
}

// A text that was unpacked, which is then released.
inline std::string takeText(char*& text) {
    const std::string copy = text ? text : "(none)";
    tplHooks.release(std::exchange(text, nullptr));
    return copy;
}
