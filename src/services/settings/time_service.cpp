#include "services/settings/time_service.h"

#include "engine/app/device_clock.h"
#include "engine/data/fields.h"
#include "kit/foundation/records/data_store_manager.h"

namespace settings {

class TimeDataStore : public foundation::DataStoreBase {
public:
    static constexpr const char* k_typeName = "Quorvel.Core.TimeService.TimeDataStore";

    settings::TimeType TimeType{};
    engine::DateTime TimeAtLastSync;
    // The device's, in seconds since it started.
    std::int64_t UptimeAtLastSync = 0;
    std::int64_t UptimeAtSessionEnd = 0;

    void Describe(engine::Fields& f) override {
        f("TimeType", TimeType)("TimeAtLastSync", TimeAtLastSync)("UptimeAtLastSync", UptimeAtLastSync);
        f("UptimeAtSessionEnd", UptimeAtSessionEnd);
    }
};

TimeService::TimeService(foundation::DataStoreManager& dataStoreManager, const engine::IDeviceClock& device)
    : m_dataStoreManager(dataStoreManager), m_device(device), m_data(dataStoreManager.RegisterDeviceStorage<TimeDataStore>()) {
    const bool hasDeviceRestarted = CurrentUptime() < m_data->UptimeAtSessionEnd;
    if (m_data->TimeType == settings::TimeType::None || hasDeviceRestarted) {
        SetSyncTime(m_device.UtcNow(), settings::TimeType::Local);
    };
}

std::int64_t TimeService::CurrentUptime() const { return m_device.Uptime().ticks / engine::TimeSpan::k_ticksPerSecond; }

engine::DateTime TimeService::UtcNow() const {
    const std::int64_t elapsed = CurrentUptime() - m_data->UptimeAtLastSync;
    return m_data->TimeAtLastSync + engine::TimeSpan{std::max<std::int64_t>(elapsed, 0) * engine::TimeSpan::k_ticksPerSecond};
}

TimeType TimeService::TimeType() const { return m_data->TimeType; }

void TimeService::SetSyncTime(engine::DateTime time, settings::TimeType type) {
    m_data->TimeAtLastSync = time;
    m_data->TimeType = type;
    m_data->UptimeAtLastSync = m_data->UptimeAtSessionEnd = CurrentUptime();
    m_dataStoreManager.Commit(*m_data);
}

void TimeService::AppLostFocus() {
    m_data->UptimeAtSessionEnd = CurrentUptime();
    m_dataStoreManager.Commit(*m_data);
}

}  // namespace settings
