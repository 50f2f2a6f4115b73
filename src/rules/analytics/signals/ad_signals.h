#pragma once

#include <memory>
#include <string>

namespace adverts {
class IAdImpressionData;
}

// The life of an advert. That there is one to watch is said by shop::AdOpportunitySignal.
namespace analytics {

struct AdRequestedSignal {
    std::string PlacementId;
};

// An advert begins to show: this signal, and then the next one. The data may be absent.
struct AdWatchedSignal {
    std::shared_ptr<const adverts::IAdImpressionData> AdImpressionData;
};
struct AdImpressionSignal {
    std::shared_ptr<const adverts::IAdImpressionData> AdImpressionData;
};

// Sent only by a provider that tells of a show apart from its impression. The game's doesn't.
struct AdShownSignal {
    std::shared_ptr<const adverts::IAdImpressionData> AdImpressionData;
};

struct AdClickedSignal {
    std::string PlacementId;
};

// The advert was watched to its end.
struct AdReturnedSignal {
    std::string PlacementId;
};

}  // namespace analytics
