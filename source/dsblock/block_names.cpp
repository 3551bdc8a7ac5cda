/*
 * Translates between block names and numbers, which count from 1, and builds the names of a
 * block's subroutines; on failure the results are left untouched.
 */
#include "dsblock/block_names.h"
#include "messages/numbered_messages.h"
#include <algorithm>
#include <iterator>

static const std::string blocks[] = {"dsblock"};
static const int blockCount = int(std::size(blocks));

static std::string withoutPadding(const std::string& name) {
    // For a name of blanks only, the search gives npos, and npos + 1 wraps to 0, so the result is
    // empty and means the last block.
    return name.substr(0, name.find_last_not_of(' ') + 1);
}

int blockNumberByName(const std::string& name, int& number) {
    const std::string wanted = withoutPadding(name);
    const auto found = wanted.empty() ? std::end(blocks) - 1 : std::ranges::find(blocks, wanted);
    if (found == std::end(blocks)) {
        dserru_(2, 1011, {}, {}, {wanted});
        return 1;
    }
    number = int(found - blocks) + 1;
    return 0;
}

int blockNameByNumber(int number, std::string& name) {
    if (number < 1 || number > blockCount) {
        dserru_(2, 1010, {}, {number, blockCount});
        return 1;
    }
    name = blocks[number - 1];
    return 0;
}

int blockSubroutineNames(int number, std::span<std::string> names) {
    static const std::string letters = "BCFGHJKPSTV";
    if (names.size() < letters.size()) {
        dserru_(2, 1009, {}, {int(names.size()), int(letters.size())});
        return 1;
    }
    std::string block;
    if (blockNameByNumber(number, block)) return 1;
    // Gives eleven names, from "dsblockB" to "dsblockV"; further entries of a longer span keep
    // their values.
    for (size_t i = 0; i < letters.size(); i++) names[i] = block + letters[i];
    return 0;
}
