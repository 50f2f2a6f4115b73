#pragma once

#include "services/adverts/ad_placement.h"
#include "services/adverts/mediation/mediation_sdk.h"

namespace adverts {

// What the mediation SDK told of an advert that it showed, under the keys that analytics reads.
class MediationImpressionData : public IAdImpressionData {
public:
    static constexpr const char* k_providerName = "mediation";

    enum class Detail {
        GamePlacementId,
        CurrencyCode,
        AdId,
        AdUnitId,
        AdUnitName,
        AdFormat,
        PlacementName,
        AuctionId,
        Country,
        Ab,
        SegmentName,
        AdNetwork,
        InstanceName,
        InstanceId,
        Revenue,
        Precision,
        EncryptedCpm,
        CreativeId,
        AbGroup,
        AdProvider,
        PlacementId,
        PlacementNameLegacy,
        PlacementType,
        Price,
        PriceAccuracy,
        ProviderName,
        ProviderPlacementId
    };

    MediationImpressionData(const TypedAdPlacement& placement, const AdInfo& adInfo);

    // The text of a detail; the default for one that is missing or of the other kind.
    std::string GetImpressionDataField(Detail detail, std::string defaultValue) const;
    double GetImpressionDataField(Detail detail, double defaultValue) const;
};

}  // namespace adverts
