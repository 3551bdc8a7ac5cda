/*
 * Handles texts as fields padded with blanks and finds names in lists. The positions come from
 * adding 1 to the result of a find, whose npos turns into 0 for a blank text. termMatchName relies
 * on textMatchName to leave index at 0 unless there is an exact entry or a single abbreviation.
 */
#include "messages/fixed_text.h"
#include <algorithm>

int textFirstNonBlank(const std::string& text) { return int(text.find_first_not_of(' ') + 1); }
int textLastNonBlank(const std::string& text) { return int(text.find_last_not_of(' ') + 1); }
int textLength(const std::string& text) { return std::max(textLastNonBlank(text), 1); }

std::string textCopyToBuffer(int capacity, const std::string& text) {
    const std::string part = text.substr(0, std::max(capacity - 2, 0));
    return part.substr(0, textLength(part));
}

NameMatch textMatchName(const std::string& name, const std::vector<std::string>& list, int& index) {
    const std::string wanted = name.substr(0, textLastNonBlank(name));
    int abbreviated = 0;
    index = 0;
    for (int i = 0; i < int(list.size()); i++) {
        if (wanted == list[i].substr(0, textLastNonBlank(list[i]))) {
            index = i + 1;
            return NameMatch::exact;
        }
        // The search goes on after an abbreviation, because a later exact entry wins: END in the
        // list ENDING, END gives 2.
        if (!wanted.empty() && list[i].starts_with(wanted)) {
            index = i + 1;
            abbreviated++;
        }
    }
    if (abbreviated == 1) return NameMatch::abbreviation;
    index = 0;
    return abbreviated ? NameMatch::ambiguous : NameMatch::notFound;
}

int termMatchName(std::string& name, int selector, const std::vector<std::string>& list, int& index) {
    textMatchName(name, list, index);
    if (index == 0) return 2;
    // The next entry wraps around: of 3 entries, index 3 gives 3 % 3 + 1 = 1.
    if (selector < 0) index = index % int(list.size()) + 1;
    if (selector != 0) name = list[index - 1];
    return 0;
}
