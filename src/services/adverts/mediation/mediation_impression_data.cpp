#include "services/adverts/mediation/mediation_impression_data.h"

#include <array>

namespace adverts {

namespace {

const char* KeyOf(MediationImpressionData::Detail detail) {
    static constexpr std::array k_keys{"game_placement_id",
                                       "currency_code",
                                       "adId",
                                       "adUnitId",
                                       "adUnitName",
                                       "adFormat",
                                       "placementName",
                                       "auctionId",
                                       "country",
                                       "ab",
                                       "segmentName",
                                       "adNetwork",
                                       "instanceName",
                                       "instanceId",
                                       "revenue",
                                       "precision",
                                       "encryptedCPM",
                                       "creativeId",
                                       "ab_group",
                                       "ad_provider",
                                       "placement_id",
                                       "placement_name",
                                       "placement_type",
                                       "price",
                                       "price_accuracy",
                                       "provider_name",
                                       "provider_placement_id"};
    const auto index = static_cast<std::size_t>(detail);
    return index < k_keys.size() ? k_keys[index] : "";
}

}  // namespace

MediationImpressionData::MediationImpressionData(const TypedAdPlacement& placement, const AdInfo& ad) {
    using D = Detail;
    ProviderPlacement = placement;
    const engine::Value revenue = ad.revenue ? engine::Value(*ad.revenue) : engine::Value();
    const std::pair<Detail, engine::Value> details[] = {{D::CurrencyCode, "USD"},
                                                        {D::AdId, ad.adId},
                                                        {D::AdUnitId, ad.adUnitId},
                                                        {D::AdUnitName, ad.adUnitName},
                                                        {D::AdFormat, ad.adFormat},
                                                        {D::PlacementName, ad.placementName},
                                                        {D::AuctionId, ad.auctionId},
                                                        {D::CreativeId, ad.creativeId},
                                                        {D::Country, ad.country},
                                                        {D::Ab, ad.ab},
                                                        {D::SegmentName, ad.segmentName},
                                                        {D::AdNetwork, ad.adNetwork},
                                                        {D::InstanceName, ad.instanceName},
                                                        {D::InstanceId, ad.instanceId},
                                                        {D::Revenue, revenue},
                                                        {D::Precision, ad.precision},
                                                        {D::EncryptedCpm, ad.encryptedCpm},
                                                        {D::AbGroup, ad.ab},
                                                        {D::AdProvider, ad.adNetwork},
                                                        {D::PlacementId, ad.instanceId},
                                                        {D::PlacementNameLegacy, ad.placementName},
                                                        {D::PlacementType, ad.adFormat},
                                                        {D::Price, revenue},
                                                        {D::PriceAccuracy, ad.precision},
                                                        {D::ProviderPlacementId, ad.placementName},
                                                        {D::ProviderName, k_providerName}};
    for (const auto& [detail, value] : details) Details.Set(KeyOf(detail), value);
}

std::string MediationImpressionData::GetImpressionDataField(Detail detail, std::string defaultValue) const {
    const engine::Value* value = Details.Find(KeyOf(detail));
    return value && value->IsText() ? value->AsText() : defaultValue;
}

double MediationImpressionData::GetImpressionDataField(Detail detail, double defaultValue) const {
    const engine::Value* value = Details.Find(KeyOf(detail));
    return value && value->IsNumber() ? value->AsNumber() : defaultValue;
}

}  // namespace adverts
