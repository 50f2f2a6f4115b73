#include "services/analytics/achievements/achievement.h"

#include <fmt/core.h>

namespace analytics {

std::string Achievement::ToString() const {
    return fmt::format(
        "{{ id: {}, name: {}, description: {}, points: {}, lastUpdateTimestamp: {}, revealedImageUrl: {}, unlockedImageUrl: {}, "
        "incremental: {}, unlocked: {}, revealed: {}, currentSteps: {}, totalSteps: {} }}",
        id, name, description, points, lastUpdatedTimestamp, revealedImageUrl, unlockedImageUrl, incremental, unlocked, revealed,
        currentSteps, totalSteps);
}

}  // namespace analytics
