#pragma once

#include "game/events/offers/chain_offer_content.h"
#include "rules/events/sales_contracts.h"
#include "rules/shop/shop_items.h"

namespace shop {
class SalesService;
class ShopService;
}  // namespace shop

namespace events {

// A chain of rewards that are taken one after another: for nothing, for an advert, for coins or for money. The progress is the
// index of the next one. Whoever moves the chain on also gives the tier's items. Only for a tier that is paid with money the event
// moves on by itself, in the same save as the shop's payout.
class ChainOfferEvent : public Event,
                        public IEventIntroducable,
                        public IEventConcludable,
                        public IExtraSaveDataReset,
                        public ISalesMedallionHider {
public:
    static constexpr const char* TypeAndVersion = "chain-offer.event.kq.v1";
    static constexpr const char* EventName = "ChainOfferEvent";

    ChainOfferEvent(EventService& eventService, const IGameDataModelProvider& gameData, const shop::SalesService& sales,
                    shop::ShopService& shop, WorldSceneEventStateBuilder mainPopup);

    // Set while the chain is on the screen, so that it doesn't end under the player's eyes.
    bool EventPopupOpen = false;
    engine::Listeners<> OnEndedEvent, OnTerminatedEvent;

    const ChainOfferEventComponentProxy& ComponentProxyEvent() const { return *GetComponentProxyByType<ChainOfferEventComponentProxy>(); }
    // Turn texts of the event's content into values; a text that the game doesn't know is an error.
    ChainOfferUiType GetUiType() const;
    ChainOfferEventOfferType GetChainOfferTypeForRewardIndex(int index) const;
    std::string GetMedallionVariantSuffix() const { return GetUiType() == ChainOfferUiType::DoubleTrack ? "V2" : ""; }

    std::string GetObjectiveType() const;
    int GetCurrentProgress() const;
    bool HasClaimedAllOffers() const { return GetCurrentProgress() >= Rewards().Count(); }
    bool CanGoOn() const;
    // Goes on to the next tier. The game may be saved meanwhile, so what the offer gives must be credited before.
    void IncrementEventProgress();

    std::string GetProductIdForRewardIndex(int index) const;
    shop::ShopItemPtr BuildShopItemForRewardTier(int index) const;
    // The paid tiers of all chains, for orders of an earlier run; those that are next in their chain come first.
    static engine::List<shop::ShopItemPtr> PaidTiers(const EventService& eventService);
    static bool IsTier(const shop::ShopItem& item);
    // Whether one of the present chains takes this order as the purchase of its next tier.
    static bool IsAnyWaitingFor(const shop::ShopItem& item, const EventService& eventService);

    bool CanShowMedallion() const { return StateCategory() == EventStateCategory::Active; }
    bool ShouldHideSaleMedallion() const override { return CanShowMedallion() && ComponentProxyEvent().Data().StarterBundleOffWhenActive; }

    bool CanShowDailyReminder() const;
    void SetAutomaticPopupTimeStamp() { Saved().AutomaticPopupTimestamp = UtcNow(); }
    bool CanIntroduceEvent() const override { return CanShowMedallion() && CanShowDailyReminder(); }
    bool IsOffer() const override { return true; }
    void MarkEventAsIntroduced() override { SetAutomaticPopupTimeStamp(); }
    const WorldSceneEventStateBuilder& IntroductionFlowStateBuilder() const override { return m_mainPopup; }

    bool HasLastChance() const { return IsDefaultEventEnded() && !Saved().LastChanceShown; }
    bool CanConcludeEvent() const override { return StateCategory() == EventStateCategory::Ending; }
    void MarkEventAsConcluded() override { Saved().LastChanceShown = true; }
    const WorldSceneEventStateBuilder& ConclusionFlowStateBuilder() const override { return m_mainPopup; }

    void OnCompletePopupSeen() { Saved().HasShownEventCompletedPopup = true; }
    bool HasCompleted() const override { return Saved().HasShownEventCompletedPopup; }
    void ResetExtraSaveData() override { Saved().HasShownEventCompletedPopup = Saved().LastChanceShown = false; }
    void ConsumeAllInboxNotifications() { Inbox().ConsumeAllNotifications(); }

protected:
    void OnDataUpdated() override;
    void RegisterStates() override;
    bool HasReachedAll() const override;
    void ForgetEnd() override;

private:
    ChainOfferEventSaveData& Saved() const { return GetSavedDataOfType<ChainOfferEventSaveData>(); }
    bool IsPaidTier(int index) const;
    bool IsOnSale(int tier) const;
    bool CanShopHandOut(int tier) const;
    bool IsWaitingFor(const shop::ShopItem& item) const;
    void OnPurchaseSucceeded(const shop::ShopItem& item);
    bool CanStartEvent() const;
    bool IsActiveSaleBlocking() const;
    bool CanTerminate() const { return !EventPopupOpen && (HasCompleted() || !HasLastChance()); }

    const IGameDataModelProvider& m_gameData;
    const shop::SalesService& m_sales;
    const shop::ShopService& m_shop;
    const WorldSceneEventStateBuilder m_mainPopup;
};

}  // namespace events
