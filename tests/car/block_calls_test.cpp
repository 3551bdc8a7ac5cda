/*
 * Sets up and starts the car through ModelUnderTest; a setUp other than 0 ends the test before
 * start is tried.
 */
#include "car_model.h"
#include "dsblock/model_under_test.h"
#include <gtest/gtest.h>

TEST(CarBehindBlockCalls, SetsUpAndStarts) {
    ModelUnderTest car(carModel());
    ASSERT_EQ(car.setUp(), 0) << car.messages;
    EXPECT_EQ(car.start(), 0) << car.messages;
    EXPECT_GE(car.runs, 2);
    EXPECT_EQ(car.values(blockF).size(), size_t(car.setup.NX));
    EXPECT_EQ(car.status, 0) << car.messages;
}
