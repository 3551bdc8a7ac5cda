/*
 * Takes a record apart into three flat lists of reals, integers and bytes, and puts it together
 * again. StateVisitor walks through the fields and hands each value to a Values type, which
 * counts, appends or reads back. No names or positions are stored, so storing and restoring must
 * visit the same fields in the same order. storeState makes two passes, one to find the sizes and
 * one to copy.
 */
#pragma once
#include "visit_fields.h"
#include <cstdint>
#include <cstring>
#include <span>
#include <stdexcept>
#include <string>
#include <type_traits>
#include <vector>

// The fields of a record by value, in the order in which visitFields hands them over.
struct StoredState {
    std::vector<double> reals;
    std::vector<int32_t> integers;    // with the lengths of texts and vectors
    std::vector<char> bytes;

    size_t size() const { return reals.size() + integers.size() + bytes.size(); }
};

// What a visitor does with values of one type.
struct CountValues {
    size_t reals = 0, integers = 0, bytes = 0;
    void pass(const double*, size_t count) { reals += count; }
    void pass(const int32_t*, size_t count) { integers += count; }
    void pass(const char*, size_t count) { bytes += count; }
};

struct StoreValues {
    StoredState& state;
    void pass(const double* values, size_t count) { append(state.reals, values, count); }
    void pass(const int32_t* values, size_t count) { append(state.integers, values, count); }
    void pass(const char* values, size_t count) { append(state.bytes, values, count); }

    // A count of 0 adds nothing, so the address of an empty vector may be null.
    template <class T> static void append(std::vector<T>& to, const T* values, size_t count) {
        if (count == 1)
            to.push_back(*values);
        else
            to.insert(to.end(), values, values + count);
    }
};

struct RestoreValues {
    std::span<const double> reals;
    std::span<const int32_t> integers;
    std::span<const char> bytes;
    void pass(double* values, size_t count) { take(reals, values, count); }
    void pass(int32_t* values, size_t count) { take(integers, values, count); }
    void pass(char* values, size_t count) { take(bytes, values, count); }

    // Moves the front of the span on: after 3 of 5 values have been taken, 2 are left for the next
    // call. The length is tested before anything is copied.
    template <class T> static void take(std::span<const T>& from, T* values, size_t count) {
        if (count > from.size()) throw std::length_error("the stored state is too short");
        if (count > 0) std::memcpy(values, from.data(), count * sizeof(T));
        from = from.subspan(count);
    }
};

// Takes records apart into such values.
template <class Values> class StateVisitor {
public:
    explicit StateVisitor(const Values& values, size_t longest = SIZE_MAX)
        : values(values), longest(longest) {}
    // The comma fold goes from left to right, which keeps the order of the fields.
    void operator()(auto&... fields) { (visit(fields), ...); }
    Values values;

private:
    const size_t longest;    // length that makes sense

    void visit(double& value) { values.pass(&value, 1); }
    void visit(int32_t& value) { values.pass(&value, 1); }
    // The number of bytes is not stored, so the span must have the same size when the state is
    // restored.
    void visit(const std::span<std::byte>& bytes) {
        values.pass(reinterpret_cast<char*>(bytes.data()), bytes.size());
    }
    template <class Field> void visit(Field& field) {
        // Small types travel as int32_t. An unsigned 3000000000 is stored as -1294967296 and
        // converted back to the same value. When counting or storing, the field just gets its own
        // value again.
        if constexpr (std::is_arithmetic_v<Field> || std::is_enum_v<Field>) {
            static_assert(sizeof(Field) <= sizeof(int32_t) && !std::is_floating_point_v<Field>);
            int32_t value = int32_t(field);
            values.pass(&value, 1);
            field = Field(value);
        } else if constexpr (requires { field.resize(1); }) {
            visitElements(field);
        } else {
            visitParts(field, *this);
        }
    }

    // A vector that has the right length stays where it is.
    void visitElements(auto& vector) {
        // Only RestoreValues changes the length. Two texts "ab" and "c" give the integers 2, 2, 1
        // and the bytes abc.
        int32_t length = int32_t(vector.size());
        values.pass(&length, 1);
        if (size_t(length) != vector.size()) {
            // Stops a wrong length before resize asks for memory: with 40 stored values in all, 41
            // or -1 is refused.
            if (length < 0 || size_t(length) > longest) throw std::length_error("impossible length");
            vector.resize(length);
        }
        // Doubles, int32_t and char go as one block, other elements one by one. The address is
        // taken after resize, which may have moved the vector.
        if constexpr (requires { values.pass(vector.data(), 1); })
            values.pass(vector.data(), vector.size());
        else
            for (auto& element : vector) visit(element);
    }
};

// Uses the memory of the state again if there is enough.
void storeState(StoredState& state, auto& record) {
    StateVisitor count{CountValues{}};
    visitFields(record, count);
    state.reals.clear();
    state.reals.reserve(count.values.reals);
    state.integers.clear();
    state.integers.reserve(count.values.integers);
    state.bytes.clear();
    state.bytes.reserve(count.values.bytes);
    StateVisitor store{StoreValues{state}};
    visitFields(record, store);
}

// The spans point into the state, which must not change meanwhile. If it throws, the fields
// visited before already have their new values.
void restoreState(const StoredState& state, auto& record) {
    StateVisitor restore{RestoreValues{state.reals, state.integers, state.bytes}, state.size()};
    visitFields(record, restore);
}
