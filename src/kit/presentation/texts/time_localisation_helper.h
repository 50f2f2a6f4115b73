#pragma once

#include <string>
#include <vector>

#include "engine/base/date_time.h"

namespace foundation {
class TextLocalisationManager;
}

namespace presentation {

// Words a time span in two ways, for the custom time format. Both are empty for less than a second.
class TimeLocalisationHelper {
public:
    explicit TimeLocalisationHelper(const foundation::TextLocalisationManager& texts) : m_textLocalisationManager(texts) {}

    // The largest unit alone: "1d".
    std::string CustomTimeSpanSingleUnits(engine::TimeSpan span) const;
    // All units: "1d 3m 4s".
    std::string CustomTimeSpanConcatenated(engine::TimeSpan span) const;

private:
    // The units that aren't zero, the largest first.
    std::vector<std::string> Units(engine::TimeSpan span) const;

    const foundation::TextLocalisationManager& m_textLocalisationManager;
};

}  // namespace presentation
