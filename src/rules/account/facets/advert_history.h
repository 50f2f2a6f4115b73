#pragma once

#include <string>

#include "engine/base/date_time.h"
#include "engine/base/list.h"
#include "engine/base/ordered.h"
#include "engine/base/ref.h"

namespace engine {
class Fields;
}

namespace account {

// When the player watched adverts to their end, so that none is offered too often. The account keeps it.
class AdvertHistoryData {
public:
    static constexpr int k_maxRecordsPerPlacement = 8;
    static constexpr int k_highestCap = 200;  // with a cap as high as this, adverts are as good as unlimited

    struct Record {
        std::string placementId;
        engine::DateTime timeWatched;
    };

    // The adverts watched at each placement, the oldest first.
    engine::OrderedMap<std::string, engine::List<engine::DateTime>> PlacementRecords;

    // Records an advert that was watched. The oldest records are dropped, but as many as the placement's cap are kept; with fewer,
    // nobody would ever reach it.
    void RecordAdPlacementShown(const std::string& placementId, engine::DateTime timeShown, int cap = 0);
    // The latest advert that was watched; none before the first one.
    std::optional<Record> TryGetMostRecentAdvertWatched() const;

    void Describe(engine::Fields& f);
};

// How many adverts the player asked for and saw. The maps count them by the provider of the adverts, AdsSeenWhy by what they were
// watched for.
struct AdTrackerDataModel {
    int TotalAdsRequested = 0;
    int TotalAdsSeen = 0;
    engine::OrderedMap<std::string, int> AdsRequested;
    engine::OrderedMap<std::string, int> AdsStarted;
    engine::OrderedMap<std::string, int> AdsClicked;
    engine::OrderedMap<std::string, int> AdsSeen;
    engine::OrderedMap<std::string, int> AdsSeenWhy;

    int AdsUnfilled() const { return TotalAdsRequested - TotalAdsSeen; }
    void Describe(engine::Fields& f);
};

}  // namespace account
