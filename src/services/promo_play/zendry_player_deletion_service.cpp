/*
 * Sends the partner an authorised POST that asks for the deletion of one player's data. The
 * player's id is read from the access token itself, so the account in the body and the bearer
 * token belong together. The shorter RequestDeletion takes the token from the token store and
 * hands it to the longer one, which checks its input, builds the request and turns the HTTP result
 * into true or false.
 */
#include "services/promo_play/zendry_player_deletion_service.h"

#include <fmt/core.h>

#include "engine/data/fields.h"
#include "kit/foundation/codecs/url.h"
#include "kit/foundation/json.h"
#include "kit/framework/time/time_provider.h"
#include "services/backend/transport/http_request_provider.h"
#include "services/promo_play/sign_in/zendry_token_manager.h"
#include "services/promo_play/zendry_service_utilities.h"

namespace promo_play {

namespace {

struct PlayerDeletionRequest {
    std::string playerId, timestamp;

    void Describe(engine::Fields& f) { f("playerId", playerId)("timestamp", timestamp); }
};

// The time as the partner expects it, always with three digits of milliseconds.
std::string DeletionTimestamp(engine::DateTime utc) {
    const engine::CalendarDate date = utc.Calendar();
    // The remainder after 1000 drops the whole seconds, which the fields before it show already,
    // and {:03} pads the rest: 7 milliseconds become ".007".
    return fmt::format("{:04}-{:02}-{:02}T{:02}:{:02}:{:02}.{:03}Z", date.year, date.month, date.day, date.hour, date.minute, date.second,
                       utc.ticks / engine::TimeSpan::k_ticksPerMillisecond % 1000);
}

}  // namespace

ZendryPlayerDeletionService::ZendryPlayerDeletionService(ZendryConfiguration configuration, const foundation::BuildData& build,
                                                         backend::IHttpRequestProvider& requests,
                                                         const framework::ITimeProvider& timeProvider,
                                                         engine::Maybe<const IOAuthTokenStore> tokenStore)
    : m_configuration(std::move(configuration)),
      m_build(build),
      m_requestProvider(requests),
      m_timeProvider(timeProvider),
      m_tokenStore(tokenStore) {}

engine::Task<bool> ZendryPlayerDeletionService::RequestDeletion(std::string accessToken, std::string requestId) {
    const std::optional<std::string> account = ZendryServiceUtilities::TryGetAccountIdFromToken(accessToken);
    // False here means that nothing was sent. The id has to form one segment of the path, so an
    // empty one, or one with a "/", is turned down before the URL is built.
    if (requestId.empty() || requestId.find('/') != std::string::npos || !account) co_return false;

    const std::string url = m_configuration.apiBaseUrl + "/command-handler/v1/data-deletion/" + foundation::PathSegment(requestId);
    backend::HttpRequestBuilder request = ZendryServiceUtilities::RequestTo(url, m_build);
    // The time is read anew in each call, so a repeated attempt with the same request id carries
    // its own timestamp.
    request.Post(foundation::Json::Serialize(PlayerDeletionRequest{*account, DeletionTimestamp(m_timeProvider.UtcNow())}));
    request.AddHeader("Authorization", "Bearer " + accessToken).AddHeader("Content-Type", "application/json");
    co_return (co_await m_requestProvider.SendRequest(request.Build())).Success();
}

engine::Task<bool> ZendryPlayerDeletionService::RequestDeletion(std::string requestId) {
    // Without a token store the && stops before the co_await, and the answer is false with no
    // request sent.
    co_return m_tokenStore&& co_await RequestDeletion(m_tokenStore->AccessToken(), std::move(requestId));
}

}  // namespace promo_play
