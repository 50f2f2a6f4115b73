#pragma once

#include <memory>
#include <string>

namespace adverts {
class IAdImpressionData;
}

// The signals of an advert, from the request to its end. That an advert can be watched is told by shop::AdOpportunitySignal.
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

// An advert is shown. Sent only by providers that report this apart from the impression; the game's provider doesn't.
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
