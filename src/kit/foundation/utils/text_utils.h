#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/ordered.h"

namespace foundation {

// Drops every character outside 0x20 to 0x7F, and with them every letter that is not ASCII.
std::string StripControlChars(std::string_view text);

// Cuts a text of at least so many characters to that length and adds the suffix, unless nothing is left of it.
std::string Truncate(std::string_view text, std::size_t length, std::string_view truncatedSuffix);

// The text with the digits of all scripts as 0 to 9.
std::string WithPlainDigits(std::string_view text);

// A hash of the text's UTF-16 units, the same on every device and in every run.
std::uint32_t GetStableHashCode(std::string_view text);

// "a=1;b=2" as a map. What has no text on both sides of the assignment is left out; a repeated name is an error.
class ParamStringUtils {
public:
    using Parameters = engine::OrderedMap<std::string, std::string>;

    static Parameters CreateDictionaryFromParamString(std::string_view text, char separator, char assignment);
    static void PopulateDictionaryFromParamString(Parameters& parameters, std::string_view text, char separator, char assignment,
                                                  bool trim);
};

}  // namespace foundation
