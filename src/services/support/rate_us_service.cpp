/*
 * Picks one way of asking for a rating when the service is built, and limits how often it is used.
 * The provider classes cover a store with a question of its own, a store with only a page, and
 * neither. ShowInAppReviewPopup keeps the times of recent requests in device storage, drops
 * expired ones, and saves the list before it calls the provider. Opening the store page directly
 * isn't limited.
 */
#include "services/support/rate_us_service.h"

#include "engine/app/device_clock.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "kit/foundation/records/data_store_manager.h"

namespace support {

class RateUsDataStore : public foundation::DataStoreBase {
public:
    static constexpr const char* k_typeName = "Quorvel.RateUs.DataStores.RateUsDataStore";

    std::vector<std::int64_t> recentIarInvokeTimestamps;  // ticks, the oldest first

    void SetTimestamps(std::vector<std::int64_t> timestamps) {
        SetField(recentIarInvokeTimestamps, std::move(timestamps), "RecentIarInvokeTimestamps");
    }
    void Describe(engine::Fields& f) override { f("recentIarInvokeTimestamps", recentIarInvokeTimestamps); }
};

namespace {

const engine::Registered<RateUsSettings> s_rateUsSettings;

class RateUsDummyProvider : public IRateUsProvider {
public:
    void ShowInAppReviewPopup() override {}
    void OpenStorePage() override {}
};

// For stores that have a page for ratings, but no question within the game.
class RateUsAndroidProvider : public IRateUsProvider {
public:
    // Keeps both references and reads the vendor and the identifier at each opening, so the
    // platform and the build data must outlive it.
    RateUsAndroidProvider(IRateUsPlatform& platform, const foundation::BuildData& build) : m_platform(platform), m_build(build) {}

    void ShowInAppReviewPopup() override { OpenStorePage(); }
    void OpenStorePage() override { m_platform.OpenStorePage(m_build.StoreVendor(), m_build.ApplicationIdentifier()); }

protected:
    IRateUsPlatform& m_platform;

private:
    const foundation::BuildData& m_build;
};

// For the store that can ask for a rating within the game.
class RateUsGpProvider : public engine::Living, public RateUsAndroidProvider {
public:
    using RateUsAndroidProvider::RateUsAndroidProvider;

    void ShowInAppReviewPopup() override { RunReviewFlow(); }

private:
    engine::Task<> RunReviewFlow() {
        const auto reviewInfo = co_await m_platform.RequestReviewFlow();
        // Without data from the store there is nothing to launch, so the player gets the store
        // page instead.
        reviewInfo ? m_platform.LaunchReviewFlow(*reviewInfo) : OpenStorePage();
    }
};

std::unique_ptr<IRateUsProvider> GetImplementationForPlatform(engine::Maybe<IRateUsPlatform> platform, const foundation::BuildData& build) {
    using enum foundation::StoreVendor;
    if (platform && build.StoreVendor() == GooglePlay) return std::make_unique<RateUsGpProvider>(*platform, build);
    if (platform && build.StoreVendor() == Amazon) return std::make_unique<RateUsAndroidProvider>(*platform, build);
    // Without a platform, or with another store, requests end here and do nothing.
    return std::make_unique<RateUsDummyProvider>();
}

}  // namespace

void RateUsSettings::Describe(engine::Fields& f) { f("IOSAppStoreId", IOSAppStoreId); }

RateUsService::RateUsService(engine::Maybe<IRateUsPlatform> platform, const foundation::BuildData& build,
                             foundation::IDataStoreManager& dataStoreManager, const engine::IDeviceClock& clock, Limit limit)
    : m_implementation(GetImplementationForPlatform(platform, build)),
      m_dataStoreManager(dataStoreManager),
      m_dataStore(dataStoreManager.RegisterDeviceStorage<RateUsDataStore>()),
      m_clock(clock),
      m_limit(limit) {}

void RateUsService::ShowInAppReviewPopup(bool force) {
    const engine::DateTime now = m_clock.UtcNow();
    std::vector<std::int64_t> recent = m_dataStore->recentIarInvokeTimestamps;
    // A request exactly one period old no longer counts. With a limit of 3 in 365 days, requests
    // made 400, 200 and 10 days ago leave two, so a new one is allowed; another on the same day
    // finds three and is refused unless forced.
    std::erase_if(recent, [&](std::int64_t ticks) { return ticks <= (now - m_limit.period).ticks; });
    const bool isAllowed = force || std::ssize(recent) < m_limit.inAppReviews;
    // Forced requests are recorded too, and so use up the limit.
    if (isAllowed) recent.push_back(now.ticks);
    // A refused request that drops no old times leaves the list as it was, and nothing is saved.
    if (recent != m_dataStore->recentIarInvokeTimestamps) {
        m_dataStore->SetTimestamps(std::move(recent));
        m_dataStoreManager.Commit(*m_dataStore);
    }
    if (isAllowed) m_implementation->ShowInAppReviewPopup();
}

}  // namespace support
