#pragma once

#include <memory>

#include "kit/framework/roots/app_mono.h"
#include "kit/framework/scenes/game_transition_service.h"

namespace account {
class EndOfContentSettingsSO;
class GameAchievementServiceSettingsSO;
class HeroModeSettingsSO;
class LivesSettingsSO;
class MatchGameRewardsDictionarySO;
class WinstreakServiceSettingsSO;
}  // namespace account

namespace analytics {
class LocalNotificationServiceSettings;
}

namespace haptics {
class HapticsServiceSettings;
}

namespace inventory {
class RetryWithBoostSettingsSO;
class BoostPurchaseSettingsSO;
class PlayOnServiceSettingsSO;
}  // namespace inventory

namespace presentation {
class InventoryItemSpriteAtlas;
class PreloadedGameAudio;
}  // namespace presentation

namespace bootstrap {

// The game's composition root: makes every service that outlives scenes and hands them to each other. They are updated in the
// order in which they stand here.
class GameAppMono : public framework::AppMono {
public:
    void Describe(engine::Fields& f) override;

protected:
    void Create() override;

private:
    template <class T, class... Args>
    T& Add(Args&&... args);

    framework::SceneTransitionDictionary m_sceneTransitionSettings;
    std::shared_ptr<presentation::PreloadedGameAudio> m_preloadedGameAudio;
    engine::Ref<engine::SceneObject> m_audioSourceParent;
    engine::List<std::shared_ptr<presentation::InventoryItemSpriteAtlas>> m_inventoryItemSpriteAtlases;
    std::shared_ptr<account::LivesSettingsSO> m_livesSettings;
    std::shared_ptr<account::WinstreakServiceSettingsSO> m_winStreakServiceSettings;
    std::shared_ptr<account::MatchGameRewardsDictionarySO> m_matchGameRewardsDictionary;
    std::shared_ptr<account::EndOfContentSettingsSO> m_endOfContentSettings;
    std::shared_ptr<account::HeroModeSettingsSO> m_heroModeSettings;
    std::shared_ptr<account::GameAchievementServiceSettingsSO> m_gameAchievementServiceSettings;
    std::shared_ptr<analytics::LocalNotificationServiceSettings> m_localNotificationServiceSettings;
    std::shared_ptr<haptics::HapticsServiceSettings> m_hapticsServiceSettings;
    std::shared_ptr<inventory::RetryWithBoostSettingsSO> m_retryWithBoostSettings;
    std::shared_ptr<inventory::BoostPurchaseSettingsSO> m_boostPurchaseSettings;
    std::shared_ptr<inventory::PlayOnServiceSettingsSO> m_playOnServiceSettings;
};

}  // namespace bootstrap
