#include "game/world/pos_or_neg/pos_or_neg_medallion.h"

#include <fmt/format.h>

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/template.h"
#include "game/framework/world_scene_services.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "rules/account/game_account_service.h"
#include "rules/framework/game_message_service.h"
#include "rules/social/pos_or_neg/pos_or_neg_social_feature_service.h"
#include "services/content/game_content_service.h"
#include "services/settings/connectivity_service.h"

namespace world {

static const engine::Registered<SocialMedallionMono> s_socialMedallion;

void SocialMedallionMono::SetMainLabel(const std::string& text) { m_mainLabel->SetText(text); }

void SocialMedallionMono::ShowConnectionIssueMessage() { m_connectionIssueMessageAnim->GoToState("Present"); }

void SocialMedallionMono::OnPressed() {
    if (LocalState() != framework::FlowInputState::Interactive) return;
    if (!m_connectionIssueObject->IsActive()) return FIButton::OnPressed();
    OnPressedWithNoConnection.Raise();
    ShowConnectionIssueMessage();
}

void SocialMedallionMono::Describe(engine::Fields& f) {
    FIButton::Describe(f);
    f("MedallionHudAlignment", MedallionHudAlignment)("MedallionPriority", MedallionPriority)("MedallionAnimator", MedallionAnimator);
    f("MainLabel", m_mainLabel)("NotificationObject", m_notificationObject)("ConnectionIssueObject", m_connectionIssueObject);
    f("ConnectionIssueMessageAnim", m_connectionIssueMessageAnim)("CurrencyTweenDestination", CurrencyTweenDestination);
    f("CurrencyTweenSpawnCircleCenter", CurrencyTweenSpawnCircleCenter)("CurrencyTweenSpawnCircleBoundary",
                                                                        CurrencyTweenSpawnCircleBoundary);
}

PosOrNegSocialFeatureMedallionView::PosOrNegSocialFeatureMedallionView(SocialMedallionMono& mono, const WorldSceneServices& services)
    : HierarchySortableMedallionView(mono), m_mono(mono), m_services(services) {
    using Self = PosOrNegSocialFeatureMedallionView;
    settings::IConnectivityService& connectivity = services.connectivityService->ConnectivityService();
    services.accountService->ActiveGameAccountChanged.Add(this, &Self::Bind);
    connectivity.OnConnectionStatusChanged.Add(this, &Self::OnConnectionStatusChanged);
    mono.OnPressedWithNoConnection.Add(this, &Self::OnPressedWithNoConnection);
    Bind(services.accountService->Account());
    OnConnectionStatusChanged(connectivity.ConnectionStatus());
}

const std::string& PosOrNegSocialFeatureMedallionView::MedallionId() const {
    static const std::string id = PosOrNegSocialFeatureMedallionCreator::k_medallionIdentifier;
    return id;
}

void PosOrNegSocialFeatureMedallionView::Release() {
    using Self = PosOrNegSocialFeatureMedallionView;
    m_services.connectivityService->ConnectivityService().OnConnectionStatusChanged.Remove(this, &Self::OnConnectionStatusChanged);
    m_services.accountService->ActiveGameAccountChanged.Remove(this, &Self::Bind);
    if (const auto& account = m_services.accountService->ActiveAccount())
        account->DeferredInventory().RemoveDelegate({this, &Self::OnInventoryChanged});
}

float PosOrNegSocialFeatureMedallionView::StreamSpawnRadius() const {
    return glm::distance(m_mono->CurrencyTweenSpawnCircleCenter->Position(), m_mono->CurrencyTweenSpawnCircleBoundary->Position());
}

void PosOrNegSocialFeatureMedallionView::Bind(account::GameAccount& account) {
    account.DeferredInventory().RemoveDelegate({this, &PosOrNegSocialFeatureMedallionView::OnInventoryChanged});
    account.DeferredInventory().AddDelegate({this, &PosOrNegSocialFeatureMedallionView::OnInventoryChanged});
    ShowCount(account.DeferredInventory().GetQuantity(account::InventoryTypeEnum::SocialFeatureCard));
}

void PosOrNegSocialFeatureMedallionView::ShowCount(std::int64_t count) {
    const auto maximum =
        m_services.accountService->Account().Inventory().TryGetMaximumPermittedAmount(account::InventoryTypeEnum::SocialFeatureCard);
    m_mono->SetMainLabel(maximum ? fmt::format("{0}/{1}", count, *maximum) : std::to_string(count));
    m_mono->SetNotificationImageState(count > 0);
}

void PosOrNegSocialFeatureMedallionView::OnInventoryChanged(account::InventoryTypeEnum type, std::int64_t count, std::int64_t delta,
                                                            const account::CurrencyTransactionInfo&) {
    if (type != account::InventoryTypeEnum::SocialFeatureCard) return;
    ShowCount(count);
    if (delta > 0) m_mono->MedallionAnimator->GoToState("Collected");
}

void PosOrNegSocialFeatureMedallionView::OnPressedWithNoConnection() {
    m_services.gameMessageService->ReceiveFTUEBlockedMessage("SocialFeature");
}

hud::MedallionViewList PosOrNegSocialFeatureMedallionCreator::TryCreateMedallionViews(const std::string& identifier,
                                                                                      hud::MedallionViewHolderMono& holders,
                                                                                      WorldSceneServices& services,
                                                                                      const hud::MedallionViews&) {
    if (identifier != k_medallionIdentifier || !services.posOrNegSocialFeatureService->IsFeatureUnlocked()) return {};
    const auto original = services.gameContentService->CAS().LoadAsset<engine::Template>(k_medallionPath);
    if (!original) return {};
    hud::MedallionHolder& holder = holders.GetHolder(original->Original()->Find<SocialMedallionMono>()->MedallionHudAlignment);
    auto& mono = *services.stage->Create(*original, &holder.Object()).Find<SocialMedallionMono>();
    const auto view = std::make_shared<PosOrNegSocialFeatureMedallionView>(mono, services);
    holder.AddMedallionToHolder(*view);
    TryTriggerInteractiveMedallionCreatedEvent({view});
    return {view};
}

}  // namespace world
