#include "rules/shop/adverts_settings_models.h"

#include "engine/data/fields.h"

namespace shop {

void AdvertPlacementSettings::Describe(engine::Fields& f) {
    f("AdCap", AdCap)("AdCapSeconds", AdCapSeconds)("AdCooldownSeconds", AdCooldownSeconds);
}

void SegmentedAdvertPlacementSettings::Describe(engine::Fields& f) {
    f("SegmentId", SegmentId)("Prerequisites", Prerequisites)("AdvertPlacementSettings", AdvertPlacementSettings);
}

void AdvertsSettingsModel::OnPostDeserialisation() {
    for (const auto& [place, segments] : SegmentedAdvertsPlacementSettings) {
        for (const SegmentedAdvertPlacementSettings& segment : segments) {
            const auto& [cap, seconds, cooldown] = segment.AdvertPlacementSettings;
            settings::Require(cap < 1 || seconds > 0, "AdCapSeconds");
        }
    }
}

void AdvertsSettingsModel::Describe(engine::Fields& f) {
    GameSettingsDataModel::Describe(f);
    f("SegmentedAdvertsPlacementSettings", SegmentedAdvertsPlacementSettings);
}

void AdLotterySettingsModel::Describe(engine::Fields& f) {
    GameSettingsDataModel::Describe(f);
    f("UnlockLevel", UnlockLevel)("AdWatchMode", AdWatchMode)("Rewards", Rewards);
}

}  // namespace shop
