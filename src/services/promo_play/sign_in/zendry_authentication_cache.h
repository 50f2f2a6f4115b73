#pragma once

#include <memory>
#include <string>

#include "kit/foundation/records/data_store_base.h"

namespace foundation {
class IDataStoreManager;
}

namespace promo_play {

// What a sign-in needs to go on when the game was ended while the player was in the browser.
class ZendryAuthenticationCache : public foundation::DataStoreBase {
public:
    static constexpr const char* k_typeName = "Quorvel.ZendryAuth.ZendryAuthenticationCache";

    static constexpr const char* SocialLinkContext = "SocialLink";
    static constexpr const char* PlayerDeletionContext = "PlayerDeletion";
    static constexpr const char* SocialStoreContext = "SocialStore";
    static constexpr const char* PromotionalPlayContext = "PromotionalPlay";

    std::string authContext;  // the feature that has begun the sign-in
    std::string codeVerifier, state;

    void Describe(engine::Fields& f) override;
};

// Keeps what an unfinished sign-in needs to go on in an encrypted file of the device; every change is written at once.
class ZendryAuthenticationCacheManager {
public:
    explicit ZendryAuthenticationCacheManager(foundation::IDataStoreManager& dataStoreManager);

    void SetCacheContext(std::string authContext);
    const std::string& GetCacheContext() const { return m_authCache->authContext; }
    void SetCacheValues(std::string codeVerifier, std::string state);
    const ZendryAuthenticationCache& GetCacheValues() const { return *m_authCache; }
    void ResetCache();

private:
    foundation::IDataStoreManager& m_dataStoreManager;
    const std::shared_ptr<ZendryAuthenticationCache> m_authCache;
};

}  // namespace promo_play
