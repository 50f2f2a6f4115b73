#pragma once

#include <memory>

#include "engine/assets/asset.h"
#include "engine/base/date_time.h"
#include "engine/base/ref.h"
#include "kit/foundation/service_manager.h"
#include "services/support/rate_us_platform.h"

namespace engine {
class IDeviceClock;
}

namespace foundation {
class IDataStoreManager;
}

namespace support {

class RateUsDataStore;

// The game's ids at the stores; only the iOS build has one.
class RateUsSettings : public engine::Asset {
public:
    std::string IOSAppStoreId;

    void Describe(engine::Fields& f) override;
};

// How one store takes ratings.
class IRateUsProvider {
public:
    virtual ~IRateUsProvider() = default;
    virtual void ShowInAppReviewPopup() = 0;
    virtual void OpenStorePage() = 0;
};

// Opens the game's page in the store, or lets the store ask for a rating within the game. The device remembers when it has.
class RateUsService : public foundation::IService {
public:
    struct Limit {
        int inAppReviews = 3;
        engine::TimeSpan period = engine::TimeSpan::Days(365);
    };

    // On a device without a store, nothing is ever shown.
    RateUsService(engine::Maybe<IRateUsPlatform> platform, const foundation::BuildData& build,
                  foundation::IDataStoreManager& dataStoreManager, const engine::IDeviceClock& clock, Limit limit);

    void OpenStorePage() { m_implementation->OpenStorePage(); }
    // Lets the store ask for a rating. When the limit for such questions is reached, it asks only with `force`.
    void ShowInAppReviewPopup(bool force);

private:
    const std::unique_ptr<IRateUsProvider> m_implementation;
    foundation::IDataStoreManager& m_dataStoreManager;
    const std::shared_ptr<RateUsDataStore> m_dataStore;
    const engine::IDeviceClock& m_clock;
    const Limit m_limit;
};

}  // namespace support
