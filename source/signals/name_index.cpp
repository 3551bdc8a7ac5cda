/*
 * Keeps the hashes of names with their positions in an open table; spaces in a name do not count.
 * At least half of the places stay free, so the search for a free one ends.
 */
#include "signals/name_index.h"
#include <bit>

bool sigNamesEqual(std::string_view a, std::string_view b) {
    size_t i = 0, j = 0;
    while (true) {
        while (i < a.size() && a[i] == ' ') i++;
        while (j < b.size() && b[j] == ' ') j++;
        if (i == a.size() || j == b.size()) return i == a.size() && j == b.size();
        if (a[i++] != b[j++]) return false;
    }
}

// Skips spaces as sigNamesEqual does: "a b" and "ab" are equal there and need the same hash.
uint32_t NameIndex::hashOf(std::string_view name) {
    uint64_t hash = 0, eight = 0;
    int length = 0;
    const auto mix = [&] {
        hash = (hash ^ eight) * 0x9E3779B97F4A7C15;
        hash ^= hash >> 32;
        eight = 0;
    };
    for (const char c : name) {
        if (c == ' ') continue;
        eight = eight << 8 | uint8_t(c);
        if (++length % 8 == 0) mix();
    }
    mix();
    return uint32_t(hash);
}

void NameIndex::reserve(size_t names) {
    if (2 * names <= places.size()) return;
    std::vector<Place> fewer(std::bit_ceil(2 * names));
    places.swap(fewer);
    // Of equal names the earlier one must stay in front.
    std::vector<Place> inOrder(this->names);
    for (const Place& place : fewer)
        if (place.position >= 0) inOrder[place.position] = place;
    for (const Place& place : inOrder) insert(place);
}

void NameIndex::insert(Place place) {
    size_t i = place.hash & mask();
    while (places[i].position >= 0) i = (i + 1) & mask();
    places[i] = place;
}

void NameIndex::add(std::string_view name) {
    // The first name makes 4 places. The third needs 2 * 3 = 6, so reserve(6) makes bit_ceil(12) =
    // 16, and growing stays rare.
    if (2 * size_t(names + 1) > places.size()) reserve(2 * size_t(names + 1));
    insert({hashOf(name), names++});
}
