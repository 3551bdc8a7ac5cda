/*
 * Writes a double with the fewest digits that read back unchanged; 3 becomes 3.0.
 */
#include "functions/literal.h"
#include <charconv>

Literal::operator std::string() const {
    char text[32];
    const std::string digits(text, std::to_chars(text, std::end(text), value).ptr);
    return digits.find_first_of(".e") == std::string::npos ? digits + ".0" : digits;
}
