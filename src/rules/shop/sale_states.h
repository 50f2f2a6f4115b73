#pragma once

#include <string>

#include "engine/base/date_time.h"
#include "engine/base/ordered.h"

namespace engine {
class Fields;
}

namespace shop {

enum class SaleItemStateEnum { Inactive, Active, LastChance, Expired, PurchaseLimitReached };

// How far a sale has come for one player. Empty dates are not set.
struct SaleItemState {
    SaleItemStateEnum State = SaleItemStateEnum::Inactive;
    engine::DateTime EndTime;                      // when an active sale turns to its last chance
    engine::DateTime SalesPopupNextAvailableTime;  // before this time the popup isn't shown again
    std::string SegmentId;                         // the segment of players whose offer is running; empty until one is chosen
    engine::DateTime RepeatTime;                   // when an expired sale comes back
    int NumTimesPackIDPurchased = 0;               // how often the pack had been bought when the segment was chosen
    std::string EventId;                           // of the live event with which the sale ends, if there is one

    void Describe(engine::Fields& f);
};

// How far each sale has come, by the sale's id. The account keeps it.
struct SalesServiceDataModel {
    engine::OrderedMap<std::string, SaleItemState> SaleItemStates;

    void Describe(engine::Fields& f);
};

}  // namespace shop
