#pragma once

#include <optional>
#include <string>

#include "engine/data/value.h"
#include "kit/foundation/build/build_data.h"
#include "services/adverts/ad_service_settings_data_model.h"

namespace adverts {

// A place for adverts as the provider knows it in the running store. In a store without adverts both ids are empty.
struct TypedAdPlacement {
    PlacementType placementType{};
    std::string adId, placementId;

    static TypedAdPlacement For(const AdPlacementDataModel& model, foundation::StoreVendor vendor);

    std::string ToString() const;
    bool operator==(const TypedAdPlacement&) const = default;
};

// A placement; none for an id that the settings don't know.
using MaybePlacement = std::optional<TypedAdPlacement>;

// What is known of one advert that was shown.
class IAdImpressionData {
public:
    static constexpr const char* k_gamePlacementIdKey = "game_placement_id";

    virtual ~IAdImpressionData() = default;

    std::string NetworkInstanceId;
    engine::Value Details = engine::Value::Object();
    MaybePlacement ProviderPlacement;

    std::string GamePlacementId() const;
    void SetGamePlacementId(std::string id) { Details.Set(k_gamePlacementIdKey, std::move(id)); }
    // Writes a line for each detail.
    std::string ToString() const;
};

class IIdConnector {
public:
    virtual ~IIdConnector() = default;
    virtual void SetId(const std::string& id) = 0;
};

// The ids of one thing, such as this app's key for adverts, in the three app stores.
struct VendorIdsSettings {
    std::string gpId, amazonId, appleId;

    void Describe(engine::Fields& f);
};

// Reads the ids of a vendor: hands over the running store's; in any other store nothing.
struct SettingsAdaptor {
    foundation::StoreVendor vendor;
    IIdConnector& idConnector;
    const VendorIdsSettings& ids;

    void Apply() const;
};

}  // namespace adverts
