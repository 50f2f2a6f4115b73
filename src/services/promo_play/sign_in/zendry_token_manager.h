#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/base/living.h"

namespace foundation {
class IDataStoreManager;
}

namespace promo_play {

class ZendryAuthTokens;

// The three tokens of a sign-in; empty without one. They must never reach a log.
class IOAuthTokenStore {
public:
    virtual ~IOAuthTokenStore() = default;

    virtual const std::string& AccessToken() const = 0;
    virtual void SetAccessToken(std::string token) = 0;
    virtual const std::string& IdentityToken() const = 0;
    virtual void SetIdentityToken(std::string token) = 0;
    virtual const std::string& RefreshToken() const = 0;
    virtual void SetRefreshToken(std::string token) = 0;
    // Writes the tokens to the device. What was set is lost with the run until then.
    virtual void Commit() = 0;

    // Sets all three tokens and commits.
    void Store(std::string accessToken, std::string identityToken, std::string refreshToken);
};

// Keeps the partner's tokens in an encrypted file of the device.
class ZendryTokenManager : public engine::Living, public IOAuthTokenStore {
public:
    explicit ZendryTokenManager(foundation::IDataStoreManager& dataStoreManager);

    const std::string& AccessToken() const override;
    void SetAccessToken(std::string token) override;
    const std::string& IdentityToken() const override;
    void SetIdentityToken(std::string token) override;
    const std::string& RefreshToken() const override;
    void SetRefreshToken(std::string token) override;
    void Commit() override;
    // Forgets the tokens in memory only.
    void ClearTokens();

    std::optional<std::string> TryGetAccountId() const;
    std::optional<std::string> TryGetAccountEmail() const;
    std::optional<std::string> TryGetAccountIdentityProvider() const;

private:
    foundation::IDataStoreManager& m_dataStoreManager;
    const std::shared_ptr<ZendryAuthTokens> m_tokens;
};

}  // namespace promo_play
