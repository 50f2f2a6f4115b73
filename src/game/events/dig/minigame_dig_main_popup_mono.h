#pragma once

#include "engine/base/curve.h"
#include "game/events/ui/titled_event_popup.h"

namespace rewards {
class InventoryItemSpriteAtlas;
class ChainOfferRewardCeremonyConfig;
}  // namespace rewards

namespace presentation {
class AnimationFSMMono;
class ScrollViewAnimator;
}  // namespace presentation

namespace events {

class MinigameDigRevealElement;
class MinigameDigTopPanel;
class RewardTierDisplayItem;
class RewardTiersDisplay;

// How the tokens of a reward fly to their count.
struct MinigameDigEventCurrencyCollectionCeremonyConfig {
    float TravelDuration = 1;  // in seconds
    float MaxHeight = 0;       // above the start, in units of the popup
    int SplineStepsCount = 10;
    float JoiningCPOffset = 0.3f;
    engine::Curve TravelCurve;  // without keys: at an even speed

    void Describe(engine::Fields& f);
};

class FMMinigameDigMainPopup : public FMTitledEventPopup {
public:
    static constexpr const char* k_casPath = "EVENTS/MINIGAMEDIGEVENT/MinigameDigMainPopup.prefab";

    engine::Ref<MinigameDigTopPanel> TopPanel;
    engine::Ref<events::MinigameDigRevealElement> MinigameDigRevealElement;
    float DelayBeforeUnusedTilesRemoval = 0;  // in seconds
    engine::Ref<engine::Label> NotEnoughCurrencyMessageText;
    engine::Ref<presentation::AnimationFSMMono> NotEnoughCurrencyMessageAnimation;

    engine::Shared<rewards::InventoryItemSpriteAtlas> InventoryAtlas;
    engine::Ref<events::RewardTiersDisplay> RewardTiersDisplay;
    engine::Ref<presentation::ScrollViewAnimator> ScrollViewAnimator;
    engine::Ref<RewardTierDisplayItem> GrandPrizeRewardItem;

    // The layer for rewards and tokens that rise from a tier: within the list they would be cut off at its edge.
    engine::Ref<engine::SceneObject> CeremonyLayer;
    engine::Shared<rewards::ChainOfferRewardCeremonyConfig> RewardCeremonyConfig;
    engine::Shared<engine::Template> RewardElementTemplate;
    engine::Shared<engine::Template> CurrencyStreamTemplate;
    // Where flying tokens land: a quarter of its width to the right of its pivot, and half its height below.
    engine::Ref<engine::SceneObject> EventCurrencyIconTransform;
    MinigameDigEventCurrencyCollectionCeremonyConfig EventCurrencyCollectionCeremonyConfig;

    engine::Ref<engine::SceneObject> EventCompletedParent;
    engine::List<engine::Ref<engine::Label>> EventCompletedTitleTexts;
    engine::Ref<engine::Label> EventCompletedLabelText;

    void SetEventCurrency(int tokens);
    void ShowBoardDarkening();
    void HideBoardDarkening();
    void HideBoardDarkeningImmediately();
    // Chooses how the grand prize stands open at the end: as a pouch, or else as a chest.
    void SetPouchGraphicEnabled(bool isPouch);
    // The row at this place among the tiers; behind the last of them stands the grand prize.
    RewardTierDisplayItem& TierItem(int position) const;

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;

private:
    engine::Ref<engine::Label> m_eventCurrencyLabel;
    engine::Ref<engine::SceneObject> m_openPouchGraphic, m_openChestGraphic;
};

}  // namespace events
