/*
 * Hands out a new provider on each call, wired to the services given to the constructor. Factory
 * and providers hold these services by reference, so the services must outlive both.
 */
#pragma once

#include "services/backend/core/contracts.h"
#include "services/dlc/manifests/manifest_provider.h"

namespace dlc {

class ContentEngineService;
class GMGameDLCService;

// The game's manifest comes from the backend; those of packages and events follow the content engine's catalog.
class DlcManifestProviderFactory : public IDlcManifestProviderFactory {
public:
    DlcManifestProviderFactory(const backend::IContentEngineGmSdk& gameManagerService, GMGameDLCService& gameDLCService,
                               ContentEngineService& contentEngineService)
        : m_gameManagerService(gameManagerService), m_gameDLCService(gameDLCService), m_contentEngineService(contentEngineService) {}

    std::unique_ptr<IDlcGameManifestProvider> CreateGameContentManifestProvider(DLCService& dlcService) const override;
    std::unique_ptr<IDlcManifestProvider> CreateOtaContentManifestProvider(DLCService& dlcService) const override;
    std::unique_ptr<IDlcManifestProvider> CreateEventContentManifestProvider(DLCService& dlcService) const override;

private:
    // The game's provider takes this whole interface; the catalog providers see only its
    // IOnlineAuthenticator side, which they ask for the player's id.
    const backend::IContentEngineGmSdk& m_gameManagerService;
    GMGameDLCService& m_gameDLCService;
    ContentEngineService& m_contentEngineService;
};

}  // namespace dlc
