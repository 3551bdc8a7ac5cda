/*
 * Writes the numbers of a record into a row of doubles and reads them back in the same order.
 * visitFields hands the fields to the call operator, and restoring tells visit whether to append a
 * number or to take the next one. The row holds no names or types, so restore needs the kind of
 * record that was stored last.
 */
#pragma once
#include "visit_fields.h"
#include <type_traits>
#include <vector>

// The fields of a record as a row of numbers, and back.
class StoredFields {
public:
    template <class Record> void store(Record& record) {
        numbers.clear();
        restoring = false;
        visitFields(record, *this);
    }
    template <class Record> void restore(Record& record) {
        next = 0;
        restoring = true;
        visitFields(record, *this);
    }
    template <class... Fields> void operator()(Fields&... fields) { (visit(fields), ...); }

private:
    std::vector<double> numbers;
    size_t next = 0;
    bool restoring = false;

    template <class Field> void visit(Field& field) {
        if constexpr (std::is_arithmetic_v<Field> || std::is_enum_v<Field>) {
            if (restoring)
                field = Field(numbers[next++]);
            else
                numbers.push_back(double(field));
        } else if constexpr (requires { field.resize(1); }) {
            // The length goes into the row ahead of the elements, so that restoring can resize
            // first; when storing, the resize changes nothing.
            size_t size = field.size();
            visit(size);
            field.resize(size);
            for (auto& element : field) visit(element);
        } else {
            visitParts(field, *this);
        }
    }
};
