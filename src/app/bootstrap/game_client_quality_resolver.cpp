#include "app/bootstrap/game_client_quality_resolver.h"

#include "engine/base/enum_names.h"
#include "kit/content/variants/game_client_quality_utils.h"
#include "kit/foundation/log_utils.h"

namespace bootstrap {

content::ContentQuality GameClientQualityResolver::GetClientQuality() {
    const auto chosen = content::GameClientQualityUtils::TryGetQualityOverride(m_preferences);
    if (chosen) {
        foundation::LogUtils::WarningLog(
            fmt::format("GameClientQualityResolver::GetClientQuality - Using override {}", engine::EnumName(*chosen)));
    }
    return m_lastResolvedQuality = chosen.value_or(content::GameClientQualityUtils::k_defaultQuality);
}

}  // namespace bootstrap
