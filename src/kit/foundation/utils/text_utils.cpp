/*
 * Cleans, shortens and hashes UTF-8 texts and splits parameter strings into maps. Cleaning and
 * cutting work on the bytes themselves, while digits and hashes go through ICU's UTF-16 form. The
 * functions keep no state between calls.
 */
#include "kit/foundation/utils/text_utils.h"

#include <fmt/core.h>
#include <unicode/uchar.h>
#include <unicode/unistr.h>

namespace foundation {

namespace {

std::string_view Trimmed(std::string_view text) {
    constexpr std::string_view k_blanks = " \t\r\n\v\f";
    const std::size_t begin = text.find_first_not_of(k_blanks);
    // A text of blanks alone ends here, as substr would throw for a start at npos.
    if (begin == text.npos) return {};
    return text.substr(begin, text.find_last_not_of(k_blanks) + 1 - begin);
}

}  // namespace

std::string StripControlChars(std::string_view text) {
    std::string stripped;
    for (const unsigned char c : text) {
        // The byte is unsigned, so the bytes of a multi-byte character lie above 0x7F and are
        // dropped together.
        if (c >= 0x20 && c <= 0x7F) stripped += static_cast<char>(c);
    }
    return stripped;
}

std::string Truncate(std::string_view text, std::size_t length, std::string_view truncatedSuffix) {
    if (text.empty()) return {};
    std::size_t characters = 0, end = 0;
    for (; end < text.size(); ++end) {
        // UTF-8 continuation bytes look like 10xxxxxx. Counting only first bytes keeps a character
        // whole: "añb" cut to 2 stops before "b", after three bytes.
        const bool isFirstByte = (text[end] & 0xC0) != 0x80;
        if (isFirstByte && characters++ == length) break;
    }
    std::string truncated(text.substr(0, end));
    if (characters >= length && length > 0) truncated += truncatedSuffix;
    return truncated;
}

std::string WithPlainDigits(std::string_view text) {
    auto written = icu::UnicodeString::fromUTF8(icu::StringPiece(text.data(), static_cast<std::int32_t>(text.size())));
    for (std::int32_t i = 0; i < written.length(); ++i) {
        if (const std::int32_t digit = u_charDigitValue(written[i]); digit >= 0) written.setCharAt(i, static_cast<char16_t>('0' + digit));
    }
    std::string plain;
    return written.toUTF8String(plain);
}

std::uint32_t GetStableHashCode(std::string_view text) {
    constexpr std::uint32_t k_factor = 0x45D9F3B;
    const auto units = icu::UnicodeString::fromUTF8(icu::StringPiece(text.data(), static_cast<std::int32_t>(text.size())));
    std::uint32_t hash = 0;
    for (std::int32_t i = 0; i < units.length(); ++i) {
        // The hash so far goes into each step, so the order of the units matters. Unsigned
        // arithmetic wraps the same way everywhere; an empty text gives 0.
        std::uint32_t x = hash + units[i];
        x = (x ^ (x >> 16)) * k_factor;
        x = (x ^ (x >> 16)) * k_factor;
        hash = x ^ (x >> 16);
    }
    return hash;
}

ParamStringUtils::Parameters ParamStringUtils::CreateDictionaryFromParamString(std::string_view text, char separator, char assignment) {
    Parameters parameters;
    PopulateDictionaryFromParamString(parameters, text, separator, assignment, true);
    return parameters;
}

void ParamStringUtils::PopulateDictionaryFromParamString(Parameters& parameters, std::string_view text, char separator, char assignment,
                                                         bool trim) {
    while (!text.empty()) {
        const std::size_t end = std::min(text.find(separator), text.size());
        const std::string_view piece = text.substr(0, end);
        // The last piece has no separator behind it, so the step is capped at what is left. With
        // "a=1;b=2" the first pass leaves "b=2", the second nothing.
        text.remove_prefix(std::min(end + 1, text.size()));

        const std::size_t middle = piece.find(assignment);
        if (middle == piece.npos || middle == 0 || middle == piece.size() - 1) continue;
        const std::string_view name = piece.substr(0, middle), value = piece.substr(middle + 1);
        // Names that were in the map before the call count as repeated too. Pairs added before the
        // error stay in the map.
        if (!parameters.TryAdd(trim ? Trimmed(name) : name, std::string(trim ? Trimmed(value) : value))) {
            throw engine::Error(fmt::format("The parameter \"{}\" is given twice", name));
        }
    }
}

}  // namespace foundation
