#pragma once

#include <optional>

#include "engine/base/date_time.h"
#include "rules/shop/shop_items.h"
#include "services/settings/game_settings_data_model.h"

namespace shop {

enum class SaleItemPopupStrategy { Cooldown, OncePerDay };

// How a sale is shown.
struct SaleItemViewData {
    std::string TitleKey;
    int DiscountPercentage = 0;  // 0 shows no badge
    bool VisibleInCuratedShop = false;
    int OrderInCuratedShop = 0;
    bool VisibleInFullShop = false;
    int OrderInFullShop = 0;
    std::string SalesPopupSuffix;
    bool ShowTimerInPopup = false;

    void Describe(engine::Fields& f);
};

// What a sale offers one kind of player, and for how long.
struct SaleItemData {
    shop::SaleBundle SaleBundle;
    std::string DurationGovernedByEventType;  // it ends with this live event, less the offset
    engine::TimeSpan DurationOffsetFromEndOfEvent;
    int DurationInSeconds = 0;  // 0 lasts until the sale's end time
    int PopupCooldownInSeconds = 0;
    int PurchaseLimit = 0;
    SaleItemPopupStrategy PopupStrategy{};
    shop::SaleItemViewData SaleItemViewData;
    bool ExpireWhenPrequisitesNotMet = false;
    framework::PrerequisiteCollection PopupAvailabilityPrerequisites;

    void Describe(engine::Fields& f);
};

struct SaleSegment {
    std::string SegmentId;
    framework::PrerequisiteCollection Prerequisites;
    std::optional<SaleItemData> Data;

    void Describe(engine::Fields& f);
};

struct SaleItem {
    std::string SaleId;
    bool ReskinFromGMCEvent = false;  // whether a live event brings the sale's pictures
    engine::OrderedMap<std::string, SaleSegment> Segments;
    bool HasMedallion = false;
    int MedallionPriority = 0;
    std::string SaleCategory;
    int SalesPopupPriority = 0;
    engine::DateTime StartTime, EndTime;  // a date that isn't set doesn't limit the sale
    bool RepeatingSale = false;
    engine::TimeSpan RepeatingSaleCooldown;  // counted from the sale's end

    void Describe(engine::Fields& f);
};

// All sales there are.
class SalesSettingsModel : public settings::GameSettingsDataModel {
public:
    engine::List<SaleItem> SaleItems;
    float PollingPeriod = 1;                                        // in seconds
    engine::OrderedMap<std::string, int> MaxMedallionsPerCategory;  // a category that isn't listed may show one medallion

    // The bundles of every segment of every sale.
    engine::List<const SaleBundle*> GetAllSaleBundles() const;

    std::string_view GetTargetTypeAndVersion() const override { return "kq.sales-settings-model.v3"; }
    void OnPostDeserialisation() override;
    std::vector<settings::EntryList> IndependentEntries() const override { return {{"SaleItems", "SaleId"}}; }
    void Describe(engine::Fields& f) override;
};

}  // namespace shop
