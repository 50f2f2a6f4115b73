/*
 * Changes the case of text, compares it and trims it byte by byte, without asking the locale.
 */
#include "engine/base/text.h"

#include <algorithm>

namespace engine {

namespace {

char UpperLetter(char c) { return c >= 'a' && c <= 'z' ? static_cast<char>(c - 'a' + 'A') : c; }
char LowerLetter(char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c - 'A' + 'a') : c; }

}  // namespace

std::string ToUpper(std::string_view text) {
    std::string upper(text);
    std::transform(upper.begin(), upper.end(), upper.begin(), UpperLetter);
    return upper;
}

std::string ToLower(std::string_view text) {
    std::string lower(text);
    std::transform(lower.begin(), lower.end(), lower.begin(), LowerLetter);
    return lower;
}

bool IsSameIgnoringCase(std::string_view a, std::string_view b) {
    // Given both ends, std::equal also compares the lengths, so "ab" and "abc" differ.
    return std::equal(a.begin(), a.end(), b.begin(), b.end(), [](char x, char y) { return LowerLetter(x) == LowerLetter(y); });
}

std::string_view Trim(std::string_view text) {
    constexpr std::string_view k_blanks = " \t\r\n\v\f";
    const std::size_t first = text.find_first_not_of(k_blanks);
    // For " a b\n" first is 1 and the last letter is at 3, so 3 - 1 + 1 = 3 characters remain. The
    // result points into the caller's text.
    return first == text.npos ? std::string_view() : text.substr(first, text.find_last_not_of(k_blanks) - first + 1);
}

}  // namespace engine
