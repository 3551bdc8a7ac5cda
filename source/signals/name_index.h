#pragma once
#include <cstdint>
#include <string_view>
#include <vector>

bool sigNamesEqual(std::string_view a, std::string_view b);    // blanks do not count

// Finds names of a list by their characters that are not blanks.
class NameIndex {
public:
    void reserve(size_t names);
    void add(std::string_view name);    // the next one of the list
    int size() const { return names; }

    // The first position whose name is the same by the caller's rule, or -1. Names that are the same must be
    // equal without their blanks.
    template <class Same> int find(std::string_view name, const Same& same) const {
        const uint32_t hash = hashOf(name);
        for (size_t i = hash & mask(); !places.empty() && places[i].position >= 0; i = (i + 1) & mask())
            if (places[i].hash == hash && same(places[i].position)) return places[i].position;
        return -1;
    }

private:
    struct Place {
        uint32_t hash = 0;
        int32_t position = -1;
    };
    std::vector<Place> places;    // a power of two, at most half of them taken
    int names = 0;

    size_t mask() const { return places.size() - 1; }
    static uint32_t hashOf(std::string_view name);
    void insert(Place place);
};
