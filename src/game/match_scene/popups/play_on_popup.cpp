#include "game/match_scene/popups/play_on_popup.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/template.h"
#include "game/account/game_account_service.h"
#include "game/inventory/play_on_service.h"
#include "game/match_scene/match_game_session_flow.h"
#include "game/match_scene/popups/level_loss_summary.h"
#include "game/presentation/rewards/inventory_item_sprite_atlas.h"
#include "game/presentation/rewards/reward_ui_element_factory.h"
#include "game/shop/shop.h"
#include "game/shop/show_ad_flow.h"
#include "game/world_ui/reward_ui_element_mono.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_command.h"

namespace match_scene {

using framework::IFlowMessage;
using enum framework::MatchHUDTypes;

static const engine::Registered<FMPlayOnPopup> s_playOnPopup;

void PlayOnPopupRewardsConfig::Describe(engine::Fields& f) {
    f("CentreRewardsContainer", CentreRewardsContainer)("LeftRewardsContainer", LeftRewardsContainer);
    f("RightRewardsContainer", RightRewardsContainer)("AddMovesText", AddMovesText)("PurchaseCostText", PurchaseCostText);
    f("WithBoostText", WithBoostText);
}

FMPlayOnPopup::FMPlayOnPopup() = default;
FMPlayOnPopup::~FMPlayOnPopup() = default;

void FMPlayOnPopup::Describe(engine::Fields& f) {
    FMMatchBase::Describe(f);
    f("GenericRewardPrefab", m_genericRewardPrefab)("PlusMovesRewardPrefab", m_plusMovesRewardPrefab);
    f("InventoryItemSpriteAtlas", m_inventoryItemSpriteAtlas)("PanelSingle", m_panelSingle)("PanelDouble", m_panelDouble);
    f("PurchaseButton", m_purchaseButton)("ButtonContainer", m_buttonContainer);
    f("SinglePanelRewardsContainerConfig", m_singlePanelRewardsContainerConfig);
    f("DoublePanelLeftRewardsContainerConfig", m_doublePanelLeftRewardsContainerConfig);
    f("DoublePanelRightRewardsContainerConfig", m_doublePanelRightRewardsContainerConfig);
    f("LevelLossSummaryContainer", m_levelLossSummaryContainer)("LevelLossSummaryMono", m_levelLossSummaryMono);
    f("CoinCounter", m_coinCounter);
}

std::unique_ptr<framework::FlowView> FMPlayOnPopup::CreateFlowView() { return std::make_unique<FVPlayOnPopup>(*this); }

engine::Maybe<LevelLossSummaryMono> FMPlayOnPopup::LevelLossSummary() const { return m_levelLossSummaryMono.Get(); }

void FMPlayOnPopup::ShowOffer(const Rewards& rewards, int price) {
    ShowPanels(false);
    ShowRewards(rewards, price, m_singlePanelRewardsContainerConfig);
}

void FMPlayOnPopup::ShowOffers(const Rewards& rewards, int price, const Rewards& rewardsForAd) {
    ShowPanels(true);
    ShowRewards(rewards, price, m_doublePanelLeftRewardsContainerConfig);
    ShowRewards(rewardsForAd, 0, m_doublePanelRightRewardsContainerConfig);
}

void FMPlayOnPopup::ShowPanels(bool isDouble) {
    m_rewards.clear();
    m_levelLossSummaryContainer->SetActive(false);
    m_panelSingle->SetActive(!isDouble);
    m_purchaseButton->SetActive(!isDouble);
    m_panelDouble->SetActive(isDouble);
    m_buttonContainer->SetActive(isDouble);
}

void FMPlayOnPopup::ShowLossSummary() {
    m_panelSingle->SetActive(false);
    m_panelDouble->SetActive(false);
    m_levelLossSummaryContainer->SetActive(true);
}

void FMPlayOnPopup::ShowRewards(const Rewards& rewards, int price, const PlayOnPopupRewardsConfig& config) {
    engine::SceneObject* const containers[] = {config.CentreRewardsContainer.Get(), config.LeftRewardsContainer.Get(),
                                               config.RightRewardsContainer.Get()};
    int moves = 0;
    for (std::size_t i = 0; i < std::size(containers); ++i) {
        for (engine::SceneObject* icon : containers[i]->Children()) icon->Destroy();
        containers[i]->SetActive(i < rewards.size());
        if (i >= rewards.size()) continue;
        const auto extraMoves = std::dynamic_pointer_cast<const inventory::ExtraMovesItem>(rewards[i]);
        if (extraMoves) moves = extraMoves->Amount();
        engine::SceneObject& icon =
            Object().GetStage().Create(extraMoves ? *m_plusMovesRewardPrefab : *m_genericRewardPrefab, containers[i]);
        const auto sprite = extraMoves ? nullptr : m_inventoryItemSpriteAtlas->GetSpriteForItem(*rewards[i]);
        m_rewards.Add(presentation::RewardUIElementFactory::CreateView(rewards[i], icon.Find<world_ui::RewardUIElementMono>(), sprite));
    }
    config.AddMovesText->LocaliseWithKey("Info[PlayOns_NMoves]", {moves});
    if (config.WithBoostText) config.WithBoostText->SetActive(rewards.size() > 1);
    if (config.PurchaseCostText) config.PurchaseCostText->SetText(std::to_string(price));
}

FVPlayOnPopup::FVPlayOnPopup(FMPlayOnPopup& mono) : FVMatchBase(mono), m_mono(mono), m_coins(mono.CoinCounter()) {}
FVPlayOnPopup::~FVPlayOnPopup() = default;

// What is still missing for a win helps to decide.
FVPlayOnPopup::PreferencesList FVPlayOnPopup::SharedUIPrefs() const { return {{BackgroundFade, 1, true}, {HighlightTopMatchHUD, 1, true}}; }

void FVPlayOnPopup::StateEntry_Presenting() {
    m_coins.SetObservable(m_services->accountService->Account().DeferredInventory());
    const inventory::PlayOnService& playOns = *m_services->playOnService;
    const int price = playOns.GetPurchaseCost().Amount();
    if (playOns.IsPlayOnWithAdFeatureActiveAndAdReady()) {
        m_mono.ShowOffers(playOns.GetPlayOnRewards(), price, playOns.GetPlayOnWithAdRewards());
        m_services->gameAdService->TryFireAdOpportunityEventForPlacement(shop::AdPlacements::PlayOn);
    } else {
        m_mono.ShowOffer(playOns.GetPlayOnRewards(), price);
    }
    m_levelLossSummaryView.Reset(m_services->levelLossInformationProvider->GetLevelLossInformation());
    FVMatchBase::StateEntry_Presenting();
}

bool FVPlayOnPopup::TryShowNextLossSummary() {
    if (!m_levelLossSummaryView.TryShowNextItem(m_mono.LevelLossSummary())) return false;
    m_mono.ShowLossSummary();
    return true;
}

FSPlayOnPopup::FSPlayOnPopup(MatchGameSceneServices& services, PlayOnFlowStateResult& flowStateResult)
    : FSHoldingTheBoard(services), m_flowStateResult(flowStateResult) {
    m_viewProvider = std::make_unique<FindMatchGameLevelVariantMonoInSceneViewProvider<FMPlayOnPopup>>(services);
}

void FSPlayOnPopup::StateUpdate_Active() {
    FSMatchBase::StateUpdate_Active();
    if (std::exchange(m_requestPopup, false)) Stack()->Pop();
}

IFlowMessage::ProcessResult FSPlayOnPopup::ProcessMessage(const IFlowMessage& message) {
    const std::string text = message.AsString();
    if (text == k_purchaseButtonPressedMessage) {
        Purchase();
    } else if (text == k_adButtonPressedMessage) {
        ShowAd();
    } else if (text == k_addMoneyButtonMessage) {
        OpenShop();
    } else if (text == k_closeButtonPressedMessage) {
        Close();
    } else {
        return FSMatchBase::ProcessMessage(message);
    }
    return IFlowMessage::ProcessResult::OK_ActionedExclusive;
}

void FSPlayOnPopup::Purchase() {
    if (m_services.playOnService->TryPurchase(m_services.sessionService->Session())) {
        Answer(PlayOnFlowStateResultEnum::Accepted, "play_on");
    } else {
        OpenShop();
    }
}

void FSPlayOnPopup::ShowAd() {
    const auto onCompleted = [self = engine::Ref(this)](const std::string&, bool isWatched) {
        if (self && isWatched) self->OnAdWatched();
    };
    Stack()->Push(NewState<shop::FSShowAdFlowMatchGame>(shop::AdPlacements::PlayOn, onCompleted));
}

void FSPlayOnPopup::OnAdWatched() {
    m_services.playOnService->HandlePlayOnAdWatched(m_services.sessionService->Session());
    Answer(PlayOnFlowStateResultEnum::AcceptedWithAd, "play_on_with_ad");
}

void FSPlayOnPopup::Close() {
    auto* const view = dynamic_cast<FVPlayOnPopup*>(m_view.Get());
    if (!view || !view->TryShowNextLossSummary()) Answer(PlayOnFlowStateResultEnum::Rejected, "give_up");
}

void FSPlayOnPopup::Answer(PlayOnFlowStateResultEnum result, const char* outcome) {
    m_flowStateResult.Result = result;
    AnalyticsBuilder().SetOutcome(outcome);
    if (result != PlayOnFlowStateResultEnum::Rejected) m_services.accountService->RequestSaveOnActiveAccount(true, false);
    m_requestPopup = true;
}

void FSPlayOnPopup::OpenShop() { Stack()->Push(NewState<shop::FSMatchGameShop>("M3PlayOn_NotEnoughCurrency")); }

}  // namespace match_scene
