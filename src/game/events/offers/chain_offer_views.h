#pragma once

#include "game/events/offers/chain_offer_event.h"
#include "game/events/offers/chain_offer_tiers.h"
#include "game/events/ui/titled_event_popup.h"
#include "game/rewards/ceremonies/tiered_reward_presentation_ceremony.h"

namespace events {

class FMChainOfferPopup : public FMTitledEventPopup {
public:
    engine::Ref<engine::Label> DescriptionTextLabel;

    bool IsCompatible(ChainOfferUiType type) const { return type == m_supportedUiType; }

    void Describe(engine::Fields& f) override;

private:
    ChainOfferUiType m_supportedUiType{};
};

class FMChainOfferCompletedPopup : public FMChainOfferPopup {
protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

class FMChainOfferMainPopup : public FMChainOfferPopup {
public:
    engine::List<engine::Ref<engine::Label>> TitleLabelsOne, TitleLabelsTwo;
    int CoinOfferCost = 0;

    engine::Ref<ChainOfferRewardTiersDisplay> RewardTiersDisplay;
    ChainOfferTrackLayout Track;
    engine::List<engine::Ref<engine::SceneObject>> Arrows;  // from each seen row to the next; may be empty
    float PopupReferenceHeight = 0;                         // the popup's height at which the track isn't scaled
    float TierObjectsMinScale = 1, TierObjectsMaxScale = 1;
    bool ConsiderInitialXPositionOverride = true;  // the rows begin beside the screen, for a "Present" that brings them in
    bool PresentDisplayItems = true;

    // Counted in seconds from a slide's start: its end, the next row's unlocking, and the next claim.
    float ScrollTime = 0, UnlockTime = 0, UnlockAnimationTime = 0;
    engine::Curve ScrollCurve;

    engine::Shared<rewards::InventoryItemSpriteAtlas> InventoryAtlas;
    engine::Shared<engine::Template> RewardIconTemplate;
    engine::Shared<rewards::ChainOfferRewardCeremonyConfig> RewardCeremonyConfig;

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

// The chain as a track of rows. When a tier is taken its rewards come out, and the track slides on by one.
class FVChainOfferMainPopup : public FVTitledEventPopup<ChainOfferEvent> {
public:
    static constexpr const char* k_grandPrizeMessage = "GrandPrize";

    explicit FVChainOfferMainPopup(FMChainOfferMainPopup& mono);

    // Whether the popup that follows a purchase holds the track still.
    bool IsLockedByPurchaseSucceededPopup = false;

    int CoinOfferCost() const { return m_popup.CoinOfferCost; }
    // Whether a tier can be claimed: only the current one, and only while the track is at rest and shows what it costs and brings.
    bool CanClaim(int tier) const { return !IsAnyAnimationPlaying() && !IsOutdated() && tier == m_event->GetCurrentProgress(); }
    // Tells why a later tier can't be claimed yet. The one that the track is only sliding to needs no reason.
    void OnClaimRefused(int tier) {
        if (tier > m_event->GetCurrentProgress()) m_tiers.OnButtonClicked(tier, m_event->ComponentProxyEvent().ChainTipLabel());
    }
    void OnClaimSucceeded(int tier);
    // Lets the popup hide behind a page that lies below the popups, until the popup is in front again.
    void MakeWayInBackground() { m_remainActiveInBackground = false; }

protected:
    void StateEntry_Presenting() override;
    engine::Routine PresentSequence() override;
    void StateEntry_Interactive() override;
    void StateUpdate_Interactive() override;
    void StateEntry_Dismissing() override;

private:
    void RefreshPopup();
    void SetupRewardTrackTiers();
    std::optional<std::string> CaptionOf(int tier) const;
    // Writes the price or the word on a row's button. False without the price, which the store may tell only later.
    bool TryLabelButton(ChainOfferRewardTierDisplayItem& row, int tier) const;
    void FitTierObjects();
    void PlaceRows(int leavingRow, float progress, std::optional<float> xOverride = {});

    // Whether the track shows offers from before a refresh of the events, which the studio may have changed since.
    bool IsOutdated() const { return m_shownRewards != m_event->Rewards(); }
    bool IsAnyAnimationPlaying() const { return m_isAnimating || m_shownProgress < m_event->GetCurrentProgress(); }
    engine::Routine ShowRewardsRoutine(int tier);
    engine::Routine ShowRewardsOf(MultiRewardDisplay& display);
    engine::Routine SlideAndUnlock();

    FMChainOfferMainPopup& m_popup;
    ChainOfferRewardTiersDisplay& m_tiers;
    int m_shownProgress = 0;
    engine::List<RewardPtr> m_shownRewards;
    engine::List<int> m_tiersWithoutPrice;
    engine::Routine m_animation;  // shows a tier's rewards, or slides the track on
    bool m_isAnimating = false;
    std::vector<engine::Routine> m_rewardRoutines;
    engine::List<engine::Ref<engine::SceneObject>> m_iconHolders;
};

}  // namespace events
