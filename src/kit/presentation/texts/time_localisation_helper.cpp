/*
 * Splits a time span into days, hours, minutes and seconds and looks up a wording for each. Units
 * lists them from the largest down; the two public forms take the first one or join them all with
 * spaces.
 */
#include "kit/presentation/texts/time_localisation_helper.h"

#include "kit/foundation/texts/text_localisation_manager.h"

namespace presentation {

std::vector<std::string> TimeLocalisationHelper::Units(engine::TimeSpan span) const {
    // Fractions of a second are dropped. 93,784 seconds become 1 day, 2 hours (26 % 24), 3 minutes
    // (1563 % 60) and 4 seconds; days have no upper limit.
    const std::int64_t seconds = span.ticks / engine::TimeSpan::k_ticksPerSecond;
    const std::pair<const char*, std::int64_t> units[] = {{"Timer.Custom.Days", seconds / 86'400},
                                                          {"Timer.Custom.Hours", seconds / 3600 % 24},
                                                          {"Timer.Custom.Minutes", seconds / 60 % 60},
                                                          {"Timer.Custom.Seconds", seconds % 60}};
    std::vector<std::string> texts;
    for (const auto& [key, count] : units) {
        // Units that count zero are left out, so a span below one second gives an empty list.
        if (count >= 1) texts.push_back(m_textLocalisationManager.LookupString(key, {count}));
    }
    return texts;
}

std::string TimeLocalisationHelper::CustomTimeSpanSingleUnits(engine::TimeSpan span) const {
    const std::vector<std::string> units = Units(span);
    return units.empty() ? "" : units.front();
}

std::string TimeLocalisationHelper::CustomTimeSpanConcatenated(engine::TimeSpan span) const {
    std::string text;
    for (const std::string& unit : Units(span)) text += (text.empty() ? "" : " ") + unit;
    return text;
}

}  // namespace presentation
