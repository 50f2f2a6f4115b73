#pragma once

#include <string_view>

#include "engine/assets/asset.h"
#include "engine/base/list.h"
#include "services/settings/game_settings_data_model.h"
#include "services/settings/overrideable_settings_provider.h"

namespace world_ui {

// The levels after which the player has to watch the rewards arrive.
struct IPostMatchCeremonyInputBlockedLevels {
    engine::List<int> InputBlockedLevels;
    bool All = false;

    bool Blocks(int level) const { return All || InputBlockedLevels.Contains(level); }
};

class PostMatchCeremonyInputBlockedLevels : public engine::Asset, public IPostMatchCeremonyInputBlockedLevels {
public:
    void Describe(engine::Fields& f) override;
};

class PostMatchCeremonyInputBlockedLevelsRemote : public settings::GameSettingsDataModel, public IPostMatchCeremonyInputBlockedLevels {
public:
    std::string_view GetTargetTypeAndVersion() const override { return "kq.post-match-ceremony-input-blocked-levels.v1"; }
    void Describe(engine::Fields& f) override;
};

using PostMatchCeremonyInputBlockedLevelsProvider =
    settings::OverrideableSettingsProvider<IPostMatchCeremonyInputBlockedLevels, PostMatchCeremonyInputBlockedLevels,
                                           PostMatchCeremonyInputBlockedLevelsRemote>;

}  // namespace world_ui
