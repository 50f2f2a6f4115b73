#pragma once

#include <memory>
#include <string>

#include "engine/base/date_time.h"
#include "kit/foundation/texts/culture_info.h"

namespace foundation {

class TextLocalisationManager;

// Writes amounts as texts: "12,500", or shortened to "13K".
class NumbersLocalisationManager {
public:
    explicit NumbersLocalisationManager(const TextLocalisationManager& textLocalisationManager) : m_texts(textLocalisationManager) {}

    std::shared_ptr<const CultureInfo> CurrentCultureInfo = CultureInfo::InvariantCulture();
    bool Abbreviate = false;  // shortens thousands, millions and billions: "13K"
    std::string Format = "N0";

    std::string FormatDoubleToString(double value) const;

private:
    std::string FormatNumber(double value, const CultureInfo& culture) const;

    const TextLocalisationManager& m_texts;
};

class DateLocalisationManager {
public:
    std::shared_ptr<const CultureInfo> CurrentCultureInfo = CultureInfo::InvariantCulture();
    std::string Format;  // the form of date and time; the usual one when empty

    std::string LocaliseDateTime(engine::DateTime dateTime) const { return CurrentCultureInfo->FormatDateTime(dateTime, Format); }
};

}  // namespace foundation
