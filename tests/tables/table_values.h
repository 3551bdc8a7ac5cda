#pragma once
#include "dsmodel/model_error.h"
#include "matrixop/matrixop.h"
#include <gtest/gtest.h>
#include <memory>

inline RealArray matrix(int columns, std::initializer_list<double> values) {
    return RealView(RealVectorConstruct(values).data, {int(values.size()) / columns, columns});
}

// The text of the model error that an action ends with.
std::string errorOf(auto action) {
    try {
        action();
    } catch (const ModelError& error) {
        return error.text;
    }
    ADD_FAILURE() << "No error";
    return "";
}

// A table that is closed at the end of the test.
template <class Table> auto owned(Table* table, void (*close)(Table*)) {
    return std::unique_ptr<Table, void (*)(Table*)>(table, close);
}
