#pragma once
#include <clocale>
#include <cstdlib>
#include <gtest/gtest.h>

// As long as it lives, the process has a locale that writes numbers with a comma.
struct CommaLocale {
    CommaLocale() {
        setenv("LOCPATH", LOCALES, 1);
        EXPECT_TRUE(std::setlocale(LC_ALL, "de_DE.UTF-8"));
        EXPECT_STREQ(std::localeconv()->decimal_point, ",");
    }
    ~CommaLocale() { std::setlocale(LC_ALL, "C"); }
};
