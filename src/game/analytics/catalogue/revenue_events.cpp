#include "game/analytics/catalogue/event_catalogue.h"
#include "game/analytics/catalogue/revenue_event_receipt_reader.h"
#include "rules/shop/game_ad_service.h"
#include "services/adverts/mediation/mediation_impression_data.h"

namespace analytics {

EventBase RevenueEvent(const RevenueSignal& signal, const foundation::BuildData& build) {
    using Reader = RevenueEventReceiptReader;
    Properties parameters{{"$price", signal.Price},
                          {"$productId", signal.ProductID},
                          {"$quantity", signal.Quantity},
                          {"$revenueType", signal.RevenueType},
                          {"context", signal.Context},
                          {"currency_code", signal.CurrencyCode},
                          {"currency_value", PropertyValue::Decimal{signal.CurrencyValue}},
                          {"coins_added", signal.CoinsAdded},
                          {"transaction_id", signal.TransactionId},
                          {"packId", signal.PackId}};
    Properties receipt = Reader::ReadEventProperties(signal.Receipt, build.StoreVendor());
    for (const auto& [key, text] : receipt) parameters.Set(key, text);
    return {.Name = "zelk_revenue",
            .EventProperties = std::move(parameters),
            .IapDetails = IAPDetails{.productId = signal.ProductID,
                                     .quantity = signal.Quantity,
                                     .price = signal.Price,
                                     .receipt = receipt[Reader::receiptEventPropertyKey].ToText(),
                                     .receiptSignature = receipt[Reader::receiptSignatureEventPropertyKey].ToText(),
                                     .revenueType = signal.RevenueType,
                                     .currency = signal.RevenueType,
                                     .transactionId = signal.TransactionId}};
}

EventBase PurchaseEvent(const PurchaseSignal& signal) {
    const Properties item{{"item_id", signal.ItemId}, {"item_name", signal.ItemName}, {"price", signal.Value}, {"quantity", 1}};
    return {"purchase",
            {{"transaction_id", signal.TransactionId},
             {"value", signal.Value},
             {"currency", signal.Currency},
             {"items", PropertyValue::Maps{item}}}};
}

EventBase ShopInteractionEvent(const ShopInteractionSignal& signal) {
    return {"shop_interaction", {{"context", signal.Context}, {"source", signal.Source}}};
}

EventBase StoreInteractionEvent(const StoreInteractionSignal& signal) {
    return {"store_interaction", {{"context", signal.Context}, {"outcome", signal.Outcome}, {"time_spent", signal.TimeSpent}}};
}

EventBase OfferPopupShownEvent(const OfferPopupShownSignal& signal) {
    return {"offer_popup_shown",
            {{"context", signal.Context},
             {"outcome", signal.Outcome},
             {"offer_name", signal.OfferName},
             {"offer_time", signal.OfferTime},
             {"product_id", signal.ProductId},
             {"time_taken", signal.TimeTaken}}};
}

EventBase AdOpportunityEvent(const shop::AdOpportunitySignal& signal) {
    return {"ad_opportunity", {{"opportunity_id", signal.placementId}}};
}
EventBase AdRequestedEvent(const AdRequestedSignal& signal) { return {"ad_requested", {{"ad_placement", signal.PlacementId}}}; }
EventBase AdReturnedEvent(const AdReturnedSignal& signal) { return {"ad_returned", {{"ad_placement", signal.PlacementId}}}; }
EventBase AdClickedEvent(const AdClickedSignal& signal) { return {"ad_clicked", {{"ad_placement", signal.PlacementId}}}; }

namespace {

// What the advert mediation has told of an advert that was shown. False for an advert that came without the mediation.
class ImpressionDetails {
public:
    using Detail = adverts::MediationImpressionData::Detail;

    explicit ImpressionDetails(const std::shared_ptr<const adverts::IAdImpressionData>& data)
        : m_data(dynamic_cast<const adverts::MediationImpressionData*>(data.get())) {}

    explicit operator bool() const { return m_data; }
    std::string operator[](Detail detail) const { return m_data->GetImpressionDataField(detail, std::string()); }
    double Earned() const { return m_data->GetImpressionDataField(Detail::Revenue, 0.0); }

private:
    const adverts::MediationImpressionData* const m_data;
};

}  // namespace

EventBase AdWatchedEvent(const AdWatchedSignal& signal) {
    using enum ImpressionDetails::Detail;
    const ImpressionDetails advert(signal.AdImpressionData);
    if (!advert) return {"ad_watched"};
    return {"ad_watched",
            {{"ad_placement", advert[GamePlacementId]},
             {"ad_provider", advert[AdNetwork]},
             {"currency_code", advert[CurrencyCode]},
             {"placement_id", advert[InstanceId]},
             {"placement_type", advert[AdFormat]},
             {"price", advert.Earned()},
             {"price_accuracy", advert[Precision]}}};
}

EventBase AdImpressionEvent(const AdImpressionSignal& signal) {
    using enum ImpressionDetails::Detail;
    const ImpressionDetails advert(signal.AdImpressionData);
    if (!advert) return {"ad_impression"};
    return {"ad_impression",
            {{"ad_platform", advert[AdNetwork]},
             {"ad_source", advert[AdProvider]},
             {"ad_format", advert[AdFormat]},
             {"ad_unit_name", advert[AdUnitName]},
             {"value", advert.Earned()},
             {"currency", advert[CurrencyCode]}}};
}

std::optional<AdRevenue> AdRevenueOf(const AdWatchedSignal& signal) {
    using enum ImpressionDetails::Detail;
    const ImpressionDetails advert(signal.AdImpressionData);
    if (!advert) return std::nullopt;
    return AdRevenue{AdRevenueSource::Mediation, advert.Earned(),    advert[CurrencyCode],
                     advert[AdNetwork],          advert[AdUnitName], advert[InstanceId]};
}

}  // namespace analytics
