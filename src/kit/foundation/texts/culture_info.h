#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/base/date_time.h"

namespace foundation {

// How a language, or a country's form of it, writes numbers and dates. Digits are always 0 to 9.
class CultureInfo {
public:
    // Makes the culture of a tag such as "en-US" or "zh-Hans"; throws when there is no such language or country.
    explicit CultureInfo(std::string_view name);
    ~CultureInfo();

    // The way of writing that is bound to no language.
    static const std::shared_ptr<const CultureInfo>& InvariantCulture();

    const std::string& IetfLanguageTag() const { return m_tag; }
    // The language's name in English: "Spanish (Latin America)".
    std::string EnglishName() const;
    // The language without its country: "es" of "es-419".
    const std::string& TwoLetterISOLanguageName() const { return m_language; }

    // Writes a number. The format is "N2" for grouped digits with two decimals, "F2" for ungrouped ones, or a pattern such as "00" or
    // "#,##0.##"; without one the text is what the number needs. Halves are rounded away from zero.
    std::string FormatNumber(double value, std::string_view format = {}) const;

    // Writes a date. The format is a pattern such as "d MMMM yyyy"; without one it is date and time as is usual.
    std::string FormatDateTime(engine::DateTime dateTime, std::string_view format = {}) const;

private:
    struct Formats;

    std::string m_tag;
    std::string m_language;
    std::unique_ptr<Formats> m_formats;
};

}  // namespace foundation
