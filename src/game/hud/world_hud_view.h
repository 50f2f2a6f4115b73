#pragma once

#include <memory>
#include <utility>

#include "game/framework/hud_types.h"
#include "game/hud/medallions/hud_medallions.h"
#include "game/rewards/streams/stream_destination_provider.h"
#include "kit/framework/flow/i_flow_input.h"
#include "kit/presentation/shared_ui/shared_ui_service.h"

namespace presentation {
class CurrencyViewBarController;
class ProfileAvatarViewController;
}  // namespace presentation
namespace world {
struct WorldSceneServices;
}

namespace hud {

class BottomBarController;
class GenericMedallionRewardCeremony;
class MatchLevelButtonView;
class RollsButtonView;
class WorldHUDMono;
class WorldHUDService;

// Keeps the HUD's counters, buttons, tabs and medallions up to date, and knows where won things land.
class WorldHUDView : public engine::Living,
                     public presentation::SharedUIView<framework::WorldHUDTypes>,
                     public rewards::IInventoryStreamDestinationProvider {
public:
    WorldHUDView(WorldHUDMono& mono, WorldHUDService& service);
    ~WorldHUDView() override;

    void Init(world::WorldSceneServices& services);
    void Update();
    void Release();

    // Brings the HUD up to date. These are called when the idle board comes to the front.
    void RefreshConditionalUI();
    void RefreshGameFeatureMedallions() { m_medallions.RefreshGameFeatureMedallions(); }
    // Greys the buttons "Roll" and "Level" while something else is to come first. They wake when the idle board takes them over.
    void RestPlayButtons();
    // Gives them their colours back before that: the end of a turn may show them ahead of the idle board.
    void WakePlayButtons();

    // Where an item lands: a fixed place comes before a counter, a counter before a medallion.
    engine::Maybe<presentation::ICeremonyStreamDestination> TryGetInventoryStreamDestination(const account::IInventoryItem& item) override;

    hud::MedallionViews& MedallionViews() { return m_medallions.Views(); }
    MedallionFactories& MedallionFactory() { return m_medallions.Factories(); }
    // Says how a class of events gets its medallions. Call it before Init.
    void AddEventMedallionKind(std::unique_ptr<EventMedallionKind> kind) { m_medallions.AddEventMedallionKind(std::move(kind)); }

    // Parts of the HUD that are there after Init.
    hud::GenericMedallionRewardCeremony& GenericMedallionRewardCeremony() const;
    BottomBarController& BottomBar() const;

    // When a medallion ceremony has failed, and medallions have come since, the idle board shows the level's rewards once more and
    // clears both flags.
    bool HasNewlyAvailableMedallions() const { return m_medallions.HasNewlyAvailableMedallions(); }
    void SetHasNewlyAvailableMedallions(bool has) { m_medallions.SetHasNewlyAvailableMedallions(has); }
    bool FailedToPlayMedallionRewardCeremony() const;
    void SetFailedToPlayMedallionRewardCeremony(bool hasFailed);

private:
    void SetPlayButtons(framework::FlowInputState state);
    void RefreshMatchLevelButton();
    void OnGameAccountLevelIndexValueOrBarrierValueChanged(int) { RefreshMatchLevelButton(); }
    void OnEndOfContentStateChanged();

    const engine::Ref<WorldHUDMono> m_derivedMono;
    WorldHUDService& m_service;
    engine::Maybe<world::WorldSceneServices> m_worldSceneServices;  // between Init and Release

    std::unique_ptr<BottomBarController> m_bottomBarController;
    std::unique_ptr<presentation::ProfileAvatarViewController> m_avatarViewController;
    std::unique_ptr<presentation::CurrencyViewBarController> m_currencyViewBarController;
    std::unique_ptr<MatchLevelButtonView> m_matchLevelButtonView;
    std::unique_ptr<RollsButtonView> m_rollsButtonView;
    std::unique_ptr<hud::GenericMedallionRewardCeremony> m_genericMedallionRewardCeremony;
    HUDMedallions m_medallions;
};

}  // namespace hud
