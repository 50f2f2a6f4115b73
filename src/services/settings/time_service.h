#pragma once

#include <memory>

#include "kit/framework/services/service.h"
#include "kit/framework/time/time_provider.h"

namespace engine {
class IDeviceClock;
}

namespace foundation {
class DataStoreManager;
}

namespace settings {

class TimeDataStore;

enum class TimeType { None, Local, Remote };

// The game's clock: a moment once agreed on, and the time that the device has been running since. So setting the device's
// clock moves nothing; only after a restart of the device it has to be believed, until the backend tells the time.
class TimeService : public framework::IService, public framework::ITimeProvider, public framework::IAppFocusSubscriber {
public:
    TimeService(foundation::DataStoreManager& dataStoreManager, const engine::IDeviceClock& device);

    engine::DateTime UtcNow() const override;
    settings::TimeType TimeType() const;
    void SetSyncTime(engine::DateTime time, settings::TimeType type);

    void AppLostFocus() override;
    void AppGainedFocus() override {}

private:
    std::int64_t CurrentUptime() const;

    foundation::DataStoreManager& m_dataStoreManager;
    const engine::IDeviceClock& m_device;
    const std::shared_ptr<TimeDataStore> m_data;
};

}  // namespace settings
