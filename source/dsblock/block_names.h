#pragma once
#include <span>
#include <string>

// The names of the blocks and of what can be called of them. Results: 0, or 1 after a message.

int blockNumberByName(const std::string& name, int& number);    // without a name the last block
int blockNameByNumber(int number, std::string& name);
int blockSubroutineNames(int number, std::span<std::string> names);
