#pragma once

#include <cstdint>
#include <string>

namespace analytics {

// One achievement, and how far the player is with it.
struct Achievement {
    std::string id, name, description;
    std::uint64_t points = 0;
    std::int64_t lastUpdatedTimestamp = 0;
    std::string revealedImageUrl, unlockedImageUrl;
    bool incremental = false;
    bool unlocked = false, revealed = false;  // both are false for a hidden achievement
    int currentSteps = 0, totalSteps = 0;     // 0 unless it is incremental

    bool operator==(const Achievement&) const = default;
    std::string ToString() const;
};

}  // namespace analytics
