#pragma once

#include <optional>
#include <string>

#include "engine/base/task.h"
#include "kit/framework/services/service.h"
#include "services/analytics/device_id_provider.h"

namespace backend {
class GameManagerService;
}

namespace analytics {

// Proves to the backend's consent page, and to those who remove a player's data, who is asking: with player, game and device,
// encrypted with the player's secret. That text is as good as a password and is never shown or logged.
class PlayerConsentService : public engine::Living, public framework::IService {
public:
    PlayerConsentService(const IDeviceIdProvider& deviceIdProvider, backend::GameManagerService& gameManagerService)
        : m_deviceIdProvider(deviceIdProvider), m_gameManagerService(gameManagerService) {}

    // The address of the consent page, and the proof for a removal of data; empty while the game is offline or lacks the secret.
    std::string GetTosUrl() const;
    std::string GetRemovalToken() const;
    // The id of the request that the backend has opened; none when it has not.
    engine::Task<std::optional<std::string>> StartGDPRDeletionRequest(std::string externalId = {});

    static std::string BuildEncryptedData(const std::string& playerId, const std::string& gameCode, const std::string& deviceId,
                                          const std::string& key);
    static std::string BuildUrl(const std::string& baseUrl, const std::string& playerId, const std::string& encryptedData);

private:
    const IDeviceIdProvider& m_deviceIdProvider;
    backend::GameManagerService& m_gameManagerService;
};

using GamePlayerConsentService = PlayerConsentService;

}  // namespace analytics
