#include "game/shop/adverts/ad_lottery_medallion.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/template.h"
#include "game/shop/adverts/ad_lottery_popups.h"
#include "game/shop/adverts/ad_lottery_service.h"
#include "kit/content/tree/content_abstraction_system.h"
#include "kit/foundation/log_utils.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "rules/account/game_account_service.h"
#include "services/content/game_content_service.h"
#include "services/settings/connectivity_service.h"

namespace shop {

namespace {

constexpr const char* k_adReadyLocaKey = "Label[AdSpinner_Medallion]";
constexpr const char* k_lotteryMedallionPath = "EVENTS/ADLOTTERY/AdLotteryMedallion.prefab";

const engine::Registered<AdLotteryTimedMedallionMono> s_lotteryMedallion;
const engine::Registered<FIAdLotteryMedallion> s_lotteryMedallionInput;

bool IsLotteryOpen(const world::WorldSceneServices& services) {
    return services.adLotteryService->IsUnlockedAt(services.accountService->Account().MatchGameProgress().GetLevelIndex());
}

}  // namespace

void AdLotteryTimedMedallionMono::ShowReady(bool isReady) {
    m_notificationObject->SetActive(isReady);
    m_activeParent->SetActive(isReady);
    m_inactiveParent->SetActive(!isReady);
    if (isReady) {
        m_medallionAnimationFsmMono->GoToState("Idle");
    } else {
        m_medallionAnimationFsmMono->Stop();
    }
}

void AdLotteryTimedMedallionMono::SetConnectionImageState(bool isShown) { m_connectionIssueObject->SetActive(isShown); }

void AdLotteryTimedMedallionMono::Describe(engine::Fields& f) {
    TimedMedallionMono::Describe(f);
    f("Button", Button)("MedallionAnimationFsmMono", m_medallionAnimationFsmMono)("NotificationObject", m_notificationObject);
    f("ConnectionIssueObject", m_connectionIssueObject)("ActiveParent", m_activeParent)("InactiveParent", m_inactiveParent);
}

engine::Maybe<framework::FlowState> FIAdLotteryMedallion::TryCreateNextFlowState(world::WorldSceneServices& services) {
    if (!services.connectivityService->ConnectivityService().ConnectionStatus()) {
        m_messageDisplayer->DisplayMessageWithKey("Info[NoConnection]");
        return {};
    }
    if (services.adLotteryService->IsAdReady()) return services.life->New<FSAdLotteryPopup>(services);
    return services.life->New<FSAdLotteryCooldownPopup>(services);
}

void FIAdLotteryMedallion::Describe(engine::Fields& f) {
    FIEventMedallion::Describe(f);
    f("MessageDisplayer", m_messageDisplayer);
}

AdLotteryMedallionView::AdLotteryMedallionView(std::string medallionId, world::WorldSceneServices& services,
                                               AdLotteryTimedMedallionMono& mono)
    : TimedMedallionView(mono, *services.timeProvider, *services.localisationService, k_adReadyLocaKey),
      m_medallionId(std::move(medallionId)),
      m_services(services),
      m_lotteryMono(mono),
      m_previousAdReady(services.adLotteryService->IsAdReady()) {
    settings::IConnectivityService& connectivity = services.connectivityService->ConnectivityService();
    connectivity.OnConnectionStatusChanged.Add(this, &AdLotteryMedallionView::OnConnectionStatusChanged);
    OnConnectionStatusChanged(connectivity.ConnectionStatus());
    mono.ShowReady(m_previousAdReady);
}

void AdLotteryMedallionView::Update() {
    if (IsMonoDestroyed()) return;
    TimedMedallionView::Update();
    const std::int64_t second = m_timeProvider.UtcNow().ticks / engine::TimeSpan::k_ticksPerSecond;
    if (std::exchange(m_secondOfLastPoll, second) == second) return;
    if (!IsLotteryOpen(m_services)) return DestroyMedallion();
    const bool isReady = m_services.adLotteryService->IsAdReady();
    if (std::exchange(m_previousAdReady, isReady) != isReady) m_lotteryMono->ShowReady(isReady);
}

void AdLotteryMedallionView::DestroyMedallion() {
    m_lotteryMono->Object().Destroy();
    TimedMedallionView::DestroyMedallion();
}

engine::DateTime AdLotteryMedallionView::EndTime() const { return m_services.adLotteryService->NextAdReadyTime(); }

void AdLotteryMedallionView::OnConnectionStatusChanged(bool isConnected) {
    if (m_lotteryMono) m_lotteryMono->SetConnectionImageState(!isConnected);
}

hud::MedallionViewList AdLotteryMedallionCreator::TryCreateMedallionViews(const std::string& identifier,
                                                                          hud::MedallionViewHolderMono& holders,
                                                                          world::WorldSceneServices& services, const hud::MedallionViews&) {
    if (identifier != AdPlacements::k_adLottery || !IsLotteryOpen(services)) return {};
    const auto original = services.gameContentService->CAS().LoadAsset<engine::Template>(k_lotteryMedallionPath);
    if (!original) {
        foundation::LogUtils::WarningLog(std::string("Failed to create the medallion prefab ") + k_lotteryMedallionPath + " from CAS");
        return {};
    }

    hud::MedallionHolder& holder = holders.GetHolder(hud::MedallionHudAlignmentEnum::Right);
    auto& mono = *services.stage->Create(*original, &holder.Object()).Find<AdLotteryTimedMedallionMono>();
    const auto view = std::make_shared<AdLotteryMedallionView>(identifier, services, mono);
    holder.AddMedallionToHolder(*view);
    services.gameAdService->TryFireAdOpportunityEventForPlacement(identifier);
    return {view};
}

}  // namespace shop
