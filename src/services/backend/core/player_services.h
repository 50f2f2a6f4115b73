#pragma once

#include <string>

#include "engine/base/task.h"
#include "services/backend/core/session_models.h"

namespace engine {
class IDeviceClock;
}

namespace backend {

class AuthDataStore;
class IOnlineAuthenticator;
class ServiceBase;

// Fetches the player's own resources. What the first three functions fetch goes into the DataStore.
class GMPlayerService {
public:
    explicit GMPlayerService(ServiceBase& service) : m_service(service) {}

    engine::Task<ResponseLinks> Login(const LoginRequestModel& login);
    engine::Task<ResponseLinks> PutNewSession();
    engine::Task<ResponseLinks> GetPlayer();

    // Tells the backend that the two players are one person.
    engine::Task<SimpleResponse> AssociatePlayer(const std::string& currentPlayerId, std::string playerIdToAssociate);

private:
    ServiceBase& m_service;
};

struct DevicesResponse : BaseResponse {
    static constexpr const char* k_contentType = "application/vnd.quorvel.devices.device.v2+json";

    std::string platform;
    std::string utcOffset;
    std::string token;

    void Describe(engine::Fields& f);
};

// Tells the backend where to send this device's push notifications.
class GMPlayerDevicesService {
public:
    GMPlayerDevicesService(ServiceBase& service, const IOnlineAuthenticator& online, const AuthDataStore& authData,
                           const engine::IDeviceClock& clock)
        : m_service(service), m_online(online), m_authData(authData), m_clock(clock) {}

    // Sends the device's token for push notifications. Offline the token is only kept, and goes out with the next connect.
    void PutDeviceNotificationToken(std::string token);
    const std::string& RemoteNotificationsToken() const { return m_remoteNotificationsToken; }

private:
    ServiceBase& m_service;
    const IOnlineAuthenticator& m_online;
    const AuthDataStore& m_authData;
    const engine::IDeviceClock& m_clock;
    std::string m_remoteNotificationsToken;
};

}  // namespace backend
