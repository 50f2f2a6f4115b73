#pragma once

#include "kit/framework/widgets/notifications.h"
#include "rules/account/game_account_provider.h"
#include "rules/config/game_feature_registry_service.h"
#include "rules/events/sales_contracts.h"
#include "rules/hud/medallions/medallion_creator.h"
#include "rules/shop/sale_states.h"
#include "rules/shop/sales_settings_model.h"

namespace experiments {
class GameExperimentsService;
}

namespace framework {
class ITimeProvider;
}

namespace settings {
class IRemoteSettingsService;
}

namespace shop {

class ShopService;

// Whether a sale may have its medallion while live events run.
class SalesMedallionAvailabilityProvider {
public:
    explicit SalesMedallionAvailabilityProvider(const events::IGameBrisaEventService& eventService) : m_eventService(eventService) {}

    // Whether an event's own offer may stand in for this sale.
    static bool IsConsidered(const std::string& saleId) { return saleId == "StarterBundle" || saleId == "StarterBundle2"; }
    bool IsAvailabilityReady() const;
    bool IsMedallionAvailable(const std::string& saleId) const;

private:
    const events::IGameBrisaEventService& m_eventService;
};

// Runs the sales for this player: each becomes active with the first segment that fits him, has its last chance when its time is
// up, and expires when he has seen that or has bought all he may, or when it is time for its next run. Its changes are saved with the
// account's next save.
class SalesService : public engine::Living,
                     public framework::IService,
                     public framework::IUpdateSubscriber,
                     public config::IGameFeature,
                     public hud::IMedallionCreator {
public:
    static constexpr const char* k_medallionIdentifier = "Sales";
    static constexpr engine::DateTime k_endlessSaleEndTime{engine::DateTime::k_lastTicks, engine::DateTimeKind::Utc};

    struct Setup {
        const framework::ITimeProvider& timeProvider;
        account::GameAccountProvider& gameAccountService;
        settings::IRemoteSettingsService& remoteSettingsService;
        events::IGameBrisaEventService& eventService;
        ShopService& shopService;
        const experiments::GameExperimentsService& gameExperimentsService;
        hud::IMedallionFactory& medallionFactory;
    };

    explicit SalesService(const Setup& setup);

    // What the next functions return is valid until the settings or the account change.
    engine::Maybe<const SaleItem> TryGetSaleItem(const std::string& saleId) const;
    engine::Maybe<const SaleItemState> TryGetSaleItemState(const std::string& saleId) const { return FindState(saleId); }
    engine::Maybe<const SaleItemData> TryGetSaleItemDataForActiveSegment(const std::string& saleId) const;
    std::optional<std::string> TryGetSaleIdWithPackId(const std::string& packId) const;
    bool PurchaseLimitMetForPackIDAndActiveSegment(const std::string& packID) const;

    // Whether this phone's store has what the sale sells. The sale may have begun on the player's other phone, and the store may
    // answer late.
    bool IsSoldHere(const std::string& saleId) const;
    // The sales that are active or have their last chance; in the second list, the one whose popup is to come first stands last.
    engine::List<std::string> GetActiveSaleIds() const;
    engine::List<std::string> GetSortedActiveSaleIds() const;
    std::optional<engine::DateTime> TryGetEndTimeForSale(const std::string& saleId) const;
    std::optional<engine::TimeSpan> TryGetRemainingTimeForSale(const std::string& saleId) const;

    // Whether the popup can be shown, which needs a price. Without a network the store tells none.
    bool CanShowSalesPopup(const std::string& saleId) const;
    bool IsSalesPopupAvailable(const std::string& saleId) const;
    void OnSalesPopupViewed(const std::string& saleId);

    engine::Maybe<const events::IDynamicOfferEvent> TryGetGMCEventForSale(const std::string& saleId) const;
    bool IsSalesPopupWaitingForGMCEventReskin(const std::string& saleId) const;
    // Whether the live events have changed since the last call.
    bool DynamicOfferEventsChangedLatch() { return std::exchange(m_dynamicOfferEventsChangedLatch, false); }

    std::string MedallionIdentifier() const override { return k_medallionIdentifier; }
    hud::IMedallionFactory& MedallionFactory() override { return m_setup.medallionFactory; }
    int GetMaxMedallionsForCategory(const std::string& category) const;
    const shop::SalesMedallionAvailabilityProvider SalesMedallionAvailabilityProvider;

    // Listeners hear the sale's id.
    engine::Listeners<const std::string&> OnSaleActivatedEvent, OnSaleLastChanceEvent, OnSaleExpiredEvent, OnSalePurchaseLimitReachedEvent;
    engine::Listeners<const std::string&> OnSalesPopupViewedEvent, OnSalesPopupAvailableEvent;

    void Update() override;

private:
    void OnActiveGameAccountChanged(account::GameAccount& account);
    void OnGameAccountTagSet(const std::string&, bool) { UpdateSaleItems(); }
    void OnRemoteSettingsUpdated();
    void OnPurchaseSucceeded(const ShopItem& item);
    void OnRefreshedEvents() { m_dynamicOfferEventsChangedLatch = true; }

    void EndWithdrawnSales();
    void AddSalesFromRemoteSettingsModel();
    void UpdateSaleItems();
    void UpdateSaleItem(const SaleItem& sale, SaleItemState& state);
    bool IsItsTime(const SaleItem& sale) const;
    void TryActivate(const SaleItem& sale, SaleItemState& state);
    void UpdateActive(const SaleItem& sale, SaleItemState& state);
    void SetSaleItemState(const SaleItem& sale, SaleItemState& state, SaleItemStateEnum newState);
    bool TryChooseEnd(const SaleItem& sale, const SaleItemData& data, SaleItemState& state) const;
    void FollowEvent(const SaleItemData& data, SaleItemState& state) const;
    engine::DateTime CalculateSalesPopupNextAvailableTime(const SaleItemData& data) const;
    bool IsSalesPopupDue(const SaleItemState& state, const SaleItemData& data) const;
    bool CanBeSoldHere(const SaleItemData& data) const;
    bool HasLeftSegment(const SaleItem& sale, const SaleItemState& state) const;
    bool HasLostItsEvent(const SaleItem& sale) const;
    bool WouldBeBack(const SaleItem& sale, const SaleItemState& state) const;

    engine::Maybe<SaleItemState> FindState(const std::string& saleId) const;
    int NumTimesPurchased(const std::string& packID) const;
    engine::DateTime Now() const;

    const Setup m_setup;
    SalesSettingsModel m_salesSettingsModel;
    engine::DateTime m_nextUpdateTime;
    engine::OrderedMap<std::string, bool> m_cachedSalesPopupAvailable;
    bool m_dynamicOfferEventsChangedLatch = false;
};

// Puts the dot on a sale's medallion when its popup is due, as it is for its last chance.
class SalesNotificationEvaluator : public engine::Living, public framework::INotificationEvaluator {
public:
    SalesNotificationEvaluator(SalesService& salesService, std::string saleId);

    int GetPendingNotificationsCount() const override { return m_salesService.IsSalesPopupAvailable(m_saleId); }

private:
    void Recount(const std::string&) { NotificationsCountChanged(GetPendingNotificationsCount()); }

    const SalesService& m_salesService;
    const std::string m_saleId;
};

}  // namespace shop
