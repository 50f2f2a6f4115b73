/*
 * Holds one shared record for the manager's whole life and commits it after each change. The
 * context and the pair of verifier and state are set by separate calls that leave each other's
 * values alone, so either may come first.
 */
#include "services/promo_play/sign_in/zendry_authentication_cache.h"

#include "engine/data/fields.h"
#include "kit/foundation/records/data_store_manager.h"

namespace promo_play {

void ZendryAuthenticationCache::Describe(engine::Fields& f) { f("authContext", authContext)("codeVerifier", codeVerifier)("state", state); }

ZendryAuthenticationCacheManager::ZendryAuthenticationCacheManager(foundation::IDataStoreManager& dataStoreManager)
    : m_dataStoreManager(dataStoreManager), m_authCache(dataStoreManager.RegisterDeviceStorage<ZendryAuthenticationCache>()) {}

void ZendryAuthenticationCacheManager::SetCacheContext(std::string authContext) {
    m_authCache->authContext = std::move(authContext);
    m_dataStoreManager.Commit(*m_authCache);
}

void ZendryAuthenticationCacheManager::SetCacheValues(std::string codeVerifier, std::string state) {
    m_authCache->codeVerifier = std::move(codeVerifier);
    m_authCache->state = std::move(state);
    m_dataStoreManager.Commit(*m_authCache);
}

void ZendryAuthenticationCacheManager::ResetCache() {
    // Changes only the memory; the commit in SetCacheValues writes this together with the two
    // emptied values.
    m_authCache->authContext.clear();
    SetCacheValues({}, {});
}

}  // namespace promo_play
