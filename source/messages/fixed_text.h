#pragma once
#include <string>
#include <vector>

// Texts as fields: blanks at their end do not count, and positions count from 1.

int textFirstNonBlank(const std::string& text);    // 0: all blank
int textLastNonBlank(const std::string& text);
int textLength(const std::string& text);    // at least 1

// What a line with room for so many characters, line end and closing zero included, takes of a text.
std::string textCopyToBuffer(int capacity, const std::string& text);

enum class NameMatch { notFound = 1, ambiguous, abbreviation, exact };
NameMatch textMatchName(const std::string& name, const std::vector<std::string>& list, int& index);

// Finds the index of a name that may be abbreviated. With a selector above 0 the whole name comes back, with
// one below 0 the next of the list. Returns 0, or 2 when the name leads to no entry.
int termMatchName(std::string& name, int selector, const std::vector<std::string>& list, int& index);
