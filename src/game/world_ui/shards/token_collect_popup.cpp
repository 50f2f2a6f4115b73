#include "game/world_ui/shards/token_collect_popup.h"

#include <fmt/format.h>

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "game/framework/flow_view_providers.h"
#include "game/rewards/elements/inventory_item_sprite_atlas.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "rules/account/game_account_service.h"
#include "rules/account/shards/shard_system_service.h"
#include "rules/board/runtime/avatar_utils.h"
#include "rules/board/runtime/board_service.h"
#include "services/content/game_content_service.h"

namespace world_ui {

static const engine::Registered<FMTokenCollectPopup> s_tokenCollectPopup;

void FMTokenCollectPopup::Describe(engine::Fields& f) {
    FMArbitratedWorldPopup::Describe(f);
    f("InventoryAtlas", m_inventoryAtlas)("IconImage", m_iconImage)("CheckButton", m_checkButton)("TitleLabel", m_titleLabel);
    f("ShardTypeLabel", m_shardTypeLabel)("DescriptionLabel", m_descriptionLabel)("ProgressLabel", m_progressLabel);
}

std::unique_ptr<framework::FlowView> FMTokenCollectPopup::CreateFlowView() { return std::make_unique<FVTokenCollectPopup>(*this); }

void FMTokenCollectPopup::ShowToken(const events::Shard& shard, int countRequirement) {
    const bool isToken = shard.ShardType() == events::ShardTypeEnum::Consumable;
    if (m_titleLabel) m_titleLabel->LocaliseWithKey("Info[" + shard.ItemName() + "]");
    if (m_shardTypeLabel) m_shardTypeLabel->LocaliseWithKey(isToken ? "Info[Shard_Rare]" : "Info[Shard_Common]");
    if (m_descriptionLabel) m_descriptionLabel->SetText("Some sort of description.");
    if (m_progressLabel) m_progressLabel->SetText(fmt::format("{0}/{1}", countRequirement, countRequirement));
    if (m_iconImage) m_iconImage->SetSprite(m_inventoryAtlas->TryGetSprite(shard.ItemName()));
}

void FMTokenCollectPopup::SetButtonVisibility(bool isVisible) {
    if (m_checkButton) m_checkButton->SetActive(isVisible);
}

void FVTokenCollectPopup::StateEntry_Presenting() {
    m_derivedFlowMono.ShowToken(m_shard, m_services->shardsService->GetCountRequirement(m_shard.Key()));
    FVAnimatedArbitratedUI::StateEntry_Presenting();
}

void FVTokenCollectPopup::StateEntry_Dismissing() {
    RemoveSharedUIContestants();
    m_sequence = DismissSequence();
}

engine::Routine FVTokenCollectPopup::DismissSequence() {
    if (m_isEquiping) GoToAnimation(k_equipAnimationName);
    while (IsAnimating()) co_yield engine::k_nextFrame;
    GoToAnimation(DismissAnimName());
    co_yield FVAnimatedArbitratedUI::DismissSequence();
}

void FSTokenCollectPopup::OnViewProvided() {
    if (const auto view = View()) view->Init(m_shard);
    FSWorldBase::OnViewProvided();
}

world::FSWorldBase::ProcessResult FSTokenCollectPopup::ProcessMessage(const IFlowMessage& message) {
    auto& view = *View();
    if (message.AsString() == "Close") {
        view.OnContinuePressed();
    } else if (message.AsString() == k_equipButtonMessage && m_services.accountService->ActiveAccount()) {
        view.OnEquipPressed();
        Equip();
    } else {
        return FSWorldBase::ProcessMessage(message);
    }
    Stack()->Pop();
    return ProcessResult::OK_ActionedExclusive;
}

void FSTokenCollectPopup::Equip() {
    account::GameAccount& account = m_services.accountService->Account();
    account.PlayerToken().SetTokenName(board::AvatarUtils::TokenIdentifierToTokenName(m_shard.ItemName()));
    account.SaveEverywhere();
    m_services.boardService->UpdateAvatarBoardToken();
}

}  // namespace world_ui
