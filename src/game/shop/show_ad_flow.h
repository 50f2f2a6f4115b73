#pragma once

#include "game/match_scene/match_flow_bases.h"
#include "game/shop/game_ad_service.h"

namespace shop {

// Shows a rewarded advert over the scene, tells whether it was watched, and goes.
template <class SceneServicesType>
class FSShowAdFlowBase : public framework::FSCommonServicedBase<SceneServicesType> {
public:
    using OnAdCompleted = std::function<void(const std::string& placementId, bool success)>;

    FSShowAdFlowBase(SceneServicesType& services, std::string placementId, OnAdCompleted onAdCompleted)
        : framework::FSCommonServicedBase<SceneServicesType>(services),
          m_placementId(std::move(placementId)),
          m_onAdCompletedDelegate(std::move(onAdCompleted)) {}

protected:
    void StateUpdate_Active() override {
        framework::FSCommonServicedBase<SceneServicesType>::StateUpdate_Active();
        if (std::exchange(m_requestShowAd, false)) ShowAd();
        if (std::exchange(m_requestPop, false)) this->Stack()->Pop();
    }

private:
    void ShowAd() {
        const auto report = [self = engine::Ref(this)](bool success) {
            if (self) self->Complete(success);
        };
        if (!this->m_services.gameAdService->TryRequestAndShowRewardedAd(m_placementId, report)) Complete(false);
    }

    void Complete(bool success) {
        m_requestPop = true;
        // Once, however often the advert reports.
        if (const auto onAdCompleted = std::exchange(m_onAdCompletedDelegate, {})) onAdCompleted(m_placementId, success);
    }

    const std::string m_placementId;
    OnAdCompleted m_onAdCompletedDelegate;
    bool m_requestShowAd = true;
    bool m_requestPop = false;
};

class FSShowAdFlowMatchGame : public FSShowAdFlowBase<match_scene::MatchGameSceneServices> {
public:
    using FSShowAdFlowBase::FSShowAdFlowBase;
};

}  // namespace shop
