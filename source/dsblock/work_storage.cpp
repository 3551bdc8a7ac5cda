/*
 * Keeps the work arrays of the running instance and hands them out by number. workAlloc puts each
 * array into a place of the list and gives that place, counted from 1, as its handle. workFree
 * empties the place for the next array, so an old handle may later name a different one. The views
 * look up handle and type and refer to the stored elements without a copy.
 */
#include "dsblock/work_storage.h"
#include "instance/sim_instance.h"
#include <algorithm>
#include <new>

static int complain(int error, const char* format, int value) {
    std::fprintf(stderr, format, value);
    return error;
}

// The handle of a new array, in the place of one that was freed if there is any.
template <class T> static int store(std::vector<T> array) {
    auto& arrays = simInstance().work.arrays;
    const auto unused = [](const auto& a) { return a.index() == 0; };
    auto place = std::find_if(arrays.begin(), arrays.end(), unused);
    // Growing the list moves the vectors but not their elements, so earlier views stay valid.
    if (place == arrays.end()) place = arrays.emplace(place);
    *place = std::move(array);
    return int(place - arrays.begin()) + 1;
}

int workAlloc(std::vector<int>& handles, const std::vector<int>& lengths, int type) {
    // After a failure the handles not reached are 0, which workFree skips.
    handles.assign(lengths.size(), 0);
    for (size_t i = 0; i < lengths.size(); i++) {
        const int length = lengths[i];
        if (length <= 0) return complain(1, "Storage to be allocated is zero or negativ (len=%d).\n", length);
        if (type < 1 || type > 6)
            return complain(2, "Storage type (= %d) to be allocated must be 1, 2, 3, 4.\n", type);
        try {
            if (type == 3)
                handles[i] = store(std::vector<double>(length));
            else if (type == 6)
                handles[i] = store(std::vector<char>(length));
            else
                handles[i] = store(std::vector<int>(length));
        } catch (const std::bad_alloc&) {
            return complain(3, "Not possible to allocate storage for %d numeric elements.\n", length);
        }
    }
    return 0;
}

void workFree(const std::vector<int>& handles) {
    auto& arrays = simInstance().work.arrays;
    for (const int handle : handles)
        if (handle > 0 && handle <= int(arrays.size())) arrays[handle - 1] = {};
}

template <class T> static std::span<T> view(int handle) {
    auto& arrays = simInstance().work.arrays;
    if (handle < 1 || handle > int(arrays.size())) return {};
    // Null for a freed place as well as for another type.
    auto* array = std::get_if<std::vector<T>>(&arrays[handle - 1]);
    return array ? std::span<T>(*array) : std::span<T>();
}
std::span<double> workReals(int handle) { return view<double>(handle); }
std::span<int> workInts(int handle) { return view<int>(handle); }
std::span<char> workTexts(int handle) { return view<char>(handle); }
