#pragma once

#include <array>

#include "engine/base/enum_names.h"
#include "engine/base/ordered.h"
#include "services/settings/game_settings_data_model.h"

namespace adverts {

enum class PlacementType { Rewarded, Interstitial };

constexpr auto WireTexts(PlacementType) {
    return std::to_array<engine::WireText<PlacementType>>(
        {{PlacementType::Rewarded, "REWARDED"}, {PlacementType::Interstitial, "INTERSTITIAL"}});
}

// One place of the game for adverts, as the provider knows it in each store.
struct AdPlacementDataModel {
    PlacementType placementType{};
    std::string iosAdId, googlePlayAdId, amazonAdId;
    std::string adPlacementId;  // used where the store's own placement id, below, is empty
    std::string iosAdPlacementId, googlePlayAdPlacementId, amazonAdPlacementId;

    bool operator==(const AdPlacementDataModel&) const = default;
    void Describe(engine::Fields& f);
};

struct AdPlacementsDataModel {
    engine::OrderedMap<std::string, AdPlacementDataModel> placements;  // by the game's names for them

    void Describe(engine::Fields& f);
};

class AdServiceSettingsDataModel : public settings::GameSettingsDataModel {
public:
    AdPlacementsDataModel data;

    std::string_view GetTargetTypeAndVersion() const override { return "vq.adservice-settings-model.v2"; }
    void Describe(engine::Fields& f) override;
};

}  // namespace adverts
