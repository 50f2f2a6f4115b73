#include "rules/shop/sales_settings_model.h"

#include "engine/data/fields.h"

namespace shop {

void SaleItemViewData::Describe(engine::Fields& f) {
    f("TitleKey", TitleKey)("DiscountPercentage", DiscountPercentage);
    f("VisibleInCuratedShop", VisibleInCuratedShop)("OrderInCuratedShop", OrderInCuratedShop);
    f("VisibleInFullShop", VisibleInFullShop)("OrderInFullShop", OrderInFullShop);
    f("SalesPopupSuffix", SalesPopupSuffix)("ShowTimerInPopup", ShowTimerInPopup);
}

void SaleItemData::Describe(engine::Fields& f) {
    f("SaleBundle", SaleBundle)("DurationGovernedByEventType", DurationGovernedByEventType);
    f("DurationOffsetFromEndOfEvent", DurationOffsetFromEndOfEvent)("DurationInSeconds", DurationInSeconds);
    f("PopupCooldownInSeconds", PopupCooldownInSeconds)("PurchaseLimit", PurchaseLimit)("PopupStrategy", PopupStrategy);
    f("SaleItemViewData", SaleItemViewData)("ExpireWhenPrequisitesNotMet", ExpireWhenPrequisitesNotMet);
    f("PopupAvailabilityPrerequisites", PopupAvailabilityPrerequisites);
}

void SaleSegment::Describe(engine::Fields& f) { f("SegmentId", SegmentId)("Prerequisites", Prerequisites)("Data", Data); }

void SaleItem::Describe(engine::Fields& f) {
    f("SaleId", SaleId, engine::FieldStyle::Required)("ReskinFromGMCEvent", ReskinFromGMCEvent)("Segments", Segments);
    f("HasMedallion", HasMedallion)("MedallionPriority", MedallionPriority)("SaleCategory", SaleCategory);
    f("SalesPopupPriority", SalesPopupPriority)("StartTime", StartTime)("EndTime", EndTime);
    f("RepeatingSale", RepeatingSale)("RepeatingSaleCooldown", RepeatingSaleCooldown);
}

engine::List<const SaleBundle*> SalesSettingsModel::GetAllSaleBundles() const {
    engine::List<const SaleBundle*> bundles;
    for (const SaleItem& sale : SaleItems) {
        for (const auto& [id, segment] : sale.Segments) {
            if (segment.Data) bundles.Add(&segment.Data->SaleBundle);
        }
    }
    return bundles;
}

// Refuses numbers with which a sale would end at once, or come up on every way to the board.
static void Check(const SaleItemData& data) {
    settings::Require(data.DurationInSeconds >= 0, "DurationInSeconds");
    settings::Require(data.PopupCooldownInSeconds >= 0, "PopupCooldownInSeconds");
    settings::Require(data.PurchaseLimit >= 0, "PurchaseLimit");
    const int discount = data.SaleItemViewData.DiscountPercentage;
    settings::Require(discount >= 0 && discount <= 100, "DiscountPercentage");
}

// Checks the sales, as settings may come from the studio. Offers that can't be granted are dropped.
void SalesSettingsModel::OnPostDeserialisation() {
    for (SaleItem& sale : SaleItems) {
        for (auto& [id, segment] : sale.Segments) {
            if (segment.Data) Check(*segment.Data);
            if (segment.Data && !segment.Data->SaleBundle.CanBeGranted()) segment.Data.reset();
        }
    }
}

void SalesSettingsModel::Describe(engine::Fields& f) {
    GameSettingsDataModel::Describe(f);
    f("SaleItems", SaleItems)("PollingPeriod", PollingPeriod)("MaxMedallionsPerCategory", MaxMedallionsPerCategory);
}

}  // namespace shop
