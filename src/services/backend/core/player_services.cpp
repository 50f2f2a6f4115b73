#include "services/backend/core/player_services.h"

#include "engine/app/device_clock.h"
#include "kit/foundation/hyphenated_naming_strategy.h"
#include "services/backend/core/auth_data.h"
#include "services/backend/core/contracts.h"
#include "services/backend/core/service_base.h"

namespace backend {

namespace {

struct PlayerAssociationRequestModel {
    static constexpr const char* k_contentType = "application/vnd.quorvel.players.player-association.v1+json";

    std::string associatedPlayerId;

    void Describe(engine::Fields& f) { f("associatedPlayerId", associatedPlayerId); }
};

struct DevicesModel {
    std::string token;
    std::string deviceSecret;
    std::string utcOffset;

    void Describe(engine::Fields& f) {
        foundation::HyphenatedNamingStrategy names(f);
        names("token", token)("deviceSecret", deviceSecret)("utcOffset", utcOffset);
    }
};

}  // namespace

engine::Task<ResponseLinks> GMPlayerService::Login(const LoginRequestModel& login) {
    return m_service.PerformManagedRoute(RouteKeys::Login, LoginRequestModel::k_contentType, login);
}

engine::Task<ResponseLinks> GMPlayerService::PutNewSession() { return m_service.PerformManagedRoute(RouteKeys::PutNewSession); }

engine::Task<ResponseLinks> GMPlayerService::GetPlayer() { return m_service.PerformManagedRoute(RouteKeys::GetPlayer); }

engine::Task<SimpleResponse> GMPlayerService::AssociatePlayer(const std::string& currentPlayerId, std::string playerIdToAssociate) {
    auto route = m_service.Route(MethodType::PUT, "/players/" + currentPlayerId + "/associations");
    route.AddAcceptHeaders({PlayerAssociationRequestModel::k_contentType}).AddExpectedErrors({422});
    route.WithBody(foundation::Json::Serialize(PlayerAssociationRequestModel{std::move(playerIdToAssociate)}));
    return m_service.PerformManagedRoute<SimpleResponse>(route.Build());
}

void DevicesResponse::Describe(engine::Fields& f) {
    foundation::HyphenatedNamingStrategy names(f);
    names("platform", platform)("utcOffset", utcOffset)("token", token);
}

void GMPlayerDevicesService::PutDeviceNotificationToken(std::string token) {
    m_remoteNotificationsToken = std::move(token);
    if (!m_online.AuthenticatedAndOnline()) return;
    const AuthData& auth = m_authData.Get();
    const DevicesModel device{m_remoteNotificationsToken, auth.deviceSecret, UtcOffsetText(m_clock.UtcOffset())};
    auto route = m_service.Route(RouteKeys::PutDevices, MethodType::PUT, "/devices/" + auth.deviceId);
    route.AddAcceptHeaders({DevicesResponse::k_contentType}).WithBody(foundation::Json::Serialize(device));
    m_service.PerformManagedRoute<DevicesResponse>(route.Build());
}

}  // namespace backend
