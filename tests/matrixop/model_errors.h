#pragma once
#include "dsmodel/model_error.h"
#include <gtest/gtest.h>

// The action must fail with this message and condition.
inline void expectFailure(const char* condition, const char* message, auto action) {
    try {
        action();
        ADD_FAILURE() << "No error: " << message;
    } catch (const ModelError& error) {
        EXPECT_EQ(error.text, std::string("  ") + message + "\n  Failed condition: " + condition + "\n");
    }
}
