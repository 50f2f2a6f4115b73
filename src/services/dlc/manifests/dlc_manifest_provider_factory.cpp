/*
 * Builds the three manifest providers, and contains the template behind the two that work from the
 * content engine's catalog. A new catalog is turned into a manifest, saved to the device, then
 * handed to the download service. With no remote catalog at the start, the manifest saved earlier
 * is read back and handed over instead.
 */
#include "services/dlc/manifests/dlc_manifest_provider_factory.h"

#include "services/dlc/content_engine/content_engine_service.h"
#include "services/dlc/dlc_service.h"
#include "services/dlc/manifests/game_content_manifest_provider.h"

namespace dlc {

namespace {

// Makes its manifest anew from every catalog of the content engine. Until there is one, the stored manifest keeps this
// player's files on the device.
template <class Manifest>
class CatalogManifestProvider : public IDlcManifestProvider, public engine::Living {
public:
    CatalogManifestProvider(DLCService& dlcService, const backend::IOnlineAuthenticator& gameManagerService,
                            ContentEngineService& contentEngineService)
        : m_dlcService(dlcService), m_gameManagerService(gameManagerService), m_contentEngineService(contentEngineService) {}

    engine::Task<> Initialise() override {
        m_contentEngineService.UpdateData();
        // Listens before the first manifest is loaded, as a new catalog may come meanwhile.
        m_contentEngineService.OnDataUpdated().Add(this, &CatalogManifestProvider::OnDataUpdated);
        // Read after UpdateData and after subscribing, so a catalog that arrives later still gets
        // in through OnDataUpdated.
        const ContentCatalogModel& catalog = m_contentEngineService.ContentData();
        co_await (catalog.IsRemote() ? LoadFrom(catalog) : LoadStored());
        // Set only once the first load has finished, so IsUninitialised stays true during the
        // wait.
        m_isInitialised = true;
    }

    bool IsUninitialised() const override { return !m_isInitialised; }

private:
    // The task is dropped: nobody waits for this load, and m_isInitialised doesn't depend on it.
    void OnDataUpdated(const ContentCatalogModel& catalog) { LoadFrom(catalog); }

    // Not a coroutine: the catalog is read and the manifest saved before the task is returned, so
    // the reference isn't needed during the wait.
    engine::Task<> LoadFrom(const ContentCatalogModel& catalog) {
        const auto manifest = std::make_shared<Manifest>(Manifest::LoadFromRemoteContent(catalog));
        manifest->SaveInPermanentStorage(m_dlcService.Environment().savedLists);
        return m_dlcService.LoadDLCManifest(manifest);
    }

    engine::Task<> LoadStored() {
        const auto stored = Manifest::TryLoadFromDisk(m_dlcService.Environment().savedLists);
        // A stored manifest counts only for the player who is signed in. If its userId is "a" and
        // Id() gives "b", or nothing is stored, an empty manifest is loaded.
        return m_dlcService.LoadDLCManifest(
            std::make_shared<Manifest>(stored && stored->userId == m_gameManagerService.Id() ? *stored : Manifest()));
    }

    DLCService& m_dlcService;
    const backend::IOnlineAuthenticator& m_gameManagerService;
    ContentEngineService& m_contentEngineService;
    bool m_isInitialised = false;
};

using OTAContentManifestProvider = CatalogManifestProvider<OTAContentManifest>;
using EventContentManifestProvider = CatalogManifestProvider<EventContentManifest>;

}  // namespace

std::unique_ptr<IDlcGameManifestProvider> DlcManifestProviderFactory::CreateGameContentManifestProvider(DLCService& dlcService) const {
    return std::make_unique<GameContentManifestProvider>(dlcService, m_gameManagerService, m_gameDLCService);
}

std::unique_ptr<IDlcManifestProvider> DlcManifestProviderFactory::CreateOtaContentManifestProvider(DLCService& dlcService) const {
    return std::make_unique<OTAContentManifestProvider>(dlcService, m_gameManagerService, m_contentEngineService);
}

std::unique_ptr<IDlcManifestProvider> DlcManifestProviderFactory::CreateEventContentManifestProvider(DLCService& dlcService) const {
    return std::make_unique<EventContentManifestProvider>(dlcService, m_gameManagerService, m_contentEngineService);
}

}  // namespace dlc
