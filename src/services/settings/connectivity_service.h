#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "engine/base/listeners.h"
#include "engine/base/ref.h"
#include "kit/foundation/service_manager.h"
#include "kit/framework/services/service.h"
#include "services/settings/reachability.h"

namespace backend {
class HttpRequestBuilder;
struct HttpResponse;
}  // namespace backend

namespace foundation {
class DataStoreManager;
class IFileSystem;
}  // namespace foundation

namespace settings {

class ConnectivityServiceDataStore;

enum class ConnectivityOverrideStates { NoOverride, OverrideToConnected, OverrideToUnconnected };

// Whether the game is online.
class IConnectivityService : public foundation::IService {
public:
    virtual bool ConnectionStatus() const = 0;
    virtual NetworkReachability NetworkType() const = 0;
    // Whoever has sent a request to the backend tells how it went; without a response when it couldn't be sent.
    virtual void ProcessResponse(const backend::HttpRequestBuilder& request, engine::Maybe<const backend::HttpResponse> response,
                                 int retryCount) = 0;

    // Listeners hear the new status, once a frame at the most.
    engine::Listeners<bool> OnConnectionStatusChanged;
    // The device had no network, and has one again. Whoever calls the backend by himself waits for this: a server that fails would be
    // called every few seconds otherwise.
    engine::Listeners<> OnNetworkReturned;
};

// How long the last few answers took.
class QoS {
public:
    static constexpr std::size_t k_rollingSampleCount = 10;

    // Adds the time that an answer took. In the average no time counts for more than the limit.
    void AddReading(std::int64_t milliseconds, int retryCount, std::int64_t limitMilliseconds);
    void Restart() { *this = {}; }

    // The average; none without a reading.
    std::optional<std::int64_t> AverageMilliseconds() const { return m_averageTimerMilliseconds; }
    const std::vector<std::int64_t>& Milliseconds() const { return m_timerMillisecondsValues; }
    const std::vector<int>& RetryCounts() const { return m_retryCounts; }

private:
    std::vector<std::int64_t> m_timerMillisecondsValues;
    std::vector<int> m_retryCounts;
    std::optional<std::int64_t> m_averageTimerMilliseconds;
};

// The game is online while the device has a network, except for a few seconds after a request that found no server. A request that
// went out and has no answer tells nothing about the network, nor does any that was given up while another one has been answered: one
// service of the backend that hangs doesn't take the game offline.
class ConnectivityService : public IConnectivityService, public engine::Living {
public:
    ConnectivityService(const IReachability& reachability, const engine::IDeviceClock& clock, foundation::IFileSystem& fileSystem,
                        foundation::IFileSystem& encryptedFileSystem);
    ~ConnectivityService() override;

    bool ConnectionStatus() const override;
    NetworkReachability NetworkType() const override { return m_reachability.Current(); }
    void ProcessResponse(const backend::HttpRequestBuilder& request, engine::Maybe<const backend::HttpResponse> response,
                         int retryCount) override;
    void HandleUpdate(float dt) override;

    // How long a failure keeps the game offline.
    int ErrorShelfLifeInMilliseconds() const { return m_errorShelfLifeInMilliseconds; }
    void SetErrorShelfLifeInMilliseconds(int milliseconds);
    bool LastResponseResult() const { return !m_shelfLifeExpiry; }
    const QoS& ConnectivityQoS() const { return m_connectivityQoS; }

    // Whether testers force the game online or offline just now.
    ConnectivityOverrideStates ConnectivityOverrideState{};
    // The state that is forced in the next run, and in that one only.
    ConnectivityOverrideStates OverrideStateOnPersistent() const;
    void SetOverrideNextSession(ConnectivityOverrideStates state);
    void ResetOverrideNextSession() { SetOverrideNextSession(ConnectivityOverrideStates::NoOverride); }
    void InitialiseDebugOverride();

private:
    const IReachability& m_reachability;
    const engine::IDeviceClock& m_clock;
    const std::unique_ptr<foundation::DataStoreManager> m_dataStoreManager;
    const std::shared_ptr<ConnectivityServiceDataStore> m_dataStore;
    int m_errorShelfLifeInMilliseconds = 5000;
    std::optional<std::int64_t> m_shelfLifeExpiry;  // in monotonic ticks; none when the last request found its server
    std::optional<std::int64_t> m_lastAnswerAt;     // in monotonic ticks; none before the first answer
    bool m_currentlyReachable = true;
    bool m_hasNetwork = true;
    QoS m_connectivityQoS;
};

// Hands the connectivity to the game's scenes and services.
class GameConnectivityService : public framework::IService {
public:
    explicit GameConnectivityService(IConnectivityService& connectivityService) : m_connectivityService(connectivityService) {}

    IConnectivityService& ConnectivityService() const { return m_connectivityService; }

private:
    IConnectivityService& m_connectivityService;
};

}  // namespace settings
