/*
 * Picks the ids of the running store out of settings that hold them for several, and writes
 * placements and impression details as text. Apple, Google Play and Amazon are compared in turn;
 * any other store gets empty ids from For and no call from Apply.
 */
#include "services/adverts/ad_placement.h"

#include <fmt/core.h>

#include "engine/base/text.h"
#include "engine/data/fields.h"

namespace adverts {

using foundation::StoreVendor;

TypedAdPlacement TypedAdPlacement::For(const AdPlacementDataModel& model, StoreVendor vendor) {
    const auto with = [&](const std::string& adId, const std::string& ownName) {
        // Only the name falls back on the shared one, never the ad id: with iosAdPlacementId empty
        // and adPlacementId "level_end", Apple gets "level_end".
        return TypedAdPlacement{model.placementType, adId, ownName.empty() ? model.adPlacementId : ownName};
    };
    if (vendor == StoreVendor::Apple) return with(model.iosAdId, model.iosAdPlacementId);
    if (vendor == StoreVendor::GooglePlay) return with(model.googlePlayAdId, model.googlePlayAdPlacementId);
    if (vendor == StoreVendor::Amazon) return with(model.amazonAdId, model.amazonAdPlacementId);
    return {model.placementType};
}

std::string TypedAdPlacement::ToString() const {
    return fmt::format("{{ placementType: {}, placementId: {},  adId: {} }}", engine::EnumName(placementType), placementId, adId);
}

std::string IAdImpressionData::GamePlacementId() const {
    const engine::Value* id = Details.Find(k_gamePlacementIdKey);
    return id ? id->AsText() : "";
}

std::string IAdImpressionData::ToString() const {
    std::vector<std::string> lines;
    for (const auto& [key, value] : Details.AsObject()) {
        // Text goes in bare, as WriteJson would put it in quotes. A null leaves the key with
        // nothing after its colon.
        lines.push_back(key + ": " + (value.IsText() ? value.AsText() : value.IsNull() ? "" : engine::WriteJson(value)));
    }
    return engine::Join(lines, "\n");
}

void VendorIdsSettings::Describe(engine::Fields& f) { f("gpId", gpId)("amazonId", amazonId)("appleId", appleId); }

void SettingsAdaptor::Apply() const {
    if (vendor == StoreVendor::Apple) idConnector.SetId(ids.appleId);
    if (vendor == StoreVendor::GooglePlay) idConnector.SetId(ids.gpId);
    if (vendor == StoreVendor::Amazon) idConnector.SetId(ids.amazonId);
}

}  // namespace adverts
