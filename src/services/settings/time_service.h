#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <mutex>
#include <optional>
#include <string>

#include "engine/base/listeners.h"
#include "engine/base/waits.h"
#include "kit/foundation/service_manager.h"
#include "kit/framework/time/time_provider.h"

namespace backend {
class IHttpRequestProvider;
}

namespace engine {
class IDeviceClock;
}

namespace foundation {
class DataStoreManager;
class IFileSystem;
}  // namespace foundation

namespace settings {

class IConnectivityService;
class IDeviceUptimeProvider;
class TimeDataStore;

enum class TimeType { None, Local, Remote };

// For testers: shifts the game's clock and makes it run faster. All in seconds.
class TimeOffsetHandler {
public:
    static constexpr const char* k_saveModeNone = "None";
    static constexpr const char* k_saveModeDatastore = "Datastore";

    explicit TimeOffsetHandler(TimeDataStore& data);

    std::atomic<std::int64_t> UptimeDebugOffset = 0;
    std::atomic<std::int64_t> TimeMultiplierOffset = 0;  // seconds that TimeMultiplierFactor has added to the clock so far
    int TimeMultiplierFactor = 0;                        // extra seconds for each real one

    // Says whether the shifts hold in the next run too.
    void SetSaveMode(std::string_view mode);
    std::string GetSaveMode() const;

private:
    friend class TimeService;

    void Update(float dt);
    void Save();

    TimeDataStore& m_data;
    float m_partialSeconds = 0;
};

// What the time service is made with. All of it outlives the service.
struct TimeServiceSetup {
    IConnectivityService& connectivity;
    backend::IHttpRequestProvider& requestProvider;
    std::string gameCode;
    std::string baseDomain;
    foundation::IFileSystem& fileSystem;
    foundation::IFileSystem& encryptedFileSystem;
    const engine::IDeviceClock& clock;
    const IDeviceUptimeProvider& uptime;
    engine::Listeners<bool>& focusChanged;
};

// The game's clock: a moment once agreed on, and the time that the device has been running since. So setting the device's
// clock moves nothing; only after a restart of the device it has to be believed, until the backend tells the time.
class TimeService : public foundation::IService, public framework::ITimeProvider, public engine::Living {
public:
    explicit TimeService(TimeServiceSetup setup);
    ~TimeService() override;

    // Asks the backend, for five seconds at the most. Until it has answered it is asked again whenever focus or network return.
    engine::Task<> CompleteInitialisation();
    // Asks the backend, unless it has told the time already.
    engine::Task<> SyncUnlessDone();

    // The game's time; can be asked from any thread.
    engine::DateTime UtcNow() const override;
    bool IsCertain() const override { return TimeType() == settings::TimeType::Remote; }

    // Sets the clock to this time.
    void SetSyncTime(engine::DateTime time, settings::TimeType type);
    settings::TimeType TimeType() const;
    engine::DateTime TimeAtLastSync() const;
    std::int64_t UptimeAtLastSync() const;
    std::int64_t CurrentUptime() const;
    std::int64_t CurrentUptimeWithoutDebugOffsets() const;
    std::string HttpDomain() const;
    TimeOffsetHandler& OffsetHandler() { return m_offsetHandler; }

    static std::uint64_t ToEpochSeconds(engine::DateTime date) { return ToEpochMilliseconds(date) / 1000; }
    static std::uint64_t ToEpochMilliseconds(engine::DateTime date);
    static engine::DateTime EpochSecondsToDateTime(std::uint64_t seconds);
    static engine::DateTime EpochMillisecondsToDateTime(std::uint64_t milliseconds);

    void HandleUpdate(float dt) override;

private:
    engine::Task<> CheckRemoteTime();
    engine::Task<std::optional<engine::DateTime>> GetRemoteTimeAsync();
    // Sets the moment from which the time is counted. The caller holds the lock.
    void Anchor(engine::DateTime time, settings::TimeType type) const;
    void Commit();
    void OnFocusChanged(bool hasFocus);
    void OnChanceToSync(bool isThere);

    const TimeServiceSetup m_setup;
    const std::unique_ptr<foundation::DataStoreManager> m_dataStoreManager;
    const std::shared_ptr<TimeDataStore> m_data;
    TimeOffsetHandler m_offsetHandler;
    engine::TaskLock m_asking;

    mutable std::mutex m_lock;                       // protects the anchor, which readers on any thread may have to set anew
    mutable bool m_isBeforeAnchor = false;           // the uptime has gone back, and the device's clock stands in
    mutable std::atomic<bool> m_mustCommit = false;  // whether the main thread has yet to save the new anchor
};

}  // namespace settings
