/*
 * Turns a message number and its values into a text and reports it through simMessage. The
 * numbered functions name their table and index, print falls back to text 0 for an index outside
 * the table, and dserrFormat replaces the placeholders. The texts are not handed to printf, so a
 * placeholder without a value stays as it stands.
 */
#include "messages/numbered_messages.h"
#include "messages/log.h"
#include "messages/text_format.h"
#include <span>

int dserrFormat(int level, const std::string& format, const std::vector<double>& reals,
                const std::vector<int>& ints, const std::vector<std::string>& strings) {
    auto real = reals.begin();
    auto integer = ints.begin();
    auto string = strings.begin();
    std::string text;
    for (size_t i = 0; i < format.size(); i++) {
        if (format[i] != '%') {
            text += format[i];
            continue;
        }
        // i++ moves to the letter, and the loop then passes it. A lone % at the end is kept as it
        // is. With the integer 3 and no reals, "%d of %e" becomes "3 of %e".
        const std::string placeholder = format.substr(i++, 2);
        if (placeholder == "%d" && integer != ints.end())
            text += std::to_string(*integer++);
        else if (placeholder == "%e" && real != reals.end())
            text += clocSprintf("%e", *real++);
        else if (placeholder == "%s" && string != strings.end())
            text += *string++;
        else
            text += placeholder;
    }
    return simMessage(level, text);
}

static void print(std::span<const char* const> texts, int level, int number, int index,
                  const std::vector<double>& reals, const std::vector<int>& ints,
                  const std::vector<std::string>& strings = {}) {
    // Index 0 takes the fallback as well, since text 0 needs the number as its value.
    if (index > 0 && index < int(texts.size()))
        dserrFormat(level, texts[index], reals, ints, strings);
    else
        dserrFormat(level, texts[0], {}, {number});
}

int rpderr_(int number, const std::vector<double>& reals, const std::vector<int>& ints) {
    const bool warning = number == 34 || number == 36 || number == 50;
    print(rpderrTexts, warning ? 1 : 2, number, number, reals, ints);
    return 1;
}
int dserrs_(int level, int number, const std::vector<double>& reals, const std::vector<int>& ints,
            const std::vector<std::string>& strings) {
    print(dserrsTexts, level, number, number, reals, ints, strings);
    return 0;
}
int dserru_(int level, int number, const std::vector<double>& reals, const std::vector<int>& ints,
            const std::vector<std::string>& strings) {
    // 1003 takes text 3, while the fallback still shows the full number.
    print(dserruTexts, level, number, number - 1000, reals, ints, strings);
    return 0;
}
int dserrr_(int level, int number, const std::vector<double>& reals, const std::vector<int>& ints,
            const std::vector<std::string>& strings) {
    print(dserrrTexts, level, number, number, reals, ints, strings);
    return 0;
}
