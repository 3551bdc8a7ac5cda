#pragma once
#include <concepts>
#include <cstddef>
#include <tuple>
#include <type_traits>
#include <utility>

// A record that is copied or stored whole has a function visitFields(record, visitor), which hands all its
// fields to the visitor:
//     void visitFields(Solution& s, auto&& visitor) { visitEach(s, visitor, s.older, s.newer); }
// A field that is missing there doesn't compile. Those that a copy goes without stand in leftOut(). A base
// counts as one field: static_cast<Base&>(record).
template <size_t fields> struct LeftOut {};
template <class... Fields> LeftOut<sizeof...(Fields)> leftOut(const Fields&...) { return {}; }

template <class Field> struct Visited {
    static constexpr size_t count = 1;
    static void handOver(auto& visitor, Field& field) { visitor(field); }
};
template <size_t fields> struct Visited<LeftOut<fields>> {
    static constexpr size_t count = fields;
    static void handOver(auto&, LeftOut<fields>&) {}
};

// Whether a record can be made of so many values. AnyField converts to all of them.
struct AnyField {
    explicit AnyField(size_t);
    template <class T> operator T() const;
};
template <class Record, size_t... i> consteval bool takes(std::index_sequence<i...>) {
    return requires { Record{AnyField(i)...}; };
}
template <class Record, size_t count>
inline constexpr bool hasFields = takes<Record>(std::make_index_sequence<count>()) &&
                                  !takes<Record>(std::make_index_sequence<count + 1>());

template <class Record, class Visitor, class... Fields>
void visitEach(const Record&, Visitor& visitor, Fields&&... fields) {
    constexpr size_t count = (0 + ... + Visited<std::remove_cvref_t<Fields>>::count);
    static_assert(hasFields<Record, count>,
                  "visitFields must name each field of the record once, or put it into leftOut()");
    (Visited<std::remove_cvref_t<Fields>>::handOver(visitor, fields), ...);
}

// For visitors: hands over the parts of a field. What a type derived from a record adds would be lost in the
// record's own visitFields, so that one is refused.
template <class Record> struct Exactly { template <std::same_as<Record> Same> operator Same&() const; };
template <class Field, class Visitor> void visitParts(Field& field, Visitor& visitor) {
    if constexpr (requires { std::tuple_size<Field>::value; }) {
        for (auto& element : field) visitor(element);
    } else {
        static_assert(
            requires(Exactly<Field> exactly) { visitFields(exactly, visitor); },
            "a record needs a visitFields of its own, not that of its base");
        visitFields(field, visitor);
    }
}
