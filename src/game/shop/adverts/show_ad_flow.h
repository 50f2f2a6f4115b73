#pragma once

#include "game/shop/adverts/ad_popups.h"
#include "rules/shop/game_ad_service.h"

namespace shop {

// The way of every rewarded advert: the question of consent the first time, a popup when it is slow, another when it fails. The
// caller hears how it went while this state is still on the stack. A player who stops waiting won't be shown it any more.
class FSShowAdFlowBase : public framework::FSCommonServicedBase<framework::CommonSceneServices> {
public:
    FSShowAdFlowBase(framework::CommonSceneServices& services, std::string placementId, GameAdService::OnAdCompleted onAdCompleted,
                     std::string context);

protected:
    virtual framework::FlowState& NewPopup(AdLoadingMode mode, std::function<void()> onDismissed) = 0;

    void StateUpdate_Active() override;
    void StateEntry_Detaching() override;

private:
    void ShowAd();
    void OnAdConsentPopupCompleted(FSAdConsentPopup::ResultEnum result);
    void ShowAdInternal();
    bool IsLoadingPopupDue() const;
    void OnAdBegun(const std::string& placementId, const adverts::Impression&);
    void OnFocusChanged(bool hasFocus);
    void OnAdCompleted(const std::string& placementId, bool success);
    void OnNoInternetConnection();
    void StopWaiting();
    std::function<void()> Leaving();
    engine::DateTime DeviceNow() const;

    const std::string m_placementId, m_context;
    const GameAdService::OnAdCompleted m_onAdCompletedDelegate;
    bool m_requestShowAd = true;
    bool m_requestPop = false;
    std::optional<engine::DateTime> m_waitingSince;
    bool m_isPlaying = false;
    engine::Maybe<IAdLoadingPopup> m_adLoadingPopup;
    engine::Maybe<framework::FlowState> m_requestedFlowState;
};

class FSShowAdFlowWorld : public FSShowAdFlowBase {
public:
    FSShowAdFlowWorld(world::WorldSceneServices& services, std::string placementId, GameAdService::OnAdCompleted onAdCompleted,
                      std::string context)
        : FSShowAdFlowBase(services, std::move(placementId), std::move(onAdCompleted), std::move(context)), m_world(services) {}

protected:
    framework::FlowState& NewPopup(AdLoadingMode mode, std::function<void()> onDismissed) override;

private:
    world::WorldSceneServices& m_world;
};

class FSShowAdFlowMatchGame : public FSShowAdFlowBase {
public:
    FSShowAdFlowMatchGame(match_scene::MatchGameSceneServices& services, std::string placementId,
                          GameAdService::OnAdCompleted onAdCompleted, std::string context)
        : FSShowAdFlowBase(services, std::move(placementId), std::move(onAdCompleted), std::move(context)), m_level(services) {}

protected:
    framework::FlowState& NewPopup(AdLoadingMode mode, std::function<void()> onDismissed) override;

private:
    match_scene::MatchGameSceneServices& m_level;
};

}  // namespace shop
