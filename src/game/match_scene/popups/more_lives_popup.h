#pragma once

#include "game/framework/world_flow_bases.h"
#include "game/match_scene/popups/lives_popups.h"

namespace match_scene {

// Tells how many lives there are, and sells a refill for coins. The popup closes by itself when the player has no use for more.
class FSMoreLivesPopup : public framework::Screen<world::FSWorldBase, class FMMoreLivesPopup> {
public:
    static constexpr const char* k_dismissPopupButtonID = "MoreLivesPopupDismissed";
    static constexpr const char* k_freeLivesButtonID = "FreeLivesButtonPressed";
    static constexpr const char* k_refillLivesButtonID = "RefillLivesButtonPressed";
    static constexpr const char* k_addMoneyButtonMessage = "AddMoneyButtonPressed";

    // `voluntary` is true when the player asked for the popup himself, and false when he wanted to play a level.
    FSMoreLivesPopup(world::WorldSceneServices& services, bool voluntary) : Screen(services), m_voluntary(voluntary) {}

protected:
    bool SendAnalytics() const override { return true; }
    std::string AnalyticsContext() const override { return m_voluntary ? "player_choice" : "player_choice_indirect"; }
    void StateUpdate_Active() override;
    framework::IFlowMessage::ProcessResult ProcessMessage(const framework::IFlowMessage& message) override;

private:
    void Close(const char* outcome);
    void Dismiss();
    void Refill();
    void PushShop();

    const bool m_voluntary;
};

class FMMoreLivesPopup : public FMNoMoreLivesPopupBase {
protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

// The popup that meets a player without lives in the world; its twin is in the level's scene.
class FMNoMoreLivesPopupWorld : public FMNoMoreLivesPopupBase {
protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

class FSNoMoreLivesPopupWorld : public framework::Screen<FSNoMoreLivesPopupBase<world::WorldSceneServices>, FMNoMoreLivesPopupWorld> {
public:
    using Screen::Screen;

protected:
    void PushShop() override;
};

}  // namespace match_scene
