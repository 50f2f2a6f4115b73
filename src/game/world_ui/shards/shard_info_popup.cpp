#include "game/world_ui/shards/shard_info_popup.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "game/events/core/event_contracts.h"
#include "game/events/core/event_reward_cards.h"
#include "game/events/core/game_brisa_event_service.h"
#include "game/events/core/reward_track_progress.h"
#include "game/hud/medallions/medallion_input.h"
#include "game/hud/medallions/timed_medallion.h"
#include "game/hud/world_hud.h"
#include "game/rewards/elements/inventory_item_sprite_atlas.h"
#include "game/world_ui/shards/shard_inventory_screen.h"
#include "game/world_ui/shards/shard_inventory_ui_element.h"
#include "game/world_ui/shards/shard_inventory_ui_element_initialiser.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "kit/framework/flow/scene_view_providers.h"
#include "rules/account/reward_cards/reward_card_packs.h"
#include "rules/account/shards/shard_system_service.h"

namespace world_ui {
namespace {

const engine::Registered<ShardInventoryShardInfoPanel> s_shardInfoPanel;
const engine::Registered<FMShardInventoryShardInfo> s_shardInfoPopup;

const events::IRewardTrackProgress* AsTrack(const events::Event& event) {
    return dynamic_cast<const events::IRewardTrackProgress*>(&event);
}

bool DealsShard(const events::Event& event, const events::ShardKey& key) {
    const auto decks = event.GetModule<events::RewardCardDeckEventModule>();
    return decks && std::ranges::any_of(decks->Packs(),
                                        [&](const auto& pack) { return account::RewardCardPackQueries::ContainsShard(*pack.second, key); });
}

std::string TitleOfShardSource(const events::Event& event) {
    const auto proxy = event.GetComponentProxyByType<events::IComponentProxy>();
    return proxy ? proxy->TitleLabel() : event.GetLocalisedText("titleLabel");
}

}  // namespace

void ShardInventoryShardInfoPanel::Describe(engine::Fields& f) {
    f("TitleLabel", m_titleLabel)("DescriptionLabel", m_descriptionLabel)("DescriptionKey", m_descriptionKey);
    f("CheckButton", m_checkButton)("ShardInventoryUIElement", ShardInventoryUIElement);
}

void ShardInventoryShardInfoPanel::SetTitle(const std::string& key) { m_titleLabel->LocaliseWithKey(key); }

void ShardInventoryShardInfoPanel::SetDescription(const std::optional<std::string>& sourceTitle) {
    m_descriptionLabel->LocaliseWithKey(sourceTitle ? m_descriptionKey : k_defaultDescriptionLocaKey, {sourceTitle.value_or("")});
}

void ShardInventoryShardInfoPanel::SetButtonVisibility(bool isVisible) { m_checkButton->SetActive(isVisible); }

void FMShardInventoryShardInfo::Describe(engine::Fields& f) {
    FMArbitratedWorldPopup::Describe(f);
    f("ConsumablePanel", m_consumablePanel)("InventoryPanel", m_inventoryPanel)("SeasonalPanel", m_seasonalPanel);
    f("InventoryAtlas", InventoryAtlas)("ButtonLabel", m_buttonLabel)("ShardTypeLabel", m_shardTypeLabel);
}

std::unique_ptr<framework::FlowView> FMShardInventoryShardInfo::CreateFlowView() {
    return std::make_unique<FVShardInventoryShardInfo>(*this);
}

ShardInventoryShardInfoPanel& FMShardInventoryShardInfo::ShowPanelFor(const events::Shard& shard) {
    const bool isBlueprint = shard.ShardType() == events::ShardTypeEnum::InventoryItem;
    const auto& shown = isBlueprint ? m_inventoryPanel : shard.Themed() ? m_seasonalPanel : m_consumablePanel;
    for (const auto& panel : {m_consumablePanel, m_inventoryPanel, m_seasonalPanel}) panel->Object().SetActive(panel == shown);
    return *shown;
}

void FMShardInventoryShardInfo::SetButtonLabel(const char* key) { m_buttonLabel->LocaliseWithKey(key); }

void FMShardInventoryShardInfo::SetTagLabel(const std::string& text) {
    if (m_shardTypeLabel) m_shardTypeLabel->SetText(text);
}

std::shared_ptr<events::Event> FVShardInventoryShardInfo::TryGetShardSource() const {
    const events::GameBrisaEventService& running = *m_services->gameBrisaEventService;
    if (m_shard.ShardType() == events::ShardTypeEnum::InventoryItem) {
        const auto track =
            running.BrisaEventService().GetEarliestEvent([](const events::Event& event) { return AsTrack(event) != nullptr; });
        return track && AsTrack(*track)->CanShowMedallion() ? track : nullptr;
    }
    std::shared_ptr<events::Event> first;
    for (const events::EventPtr& event : running.GetActiveEvents()) {
        if (!DealsShard(*event, m_shard.Key())) continue;
        if (TryGetWayTo(*event)) return event;
        if (!first) first = event;
    }
    return first;
}

engine::Maybe<hud::FIEventMedallion> FVShardInventoryShardInfo::TryGetWayTo(engine::Maybe<const events::Event> source) const {
    for (const auto* medallion : m_services->worldHUDService->View().MedallionViews().GetMedallionsOfType<hud::EventMedallionView>()) {
        if (!medallion->IsMedallionForEvent(dynamic_cast<const events::IEvent*>(source.Get()))) continue;
        auto* const input = dynamic_cast<hud::FIEventMedallion*>(&medallion->FlowInputComponent());
        if (input && input->Refusal(*m_services).empty()) return input;
    }
    return {};
}

void FVShardInventoryShardInfo::StateEntry_Presenting() {
    FMShardInventoryShardInfo& popup = m_fmShardInventoryShardInfo;
    const bool isClaimable = m_services->shardsService->CanClaim(m_shard.Key());
    const auto source = TryGetShardSource();
    SetDismissMode(framework::FlowViewDismissMode::Blocking);
    popup.SetButtonLabel(isClaimable ? "Prompt[ShardInfo_Claim]" : "Prompt[ShardInfo_Check]");

    ShardInventoryShardInfoPanel& panel = popup.ShowPanelFor(m_shard);
    panel.SetTitle("Info[" + events::TimedInventoryItemShard::TryGetInventoryItemType(m_shard).value_or(m_shard.ItemName()) + "]");
    panel.SetDescription(source ? std::optional(TitleOfShardSource(*source)) : std::nullopt);
    ShardInventoryUIElementInitialiser::Initialise(*panel.ShardInventoryUIElement, m_shard, *popup.InventoryAtlas, *m_services, false);
    panel.SetButtonVisibility(isClaimable || TryGetWayTo(source.get()));
    FVAnimatedArbitratedUI::StateEntry_Presenting();
}

void FSShardInventoryShardInfo::OnViewProvided() {
    if (const auto view = View()) view->Init(m_shard);
    FSWorldBase::OnViewProvided();
}

world::FSWorldBase::ProcessResult FSShardInventoryShardInfo::ProcessMessage(const IFlowMessage& message) {
    const std::string text = message.AsString();
    if (text != "Close" && !(text == k_checkButtonMessage && TryCheck())) return FSWorldBase::ProcessMessage(message);
    Stack()->Pop();
    return ProcessResult::OK_ActionedExclusive;
}

bool FSShardInventoryShardInfo::TryCheck() {
    if (m_services.shardsService->ShardRedemptionHandler().TryRedeemSingle(m_shard.Key())) return true;
    auto& view = *View();
    const auto way = view.TryGetWayTo(view.TryGetShardSource().get());
    if (!way || !way->TryCreateNextFlowState(m_services)) return false;
    view.SetDismissMode(framework::FlowViewDismissMode::FireAndForget);
    m_inventory.SetPendingMessage(std::make_shared<hud::FIEventMedallion::EventMedallionPressedMessage>(*way));
    return true;
}

}  // namespace world_ui
