#pragma once

#include "engine/base/task.h"
#include "services/backend/core/contracts.h"
#include "services/backend/core/route_keys.h"
#include "services/dlc/manifests/manifest_responses.h"

namespace backend {
class ServiceBase;
}

namespace dlc {

// Asks the backend for the manifest of one content version.
class GMGameDLCService : public engine::Living {
public:
    GMGameDLCService(backend::ServiceBase& gmService, const backend::IOnlineAuthenticator& onlineAuthenticator)
        : m_gmService(gmService), m_onlineAuthenticator(onlineAuthenticator) {}

    // Fetches a manifest. An empty filter isn't sent. Whatever goes wrong is an error response.
    engine::Task<GameDLCManifestResponse> GetDLCManifestDataAsync(std::string contentVersion, std::string platform, std::string language,
                                                                  std::string assetQuality);

private:
    template <class T>
    engine::Task<T> Get(backend::RouteKeys key, const std::string& endpoint);

    backend::ServiceBase& m_gmService;
    const backend::IOnlineAuthenticator& m_onlineAuthenticator;
};

}  // namespace dlc
