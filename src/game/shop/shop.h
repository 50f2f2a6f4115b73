#pragma once

#include "engine/ui/event_list.h"
#include "game/framework/match_game_scene_services.h"
#include "game/framework/world_scene_services.h"
#include "game/hud/bottom_bar_screen.h"
#include "game/shop/screens/shop_state.h"

namespace shop {

// The transition for a player who is sent to the shop for free tickets: he finds it behind the sweepstakes' curtain.
class WorldShopFromSweepStakeFreeTicketsTransition : public engine::Component {
public:
    engine::EventList StartActions, EndActions;

    // Opens the sweepstakes' curtain, if it covers the shop.
    engine::Routine Ceremony();
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<presentation::AnimationFSMMono> m_sweepStakeSharedTransitionUI;
};

class FMWorldShop : public FMShopBase {
public:
    engine::Ref<shop::WorldShopFromSweepStakeFreeTicketsTransition> WorldShopFromSweepStakeFreeTicketsTransition;
    engine::List<engine::Ref<framework::FIButton>> SharedButtons;  // the buttons of the HUD's tabs
    // the shop's bids for the HUD's elements that are added while it is one of the tabs
    presentation::ArbitrationPreferencesList TabbedArbitrationPreferences;

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

// The shop over the board: one of its tabs, or by itself over a popup that lacked coins. A ceremony follows a purchase.
class FSWorldShop : public framework::Screen<FSShopBase, FMWorldShop>, public hud::IBottomBarScreen {
public:
    static constexpr const char* k_freeTicketsContext = "SweepStakesFreeTicketPopup";

    FSWorldShop(world::WorldSceneServices& services, std::string launchContext, bool useTabbedView = false,
                bool initialiseWithCuratedView = true);

    std::string TabToFocus(std::string_view) const override;
    bool FocusesHomeWhenDetaching() const override { return !View() || !View()->IsLeftStanding(); }

protected:
    void OnViewProvided() override;
    void StateEntry_Attaching() override;
    void StateUpdate_Active() override;
    IFlowMessage::ProcessResult ProcessMessage(const IFlowMessage& message) override;
    void OnPurchaseSucceededPopupCompleted() override { SwapForRewardCeremony(); }
};

class FMMatchGameShop : public FMShopBase {};

// The shop within a level. After a purchase the player is back at once where he lacked the coins.
class FSMatchGameShop : public framework::Screen<FSShopBase, FMMatchGameShop> {
public:
    FSMatchGameShop(match_scene::MatchGameSceneServices& services, std::string launchContext);

protected:
    void StateEntry_Attaching() override;
    void OnPurchaseSucceededPopupCompleted() override;
};

// Fills the shop's part of the scene's services, and opens the shop: the app's start is over by then, so orders that an earlier run
// has left may be credited.
void OpenShopInScene(IShopSceneServices& services);

struct ShopFlowStateFactory {
    // Makes the shop of the scene that these services belong to; none in a scene without a shop. Within a level the last two
    // arguments don't count.
    static engine::Maybe<framework::FlowState> CreateShopFlowState(IShopSceneServices& services, std::string analyticsContext,
                                                                   bool useTabbedView, bool initialiseWithCuratedView = true);
};

}  // namespace shop
