#pragma once

#include <string>
#include <vector>

#include "engine/base/date_time.h"

namespace foundation {
class TextLocalisationManager;
}

namespace presentation {

// Two wordings of a time span, for the custom time format. Both are empty for less than a second.
class TimeLocalisationHelper {
public:
    explicit TimeLocalisationHelper(const foundation::TextLocalisationManager& texts) : m_textLocalisationManager(texts) {}

    // "1d"
    std::string CustomTimeSpanSingleUnits(engine::TimeSpan span) const;
    // "1d 3m 4s"
    std::string CustomTimeSpanConcatenated(engine::TimeSpan span) const;

private:
    // Those that aren't zero, the largest first.
    std::vector<std::string> Units(engine::TimeSpan span) const;

    const foundation::TextLocalisationManager& m_textLocalisationManager;
};

}  // namespace presentation
