/*
 * Fetches the player's profile and friends from the partner and keeps the latest result in memory.
 * The response, its account and its expiry form one cache entry and are replaced together after
 * each request. GetPlayerProfile serves that entry while IsCacheValid holds and the token names
 * the same account; otherwise it sends a request. The overload without a token takes one from the
 * token store and goes the same way.
 */
#include "services/promo_play/zendry_social_store_service.h"

#include "engine/base/text.h"
#include "engine/data/fields.h"
#include "kit/foundation/records/lenient_list.h"
#include "kit/framework/time/pause.h"
#include "kit/framework/time/time_provider.h"
#include "services/backend/transport/http_request_provider.h"
#include "services/promo_play/sign_in/zendry_token_manager.h"
#include "services/promo_play/try_deserialise.h"
#include "services/promo_play/zendry_service_utilities.h"

namespace promo_play {

void PlayerProfileData::Describe(engine::Fields& f) {
    using enum engine::FieldStyle;
    f("firstName", firstName, Required)("lastName", lastName, Required)("pictureUrl", pictureUrl, Required)("playerId", playerId, Required);
}

std::string PlayerProfileResponse::ToText() const {
    std::vector<std::string> texts;
    for (const FriendProfileData& each : friends) texts.push_back(each.ToText());
    return "profile = " + profile.ToText() + ", friends = [" + engine::Join(texts, ", ") + "]";
}

void PlayerProfileResponse::Describe(engine::Fields& f) {
    f("profile", profile, engine::FieldStyle::Required)("friends", friends, foundation::LenientList(friends), engine::FieldStyle::Required);
}

ZendrySocialStoreService::ZendrySocialStoreService(ZendryConfiguration configuration, const foundation::BuildData& build,
                                                   backend::IHttpRequestProvider& requests, const framework::ITimeProvider& timeProvider,
                                                   int cacheExpirySeconds, engine::Maybe<const IOAuthTokenStore> tokenStore)
    : m_configuration(std::move(configuration)),
      m_build(build),
      m_requestProvider(requests),
      m_timeProvider(timeProvider),
      m_cacheExpirySeconds(cacheExpirySeconds),
      m_tokenStore(tokenStore) {}

engine::Task<std::optional<PlayerProfileResponse>> ZendrySocialStoreService::GetPlayerProfile(std::string accessToken) {
    const std::string account = ZendryServiceUtilities::TryGetAccountIdFromToken(accessToken).value_or("");
    // IsCacheValid knows nothing of accounts, so the account is compared here. A token without a
    // readable account gives "" and goes to the server each time, as two such tokens could belong
    // to different players.
    if (IsCacheValid() && !account.empty() && account == m_cachedAccount) co_return m_cachedResponse;

    backend::HttpRequestBuilder request =
        ZendryServiceUtilities::RequestTo(m_configuration.apiBaseUrl + "/social-store/v1/players/profile", m_build);
    request.Get().AddHeader("Authorization", "Bearer " + accessToken).AddHeader("If-None-Match", "0");
    const backend::HttpResponse response = co_await m_requestProvider.SendRequest(request.Build());

    // A failed request or an unreadable body empties the cache, even of a profile that was still
    // valid, and the next call asks again.
    m_cachedResponse = response.Success() ? TryDeserialise<PlayerProfileResponse>(response.Body) : std::nullopt;
    m_cachedAccount = account;
    // The time is read after the answer has come, so a slow request doesn't shorten the entry's
    // life.
    m_cachedResponseExpiry = m_timeProvider.UtcNow() + engine::TimeSpan::Seconds(m_cacheExpirySeconds);
    // Nothing suspends between the assignment above and this copy, so calls that overlap each
    // return their own answer, while the one that ends last stays in the cache.
    co_return m_cachedResponse;
}

engine::Task<std::optional<PlayerProfileResponse>> ZendrySocialStoreService::GetPlayerProfile() {
    // Without a token store nothing is sent, and the cache stays as it is.
    if (!m_tokenStore) co_return std::nullopt;
    co_return co_await GetPlayerProfile(m_tokenStore->AccessToken());
}

bool ZendrySocialStoreService::IsCacheValid() const {
    const auto length = engine::TimeSpan::Seconds(m_cacheExpirySeconds);
    // False before the first request and after a failed one, whatever the expiry says, because
    // there is no response to serve.
    return m_cachedResponse && !framework::IsPauseOver(m_timeProvider.UtcNow(), m_cachedResponseExpiry, length);
}

}  // namespace promo_play
