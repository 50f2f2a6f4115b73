#include "services/settings/connectivity_service.h"

#include <algorithm>

#include "engine/app/device_clock.h"
#include "engine/data/fields.h"
#include "kit/foundation/records/data_store_manager.h"
#include "services/backend/transport/http_request.h"
#include "services/backend/transport/http_response.h"

namespace settings {

class ConnectivityServiceDataStore : public foundation::DataStoreBase, public foundation::UnencryptedDataStoreAttribute {
public:
    static constexpr const char* k_typeName = "Quorvel.Core.ConnectivityService.ConnectivityServiceDataStore";

    ConnectivityOverrideStates OverrideState{};

    void Describe(engine::Fields& f) override { f("OverrideState", OverrideState); }
};

void QoS::AddReading(std::int64_t milliseconds, int retryCount, std::int64_t limitMilliseconds) {
    if (m_retryCounts.size() == k_rollingSampleCount) {
        m_retryCounts.erase(m_retryCounts.begin());
        m_timerMillisecondsValues.erase(m_timerMillisecondsValues.begin());
    }
    m_retryCounts.push_back(retryCount);
    m_timerMillisecondsValues.push_back(milliseconds);

    std::int64_t sum = 0;
    for (const std::int64_t time : m_timerMillisecondsValues) sum += std::min(time, limitMilliseconds);
    m_averageTimerMilliseconds = sum / std::ssize(m_timerMillisecondsValues);
}

ConnectivityService::ConnectivityService(const IReachability& reachability, const engine::IDeviceClock& clock,
                                         foundation::IFileSystem& fileSystem, foundation::IFileSystem& encryptedFileSystem)
    : m_reachability(reachability),
      m_clock(clock),
      m_dataStoreManager(std::make_unique<foundation::DataStoreManager>(fileSystem, encryptedFileSystem)),
      m_dataStore(m_dataStoreManager->RegisterDeviceStorage<ConnectivityServiceDataStore>()) {
    InitialiseDebugOverride();
}

ConnectivityService::~ConnectivityService() = default;

bool ConnectivityService::ConnectionStatus() const {
    using enum ConnectivityOverrideStates;
    if (ConnectivityOverrideState != NoOverride) return ConnectivityOverrideState == OverrideToConnected;
    if (NetworkType() == NetworkReachability::NotReachable) return false;
    return !m_shelfLifeExpiry || m_clock.MonotonicTicks() > *m_shelfLifeExpiry;
}

void ConnectivityService::ProcessResponse(const backend::HttpRequestBuilder& request, engine::Maybe<const backend::HttpResponse> response,
                                          int retryCount) {
    const std::int64_t now = m_clock.MonotonicTicks();
    if (!response || !response->NetworkSuccess()) {
        const std::int64_t sentAt = now - (response ? response->RoundTripTimeMilliseconds * engine::TimeSpan::k_ticksPerMillisecond : 0);
        const bool isOnlyAnswerLost = (response && response->WasSent) || (m_lastAnswerAt && *m_lastAnswerAt > sentAt);
        if (!isOnlyAnswerLost) m_shelfLifeExpiry = now + m_errorShelfLifeInMilliseconds * engine::TimeSpan::k_ticksPerMillisecond;
        return;
    }
    m_shelfLifeExpiry.reset();
    m_lastAnswerAt = now;
    m_connectivityQoS.AddReading(response->RoundTripTimeMilliseconds, retryCount, request.TemplateTimeoutSeconds() * std::int64_t{1000});
}

void ConnectivityService::HandleUpdate(float) {
    const bool previouslyReachable = std::exchange(m_currentlyReachable, ConnectionStatus());
    if (previouslyReachable != m_currentlyReachable)
        OnConnectionStatusChanged.RaiseEach("A listener to the connectivity", m_currentlyReachable);
    const bool isForcedOffline = ConnectivityOverrideState == ConnectivityOverrideStates::OverrideToUnconnected;
    if (isForcedOffline || NetworkType() == NetworkReachability::NotReachable) {
        m_hasNetwork = false;
        // waits until a failure in the old network no longer keeps the game offline
    } else if (!m_hasNetwork && m_currentlyReachable) {
        m_hasNetwork = true;
        OnNetworkReturned.RaiseEach("A listener to the network's return");
    }
}

void ConnectivityService::SetErrorShelfLifeInMilliseconds(int milliseconds) { m_errorShelfLifeInMilliseconds = std::max(1, milliseconds); }

ConnectivityOverrideStates ConnectivityService::OverrideStateOnPersistent() const { return m_dataStore->OverrideState; }

void ConnectivityService::SetOverrideNextSession(ConnectivityOverrideStates state) {
    m_dataStore->OverrideState = state;
    m_dataStoreManager->Commit(*m_dataStore);
}

void ConnectivityService::InitialiseDebugOverride() {
    if (OverrideStateOnPersistent() == ConnectivityOverrideStates::NoOverride) return;
    ConnectivityOverrideState = OverrideStateOnPersistent();
    ResetOverrideNextSession();
}

}  // namespace settings
