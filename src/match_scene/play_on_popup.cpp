#include "match_scene/play_on_popup.h"

#include "account/game_account_service.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/template.h"
#include "foundation/texts/localised_text_label.h"
#include "inventory/play_on_service.h"
#include "match3/core/grid.h"
#include "match3/core/grid_command.h"
#include "match_scene/match_game_session_flow.h"
#include "presentation/atlases/inventory_item_sprite_atlas.h"
#include "presentation/rewards/reward_ui_element_factory.h"
#include "shop/shop.h"
#include "world_ui/reward_ui_element_mono.h"

namespace match_scene {

using framework::IFlowMessage;
using enum framework::MatchHUDTypes;

namespace {

const engine::Registered<FMPlayOnPopup> s_playOnPopup;

class FVPlayOnPopup : public FVMatchBase {
public:
    explicit FVPlayOnPopup(FMPlayOnPopup& mono) : FVMatchBase(mono), m_mono(mono) {}

protected:
    void StateEntry_Presenting() override {
        const inventory::PlayOnService& playOns = *m_services->playOnService;
        m_mono.ShowOffer(playOns.GetPlayOnRewards(), playOns.GetPurchaseCost().Amount());
        FVMatchBase::StateEntry_Presenting();
    }
    PreferencesList SharedUIPrefs() const override { return {{BackgroundFade, 1, true}, {Objectives, 2, false}, {Currency, 2, true}}; }

private:
    FMPlayOnPopup& m_mono;
};

}  // namespace

void PlayOnPopupRewardsConfig::Describe(engine::Fields& f) {
    f("CentreRewardsContainer", CentreRewardsContainer)("LeftRewardsContainer", LeftRewardsContainer);
    f("RightRewardsContainer", RightRewardsContainer)("AddMovesText", AddMovesText)("PurchaseCostText", PurchaseCostText);
}

FMPlayOnPopup::FMPlayOnPopup() = default;
FMPlayOnPopup::~FMPlayOnPopup() = default;

void FMPlayOnPopup::Describe(engine::Fields& f) {
    FMMatchBase::Describe(f);
    f("GenericRewardPrefab", m_genericRewardPrefab)("PlusMovesRewardPrefab", m_plusMovesRewardPrefab);
    f("InventoryItemSpriteAtlas", m_inventoryItemSpriteAtlas);
    f("SinglePanelRewardsContainerConfig", m_singlePanelRewardsContainerConfig);
}

std::unique_ptr<framework::FlowView> FMPlayOnPopup::CreateFlowView() { return std::make_unique<FVPlayOnPopup>(*this); }

void FMPlayOnPopup::ShowOffer(const engine::List<inventory::ItemPtr>& rewards, int price) {
    const PlayOnPopupRewardsConfig& config = m_singlePanelRewardsContainerConfig;
    engine::SceneObject* const containers[] = {config.CentreRewardsContainer.Get(), config.LeftRewardsContainer.Get(),
                                               config.RightRewardsContainer.Get()};
    m_rewards.clear();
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
    config.PurchaseCostText->SetText(std::to_string(price));
}

FSPlayOnPopup::FSPlayOnPopup(MatchGameSceneServices& services, PlayOnFlowStateResult& flowStateResult)
    : FSMatchBase(services), m_flowStateResult(flowStateResult) {
    m_viewProvider = std::make_unique<FindMatchGameLevelVariantMonoInSceneViewProvider<FMPlayOnPopup>>(services);
}

void FSPlayOnPopup::StateEntry_Attaching() {
    FSMatchBase::StateEntry_Attaching();
    m_services.sessionService->Session().Grid().CommandProcessor().Lock();
}

void FSPlayOnPopup::StateExit_Detaching() {
    FSMatchBase::StateExit_Detaching();
    m_services.sessionService->Session().Grid().CommandProcessor().Release();
}

IFlowMessage::ProcessResult FSPlayOnPopup::ProcessMessage(const IFlowMessage& message) {
    const std::string text = message.AsString();
    if (text == k_purchaseButtonPressedMessage) {
        Purchase();
    } else if (text == k_addMoneyButtonMessage) {
        OpenShop();
    } else if (text == k_closeButtonPressedMessage) {
        GiveUp();
    } else {
        return FSMatchBase::ProcessMessage(message);
    }
    return IFlowMessage::ProcessResult::OK_ActionedExclusive;
}

void FSPlayOnPopup::Purchase() {
    if (!m_services.playOnService->TryPurchase(m_services.sessionService->Session())) {
        OpenShop();
        return;
    }
    m_services.accountService->RequestSaveOnActiveAccount(true, false);
    m_flowStateResult.Result = PlayOnFlowStateResultEnum::Accepted;
    Stack()->Pop();
}

void FSPlayOnPopup::GiveUp() {
    m_flowStateResult.Result = PlayOnFlowStateResultEnum::Rejected;
    Stack()->Pop();
}

void FSPlayOnPopup::OpenShop() { Stack()->Push(NewState<shop::FSMatchGameShop>("M3PlayOn_NotEnoughCurrency")); }

}  // namespace match_scene
