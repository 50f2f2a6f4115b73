/*
 * Finds a manifest in two requests: the first looks up the content version by name to get its
 * uuid, the second fetches the manifest under that uuid, narrowed by the filters.
 */
#include "services/dlc/manifests/gm_game_dlc_service.h"

#include <fmt/core.h>

#include "services/backend/core/service_base.h"

namespace dlc {

// T sets both the accepted content type and the type the answer is read as.
template <class T>
engine::Task<T> GMGameDLCService::Get(backend::RouteKeys key, const std::string& endpoint) {
    return m_gmService.PerformManagedRoute<T>(
        m_gmService.Route(key, backend::MethodType::GET, endpoint).AddAcceptHeaders({T::k_contentType}).Build());
}

engine::Task<GameDLCManifestResponse> GMGameDLCService::GetDLCManifestDataAsync(std::string contentVersion, std::string platform,
                                                                                std::string language, std::string assetQuality) {
    // Failures found here are returned as responses with status 0, so callers check WasError.
    const auto failure = [](std::string message) { return backend::BaseResponse::BuildErrorResponse<GameDLCManifestResponse>(0, message); };
    if (!m_onlineAuthenticator.AuthenticatedAndOnline()) co_return failure("Client is offline, impossible to perform the request!");
    if (contentVersion.empty()) co_return failure("Content version is null or empty! impossible to perform the request!");

    const auto list = co_await Get<GameDLCManifestListResponse>(backend::RouteKeys::GetDLCManifestList,
                                                                "/dlc/versions?filter[version_name]=" + contentVersion);
    // Exactly one entry with the very same name will do; none, several or another name end here.
    if (list.versionedManifests.size() != 1 || list.versionedManifests[0].versionName != contentVersion) {
        co_return failure("Impossible to find a suitable manifest for game version: " + contentVersion);
    }

    std::string query;
    // The first filter that is sent gets '?', later ones '&'. Platform "ios", no language and
    // quality "high" give "?filter[device_type]=ios&filter[content-scale]=high".
    for (const auto& [name, value] : {std::pair("device_type", platform), {"language", language}, {"content-scale", assetQuality}}) {
        if (!value.empty()) query += fmt::format("{}filter[{}]={}", query.empty() ? '?' : '&', name, value);
    }
    co_return co_await Get<GameDLCManifestResponse>(backend::RouteKeys::GetDLCManifest,
                                                    "/dlc/versions/" + list.versionedManifests[0].uuid + query);
}

}  // namespace dlc
