#pragma once

#include "game/shop/adverts/ad_lottery_medallion.h"
#include "rules/config/game_feature_registry_service.h"
#include "rules/shop/game_ad_service.h"

namespace shop {

// A wheel of prizes on the board, which an advert lets the player spin.
class AdLotteryService : public engine::Living, public framework::IService, public config::IGameFeature, public hud::IMedallionCreator {
public:
    AdLotteryService(GameAdService& gameAdService, settings::IRemoteSettingsService& remoteSettingsService);

    const AdLotterySettingsModel& Settings() const { return m_settings; }
    AdWatchModeEnum GetAdWatchMode() const { return m_settings.AdWatchMode; }
    // Whether the lottery is open: there are prizes for that level, and adverts to be had for them.
    bool IsUnlockedAt(int levelIndex) const;

    bool IsAdReady() const { return m_gameAdService.IsPlacementReady(AdPlacements::k_adLottery); }
    engine::DateTime NextAdReadyTime() const;

    std::string MedallionIdentifier() const override { return AdPlacements::k_adLottery; }
    hud::IMedallionFactory& MedallionFactory() override { return m_medallionCreator; }

private:
    void ReadSettings();

    GameAdService& m_gameAdService;
    const settings::IRemoteSettingsService& m_remoteSettingsService;
    AdLotterySettingsModel m_settings;
    AdLotteryMedallionCreator m_medallionCreator;
};

}  // namespace shop
