/*
 * Checks that environment variables are read back unchanged, that an unset one differs from an
 * empty one by exists, and that the time given is local.
 */
#include "library/environment.h"
#include "tables/table_values.h"
#include <ctime>

namespace {

TEST(Environment, Variables) {
    ModelicaInternal_setenv("QARVION_TEST", "a\\b/c", 1);
    const EnvironmentValue set = ModelicaInternal_getenv("QARVION_TEST", 1);
    EXPECT_STREQ(set.value, "a\\b/c");
    EXPECT_EQ(set.exists, 1);
    const EnvironmentValue unset = ModelicaInternal_getenv("QARVION_NOT_SET", 1);
    EXPECT_STREQ(unset.value, "");
    EXPECT_EQ(unset.exists, 0);
    EXPECT_EQ(errorOf([] { ModelicaInternal_setenv("a=b", "c", 0); }),
              "Not possible to set environment variable:\nInvalid argument");
}

TEST(Environment, TimeIsLocal) {
    int ms;
    std::tm t{};
    // Leaves it to mktime to find out whether summer time applies.
    t.tm_isdst = -1;
    ModelicaInternal_getTime(&ms, &t.tm_sec, &t.tm_min, &t.tm_hour, &t.tm_mday, &t.tm_mon, &t.tm_year);
    // std::tm counts months from 0 and years from 1900, unlike the values received.
    t.tm_mon -= 1;
    t.tm_year -= 1900;
    EXPECT_NEAR(double(std::mktime(&t)), double(std::time(nullptr)), 2);
    EXPECT_TRUE(ms >= 0 && ms < 1000);
}

}    // namespace
