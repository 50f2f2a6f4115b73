/*
 * Makes an encrypted proof of who the player is, and uses it in the consent page's address and in
 * a request to delete the player's data. Both ways go through GetRemovalToken, and both give up
 * when it answers with an empty text. The deletion refreshes the secret before it asks for the
 * proof, while the address makes do with the secret that is already there.
 */
#include "services/analytics/player_consent_service.h"

#include "services/backend/core/url_encoder.h"
#include "services/backend/game_manager_service.h"
#include "services/backend/player_data/aes256_encryptor.h"
#include "services/backend/player_data/consent_service.h"
#include "services/backend/player_data/gettable_data.h"

namespace analytics {

std::string PlayerConsentService::BuildEncryptedData(const std::string& playerId, const std::string& gameCode, const std::string& deviceId,
                                                     const std::string& key) {
    return backend::Aes256DictionaryEncryptor::Encrypt({{"playerId", playerId}, {"gameCode", gameCode}, {"deviceId", deviceId}}, key);
}

// The "?" is added here, so the base address must not bring a query of its own. The encrypted text
// is escaped, but the player's id goes in as it is.
std::string PlayerConsentService::BuildUrl(const std::string& baseUrl, const std::string& playerId, const std::string& encryptedData) {
    if (playerId.empty()) return baseUrl;
    return baseUrl + "?player-id=" + playerId + "&data=" + backend::UrlEncoder::UrlEncode(encryptedData);
}

std::string PlayerConsentService::GetRemovalToken() const {
    backend::GameManagerService& gm = m_gameManagerService;
    const std::string& secret = gm.SecretService().Secret();
    if (!gm.AuthenticatedAndOnline() || secret.empty()) return {};
    return BuildEncryptedData(gm.Id(), gm.GetConfigProvider().GameCode(), m_deviceIdProvider.Id(), secret);
}

std::string PlayerConsentService::GetTosUrl() const {
    const std::string& baseUrl = m_gameManagerService.ConsentUrlService().Url();
    const std::string token = GetRemovalToken();
    return token.empty() || baseUrl.empty() ? "" : BuildUrl(baseUrl, m_gameManagerService.Id(), token);
}

// The id is taken by value because the coroutine still needs it after its first wait, when a
// caller's string could be gone.
engine::Task<std::optional<std::string>> PlayerConsentService::StartGDPRDeletionRequest(std::string externalId) {
    constexpr int k_created = 201;
    // fetches the player's secret, which the connect may have failed to do
    co_await m_gameManagerService.SecretService().Refresh();
    // Built after the refresh, because the secret is the key of the encryption and may have been
    // empty until then.
    const std::string token = GetRemovalToken();
    if (token.empty()) co_return std::nullopt;
    const backend::GDPRRemovalResponse response =
        co_await m_gameManagerService.ConsentService().StartGDPRDeletionRequest(token, externalId);
    // Success means exactly 201, the HTTP status for a created resource. Even a 200 gives no id.
    if (response.StatusCode != k_created) co_return std::nullopt;
    co_return response.data.id;
}

}  // namespace analytics
