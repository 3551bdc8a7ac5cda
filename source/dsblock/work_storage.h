#pragma once
#include <span>
#include <variant>
#include <vector>

// Work arrays of an instance. Each has a number as its handle; 0 stands for none.
struct WorkStorage {
    std::vector<std::variant<std::monostate, std::vector<double>, std::vector<int>, std::vector<char>>>
        arrays;
};

// Allocates arrays of zeros. Type 3: reals, 6: characters, 1, 2, 4, 5: integers. Returns 0, or 1 for a length
// below 1, 2 for another type, 3 without memory; the arrays before that one can be used.
int workAlloc(std::vector<int>& handles, const std::vector<int>& lengths, int type);
void workFree(const std::vector<int>& handles);

// Empty for handle 0 and for arrays of another type.
std::span<double> workReals(int handle);
std::span<int> workInts(int handle);
std::span<char> workTexts(int handle);
