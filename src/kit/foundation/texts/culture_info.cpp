/*
 * Turns a language tag into an ICU locale and writes numbers and dates with it. The constructor
 * checks the tag and fixes the digits; after that the locale doesn't change. The formatter for a
 * format string is built when that string is first used and then kept with the culture, so a
 * pattern is parsed once and not at each call.
 */
#include "kit/foundation/texts/culture_info.h"

#include <charconv>
#include <unicode/datefmt.h>
#include <unicode/decimfmt.h>
#include <unicode/gregocal.h>
#include <unicode/numberformatter.h>
#include <unicode/region.h>
#include <unicode/smpdtfmt.h>

#include "engine/base/log.h"

namespace foundation {

namespace {

void Check(UErrorCode status, std::string_view what) {
    if (U_FAILURE(status)) throw engine::Error("Bad " + std::string(what) + ": " + u_errorName(status));
}

// The number of decimals in a format such as "N2" or "F2"; none for any other format.
std::optional<int> DecimalsOf(std::string_view format) {
    // "N2" gives 2. Text after the digits, as in "N2x", leaves end short of the format's end, so
    // the whole is then taken as a pattern, as is a lone "N".
    int decimals = 0;
    if (format.size() < 2 || (format[0] != 'N' && format[0] != 'F')) return std::nullopt;
    const auto [end, error] = std::from_chars(format.data() + 1, format.data() + format.size(), decimals);
    return error == std::errc() && end == format.data() + format.size() ? std::optional(decimals) : std::nullopt;
}

icu::number::LocalizedNumberFormatter MakeFormatter(const icu::Locale& locale, std::string_view format) {
    UErrorCode status = U_ZERO_ERROR;
    const std::unique_ptr<icu::NumberFormat> made(icu::NumberFormat::createInstance(locale, UNUM_DECIMAL, status));
    // Has to come before made is dereferenced, as ICU returns no object when it fails.
    Check(status, "number format");
    auto& decimal = dynamic_cast<icu::DecimalFormat&>(*made);
    // ICU would round halves to the even neighbour: with "F0", 2.5 would become 2, where this mode
    // gives 3, and -3 for -2.5.
    decimal.setRoundingMode(icu::NumberFormat::kRoundHalfUp);
    if (format.empty()) {
        decimal.setGroupingUsed(false);
        decimal.setMaximumFractionDigits(15);
    } else if (const std::optional<int> decimals = DecimalsOf(format)) {
        // In American English 1234.5 becomes "1,234.50" with "N2" and "1234.50" with "F2".
        decimal.setGroupingUsed(format[0] == 'N');
        decimal.setMinimumFractionDigits(*decimals);
        decimal.setMaximumFractionDigits(*decimals);
    } else {
        // A bad pattern leaves its error in status; the next ICU call does nothing on a failed
        // status, and the Check after it throws for both.
        decimal.applyPattern(icu::UnicodeString::fromUTF8(std::string(format)), status);
    }
    // The pointer belongs to decimal, which ends with this function. The call of sign below
    // returns a formatter of its own, which may outlive it.
    const icu::number::LocalizedNumberFormatter* formatter = decimal.toNumberFormatter(status);
    Check(status, "number format \"" + std::string(format) + "\"");
    // A negative number that is rounded to 0 gets no minus sign.
    return formatter->sign(UNUM_SIGN_NEGATIVE);
}

std::unique_ptr<icu::DateFormat> MakeDateFormat(const icu::Locale& locale, std::string_view format) {
    UErrorCode status = U_ZERO_ERROR;
    std::unique_ptr<icu::DateFormat> made(
        format.empty() ? icu::DateFormat::createDateTimeInstance(icu::DateFormat::kShort, icu::DateFormat::kMedium, locale)
                       : new icu::SimpleDateFormat(icu::UnicodeString::fromUTF8(std::string(format)), locale, status));
    Check(status, "date format \"" + std::string(format) + "\"");
    // The formatter works in GMT, so that the moment is written as it stands, whatever the device's time zone.
    made->setTimeZone(*icu::TimeZone::getGMT());
    // Early dates count as engine::DateTime has them, not by the calendar of their time: an unset one is the first day of year 1.
    if (const auto* const usual = dynamic_cast<const icu::GregorianCalendar*>(made->getCalendar())) {
        // The format gives out its calendar as const, so a copy is changed and handed back;
        // adoptCalendar takes ownership, hence the release. With ICU's usual change of calendars
        // in 1582, the first day of year 1 would be written as 3 January.
        std::unique_ptr<icu::GregorianCalendar> calendar(usual->clone());
        calendar->setGregorianChange(engine::TimeSpan{-engine::DateTime::k_unixEpochTicks}.TotalMilliseconds(), status);
        made->adoptCalendar(calendar.release());
    }
    return made;
}

}  // namespace

// Defined here so that the header needs no ICU. The const Format methods can fill the maps, as a
// unique_ptr doesn't pass its own constness on.
struct CultureInfo::Formats {
    icu::Locale locale;
    std::unordered_map<std::string, icu::number::LocalizedNumberFormatter> numbers;
    std::unordered_map<std::string, std::unique_ptr<icu::DateFormat>> dates;
};

CultureInfo::CultureInfo(std::string_view name) : m_formats(std::make_unique<Formats>()) {
    UErrorCode status = U_ZERO_ERROR;
    icu::Locale& locale = m_formats->locale;
    locale = icu::Locale::forLanguageTag(std::string(name), status);
    // ICU also accepts a well-formed tag of a language it doesn't know; the missing three-letter
    // code gives that away. An empty name has no such code either and is let through.
    const bool isKnown = U_SUCCESS(status) && (name.empty() || *locale.getISO3Language() != 0);
    if (isKnown && *locale.getCountry() != 0) icu::Region::getInstance(locale.getCountry(), status);
    // The check for a final hyphen refuses "en-", which ReplaceEnLocaleIfNeeded in languages.cpp
    // builds from a locale without a country and expects to fail.
    if (!isKnown || U_FAILURE(status) || name.ends_with('-')) throw engine::Error("There is no culture \"" + std::string(name) + "\"");
    m_tag = name;
    m_language = locale.getLanguage();
    // Keeps the digits at 0 to 9 where a locale has its own, as some Arabic ones do. Formatters
    // are made from this locale later, so they all get it; the tag stays as given.
    locale.setKeywordValue("numbers", "latn", status);
}

// Stands here because the unique_ptr can delete Formats only where that type is complete.
CultureInfo::~CultureInfo() = default;

const std::shared_ptr<const CultureInfo>& CultureInfo::InvariantCulture() {
    static const auto s_invariant = std::make_shared<const CultureInfo>("");
    return s_invariant;
}

// Starts from the tag and not from the stored locale, whose "numbers" keyword would show up in the
// name.
std::string CultureInfo::EnglishName() const {
    icu::UnicodeString name;
    std::string text;
    return icu::Locale(m_tag.c_str()).getDisplayName(icu::Locale::getEnglish(), name).toUTF8String(text);
}

std::string CultureInfo::FormatNumber(double value, std::string_view format) const {
    auto formatter = m_formats->numbers.find(std::string(format));
    if (formatter == m_formats->numbers.end()) {
        // When the format is bad, MakeFormatter throws before anything is stored.
        formatter = m_formats->numbers.emplace(format, MakeFormatter(m_formats->locale, format)).first;
    }
    UErrorCode status = U_ZERO_ERROR;
    std::string text;
    formatter->second.formatDouble(value, status).toString(status).toUTF8String(text);
    return text;
}

std::string CultureInfo::FormatDateTime(engine::DateTime dateTime, std::string_view format) const {
    std::unique_ptr<icu::DateFormat>& dates = m_formats->dates[std::string(format)];
    // The entry exists before its format is made; if that throws, the entry stays null and the
    // next call tries again.
    if (!dates) dates = MakeDateFormat(m_formats->locale, format);
    icu::UnicodeString text;
    // ICU counts milliseconds from the start of 1970: a day later is 86,400,000, and earlier dates
    // are negative.
    dates->format((dateTime - engine::DateTime{engine::DateTime::k_unixEpochTicks}).TotalMilliseconds(), text);
    std::string written;
    return text.toUTF8String(written);
}

}  // namespace foundation
