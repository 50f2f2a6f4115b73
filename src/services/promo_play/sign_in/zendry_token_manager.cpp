#include "services/promo_play/sign_in/zendry_token_manager.h"

#include "engine/data/fields.h"
#include "kit/foundation/records/data_store_manager.h"
#include "services/promo_play/zendry_service_utilities.h"

namespace promo_play {

class ZendryAuthTokens : public foundation::DataStoreBase {
public:
    static constexpr const char* k_typeName = "Quorvel.ZendryAuth.ZendryAuthTokens";

    std::string accessToken, refreshToken, idToken;

    void Describe(engine::Fields& f) override { f("accessToken", accessToken)("refreshToken", refreshToken)("idToken", idToken); }
};

void IOAuthTokenStore::Store(std::string accessToken, std::string identityToken, std::string refreshToken) {
    SetAccessToken(std::move(accessToken));
    SetIdentityToken(std::move(identityToken));
    SetRefreshToken(std::move(refreshToken));
    Commit();
}

ZendryTokenManager::ZendryTokenManager(foundation::IDataStoreManager& dataStoreManager)
    : m_dataStoreManager(dataStoreManager), m_tokens(dataStoreManager.RegisterDeviceStorage<ZendryAuthTokens>()) {}

const std::string& ZendryTokenManager::AccessToken() const { return m_tokens->accessToken; }
void ZendryTokenManager::SetAccessToken(std::string token) { m_tokens->accessToken = std::move(token); }
const std::string& ZendryTokenManager::IdentityToken() const { return m_tokens->idToken; }
void ZendryTokenManager::SetIdentityToken(std::string token) { m_tokens->idToken = std::move(token); }
const std::string& ZendryTokenManager::RefreshToken() const { return m_tokens->refreshToken; }
void ZendryTokenManager::SetRefreshToken(std::string token) { m_tokens->refreshToken = std::move(token); }

void ZendryTokenManager::Commit() { m_dataStoreManager.Commit(*m_tokens); }

void ZendryTokenManager::ClearTokens() { m_tokens->accessToken = m_tokens->refreshToken = m_tokens->idToken = ""; }

std::optional<std::string> ZendryTokenManager::TryGetAccountId() const {
    return ZendryServiceUtilities::TryGetAccountIdFromToken(AccessToken());
}

std::optional<std::string> ZendryTokenManager::TryGetAccountEmail() const {
    return ZendryServiceUtilities::TryGetTextFromToken(IdentityToken(), "email");
}

std::optional<std::string> ZendryTokenManager::TryGetAccountIdentityProvider() const {
    return ZendryServiceUtilities::TryGetAccountIdentityProviderFromToken(IdentityToken());
}

}  // namespace promo_play
