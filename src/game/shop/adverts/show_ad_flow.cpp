#include "game/shop/adverts/show_ad_flow.h"

#include "engine/app/device_clock.h"
#include "engine/app/engine.h"
#include "engine/input/input.h"
#include "game/compliance/gdpr_service.h"
#include "game/framework/no_internet_connection_popup.h"
#include "rules/account/game_account_service.h"

namespace shop {

namespace {

constexpr double k_minSecondsBeforeLoadingPopupShown = 1.5;

}  // namespace

FSShowAdFlowBase::FSShowAdFlowBase(framework::CommonSceneServices& services, std::string placementId,
                                   GameAdService::OnAdCompleted onAdCompleted, std::string context)
    : FSCommonServicedBase(services),
      m_placementId(std::move(placementId)),
      m_context(std::move(context)),
      m_onAdCompletedDelegate(std::move(onAdCompleted)) {}

void FSShowAdFlowBase::StateUpdate_Active() {
    FSCommonServicedBase::StateUpdate_Active();
    if (std::exchange(m_requestShowAd, false)) return ShowAd();
    if (std::exchange(m_requestPop, false)) {
        Stack()->Pop();
    } else if (m_requestedFlowState) {
        Stack()->Push(*std::exchange(m_requestedFlowState, {}));
    } else if (IsLoadingPopupDue()) {
        framework::FlowState& popup = NewPopup(AdLoadingMode::Loading, Leaving());
        m_adLoadingPopup = dynamic_cast<IAdLoadingPopup&>(popup);
        Stack()->Push(popup);
    }
}

void FSShowAdFlowBase::StateEntry_Detaching() {
    m_services.gameAdService->StopWaiting(m_placementId);
    FSCommonServicedBase::StateEntry_Detaching();
}

void FSShowAdFlowBase::ShowAd() {
    GameAdService& ads = *m_services.gameAdService;
    if (m_services.gdprService->HasUserGivenConsentForTargetedAds() || ads.HasShownTargetedAdsConsentPopup()) return ShowAdInternal();
    ads.SetHasShownTargetedAdsConsentPopup(true);
    Stack()->Push(NewState<FSAdConsentPopup>([this](FSAdConsentPopup::ResultEnum result) { OnAdConsentPopupCompleted(result); }));
}

void FSShowAdFlowBase::OnAdConsentPopupCompleted(FSAdConsentPopup::ResultEnum result) {
    const bool isGiven = result == FSAdConsentPopup::ResultEnum::Accept;
    m_services.gdprService->SetTargetedAdsConsentGiven(isGiven);
    m_services.accountService->Account().SaveOnDevice();
    ShowAdInternal();
}

void FSShowAdFlowBase::ShowAdInternal() {
    m_waitingSince = DeviceNow();
    m_services.gameAdService->OnAdShowDelegate.Add(this, &FSShowAdFlowBase::OnAdBegun);
    m_services.stage->GetEngine().GetInput().FocusChanged().Add(this, &FSShowAdFlowBase::OnFocusChanged);
    const auto onCompleted = [self = engine::Ref(this)](const std::string& placementId, bool success) {
        if (self) self->OnAdCompleted(placementId, success);
    };
    m_services.gameAdService->TryRequestAndShowRewardedAd(
        m_placementId, onCompleted, [this](const std::string&) { OnNoInternetConnection(); }, m_context);
}

// Whether the player is to be told that his advert is slow. Not once it plays; but while it hasn't begun, however late it is, he
// needs a way out.
bool FSShowAdFlowBase::IsLoadingPopupDue() const {
    if (!m_waitingSince || m_adLoadingPopup || m_isPlaying) return false;
    // the absolute value, as the clock may have been put back
    const double seconds = std::abs((DeviceNow() - *m_waitingSince).TotalSeconds());
    return seconds > k_minSecondsBeforeLoadingPopupShown;
}

void FSShowAdFlowBase::OnAdBegun(const std::string& placementId, const adverts::Impression&) {
    m_isPlaying |= m_waitingSince && placementId == m_placementId;
}

// Starts the wait anew when the player comes back to the game. He may have left it during the advert and come back without it, and
// not every SDK tells of such an end. The game may hear only now that the advert had begun, which no longer counts.
void FSShowAdFlowBase::OnFocusChanged(bool hasFocus) {
    if (!hasFocus || !m_waitingSince) return;
    m_services.gameAdService->OnAdShowDelegate.Remove(this, &FSShowAdFlowBase::OnAdBegun);
    m_isPlaying = false;
    m_waitingSince = DeviceNow();
}

void FSShowAdFlowBase::OnAdCompleted(const std::string& placementId, bool success) {
    StopWaiting();
    if (success) {
        m_requestPop = true;
    } else {
        m_requestedFlowState = NewPopup(AdLoadingMode::Error, Leaving());
    }
    adverts::CallIfSet(m_onAdCompletedDelegate, placementId, success);
}

void FSShowAdFlowBase::OnNoInternetConnection() {
    StopWaiting();
    m_requestedFlowState = NewState<presentation::FSNoInternetConnectionPopup>(Leaving());
}

void FSShowAdFlowBase::StopWaiting() {
    if (m_adLoadingPopup) m_adLoadingPopup->OnAdCompleted();
    m_waitingSince.reset();
    m_isPlaying = false;
}

std::function<void()> FSShowAdFlowBase::Leaving() {
    return [this] {
        m_adLoadingPopup = nullptr;
        m_requestPop = !m_isPlaying;  // stays if the advert has begun at the moment of the tap
    };
}

engine::DateTime FSShowAdFlowBase::DeviceNow() const { return m_services.stage->GetEngine().Clock().UtcNow(); }

framework::FlowState& FSShowAdFlowWorld::NewPopup(AdLoadingMode mode, std::function<void()> onDismissed) {
    if (mode == AdLoadingMode::Error) return m_world.life->New<FSAdLotteryLoadingErrorPopup>(m_world, std::move(onDismissed));
    return m_world.life->New<FSAdLotteryLoadingPopup>(m_world, std::move(onDismissed));
}

framework::FlowState& FSShowAdFlowMatchGame::NewPopup(AdLoadingMode mode, std::function<void()> onDismissed) {
    return m_level.life->New<FSMatchGameAdLoadingPopup>(m_level, mode, std::move(onDismissed));
}

}  // namespace shop
