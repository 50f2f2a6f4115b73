#include "game/events/dig/minigame_dig_main_popup_mono.h"

#include "engine/data/fields.h"
#include "engine/draw/text/label.h"
#include "engine/scene/template.h"
#include "game/events/dig/minigame_dig_main_popup_view.h"
#include "game/events/dig/minigame_dig_reveal_element.h"
#include "game/events/dig/minigame_dig_top_panel.h"
#include "game/events/ui/reward_tiers_display.h"
#include "game/rewards/ceremonies/tiered_reward_presentation_ceremony.h"
#include "game/rewards/elements/inventory_item_sprite_atlas.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "kit/presentation/widgets/scroll_view_animator.h"

namespace events {

static const engine::Registered<FMMinigameDigMainPopup> s_digMainPopup;

void MinigameDigEventCurrencyCollectionCeremonyConfig::Describe(engine::Fields& f) {
    f("TravelDuration", TravelDuration)("MaxHeight", MaxHeight)("SplineStepsCount", SplineStepsCount);
    f("JoiningCPOffset", JoiningCPOffset)("TravelCurve", TravelCurve);
}

void FMMinigameDigMainPopup::Describe(engine::Fields& f) {
    FMTitledEventPopup::Describe(f);
    f("TopPanel", TopPanel)("MinigameDigRevealElement", MinigameDigRevealElement)("EventCurrencyLabel", m_eventCurrencyLabel);
    f("DelayBeforeUnusedTilesRemoval", DelayBeforeUnusedTilesRemoval)("NotEnoughCurrencyMessageText", NotEnoughCurrencyMessageText);
    f("NotEnoughCurrencyMessageAnimation", NotEnoughCurrencyMessageAnimation)("InventoryAtlas", InventoryAtlas);
    f("RewardTiersDisplay", RewardTiersDisplay)("ScrollViewAnimator", ScrollViewAnimator)("GrandPrizeRewardItem", GrandPrizeRewardItem);
    f("CeremonyLayer", CeremonyLayer)("RewardCeremonyConfig", RewardCeremonyConfig)("RewardElementTemplate", RewardElementTemplate);
    f("CurrencyStreamTemplate", CurrencyStreamTemplate)("EventCurrencyIconTransform", EventCurrencyIconTransform);
    f("EventCurrencyCollectionCeremonyConfig", EventCurrencyCollectionCeremonyConfig);
    f("EventCompletedParent", EventCompletedParent)("EventCompletedTitleTexts", EventCompletedTitleTexts);
    f("EventCompletedLabelText", EventCompletedLabelText)("OpenPouchGraphic", m_openPouchGraphic)("OpenChestGraphic", m_openChestGraphic);
}

std::unique_ptr<framework::FlowView> FMMinigameDigMainPopup::CreateFlowView() { return std::make_unique<FVMinigameDigMainPopup>(*this); }

void FMMinigameDigMainPopup::SetEventCurrency(int tokens) { m_eventCurrencyLabel->SetText(std::to_string(tokens)); }

void FMMinigameDigMainPopup::ShowBoardDarkening() { GetAnimationFSMMono()->GoToState("DarkenIn"); }

void FMMinigameDigMainPopup::HideBoardDarkening() { GetAnimationFSMMono()->GoToState("DarkenOut"); }

void FMMinigameDigMainPopup::HideBoardDarkeningImmediately() { GetAnimationFSMMono()->SkipToStateEnd("DarkenOut"); }

void FMMinigameDigMainPopup::SetPouchGraphicEnabled(bool isPouch) {
    m_openPouchGraphic->SetActive(isPouch);
    m_openChestGraphic->SetActive(!isPouch);
}

RewardTierDisplayItem& FMMinigameDigMainPopup::TierItem(int position) const {
    const auto& rows = RewardTiersDisplay->DisplayItems();
    const int row = std::max(position, 0);
    return row < rows.Count() ? *rows[row] : *GrandPrizeRewardItem;
}

}  // namespace events
