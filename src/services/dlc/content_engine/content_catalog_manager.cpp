#include "services/dlc/content_engine/content_catalog_manager.h"

#include "engine/data/fields.h"
#include "services/dlc/content_engine/content_engine_log.h"

namespace dlc {

void ContentDataStore::SetContentCatalogModel(dlc::ContentCatalogModel model) {
    std::any before = std::exchange(m_contentCatalogModel, std::move(model));
    OnPropertyChanged({"ContentCatalogModel", std::move(before), m_contentCatalogModel});
}

void ContentDataStore::Describe(engine::Fields& f) { f("ContentCatalogModel", m_contentCatalogModel); }

ContentCatalogManager::ContentCatalogManager(ContentBase::Context context, foundation::IFileSystem& fileSystem,
                                             foundation::IFileSystem& encryptedFileSystem)
    : m_context(std::move(context)),
      m_dataStoreManager(fileSystem, encryptedFileSystem),
      m_masterContentDataStore(LoadContentDataStore()),
      m_stagingContentData(MasterContentData()) {
    m_masterContentDataStore->SetContentCatalogModel(EmptyCatalog());
}

std::shared_ptr<ContentDataStore> ContentCatalogManager::LoadContentDataStore() {
    auto store = m_dataStoreManager.RegisterDeviceStorage<ContentDataStore>();
    const std::string& owner = store->ContentCatalogModel().UserId;
    if (m_dataStoreManager.IsUnreadable<ContentDataStore>()) {
        // The owner is known if the damaged file is still JSON: such a file is read as far as possible.
        ContentEngineLog().ErrorFormat("[ContentEngineService] Impossible to deserialise the ContentDataStore. {}: see the line before",
                                       owner.empty() ? "The Json is malformed" : "The Json doesn't match some deserialisation rules");
    } else if (owner == m_context.gameManagerService.Id()) {
        return store;
    }
    return StartAnew(EmptyCatalog());
}

std::shared_ptr<ContentDataStore> ContentCatalogManager::StartAnew(ContentCatalogModel master) {
    m_dataStoreManager.Delete<ContentDataStore>();
    const auto store = m_dataStoreManager.RegisterDeviceStorage<ContentDataStore>();
    store->SetContentCatalogModel(std::move(master));
    return store;
}

void ContentCatalogManager::DeleteContentDataStore() { m_masterContentDataStore = StartAnew(MasterContentData()); }

void ContentCatalogManager::RequestRemoteContentData() {
    if (m_pendingContentCatalog) return;
    m_pendingContentCatalog = std::make_unique<ContentCatalog>(m_context);
    m_missingBefore = 0;
    ++m_fetchCount;
}

static bool Holds(const ContentCatalogModel& copy, const std::string& event) {
    const EventModel* const model = copy.EventCatalog.Catalog.Find(event);
    return model && !model->RequestFailed;
}

std::vector<ContentEvent*> ContentCatalogManager::MissingEvents() const {
    std::vector<ContentEvent*> missing = m_lastContentCatalog ? m_lastContentCatalog->MissingEvents() : std::vector<ContentEvent*>();
    std::erase_if(missing, [&](const ContentEvent* event) {
        return Holds(m_stagingContentData, event->Id()) || Holds(MasterContentData(), event->Id());
    });
    return missing;
}

void ContentCatalogManager::RequestMissingEvents(int count) {
    const std::vector<ContentEvent*> missing = MissingEvents();
    if (m_pendingContentCatalog || missing.empty()) return;
    // The runs of one event stand side by side, and may all be broken. So it goes from both ends of the list in turn.
    for (std::size_t left = std::min<std::size_t>(count, missing.size()); left > 0; --left) {
        const std::size_t turn = m_nextMissingEvent++ % missing.size();
        missing[turn % 2 == 0 ? turn / 2 : missing.size() - 1 - turn / 2]->Ask();
    }
    m_missingBefore = static_cast<int>(missing.size());
    m_pendingContentCatalog = std::move(m_lastContentCatalog);
}

void ContentCatalogManager::DropFetch() {
    m_pendingContentCatalog = nullptr;
    m_lastContentCatalog = nullptr;
}

// The staging copy may be the only good one, so a fetch that fails, in whole or in part, takes nothing away from it.
std::optional<bool> ContentCatalogManager::Update() {
    if (!m_pendingContentCatalog || !m_pendingContentCatalog->AreAllRequestsCompleted()) return std::nullopt;
    m_lastContentCatalog = std::move(m_pendingContentCatalog);
    // Without this, each try at a broken event would have everybody take in the same catalog again, and try all broken files anew.
    if (m_missingBefore > 0 && CountMissingEvents() == m_missingBefore) return true;
    ContentCatalogModel fetched = m_lastContentCatalog->GetData();
    if (!fetched.IsRemote()) return false;
    fetched.Fetch = m_fetchCount;
    if (m_stagingContentData.IsRemote() && m_stagingContentData.UserId == fetched.UserId) {
        CompleteFrom(MasterContentData(), m_stagingContentData);
        CompleteFrom(m_stagingContentData, fetched);
    }
    m_stagingContentData = std::move(fetched);
    // A new player's fetch has failed if it brings no settings: until some have come, he plays by the last player's.
    return m_stagingContentData.HasSettings() || MasterContentData().HasSettings();
}

bool ContentCatalogManager::HasNewCatalog() const {
    return m_stagingContentData.IsRemote() && m_stagingContentData.UserId == m_context.gameManagerService.Id();
}

void ContentCatalogManager::UpdateMasterCopyAndNotify() {
    if (!HasNewCatalog()) return;
    ContentCatalogModel promoted = std::exchange(m_stagingContentData, EmptyCatalog());
    CompleteFrom(MasterContentData(), promoted);
    StoreMaster(std::move(promoted));
    OnMasterDataUpdated(MasterContentData());
}

void ContentCatalogManager::CompleteFrom(const ContentCatalogModel& earlier, ContentCatalogModel& catalog) const {
    catalog.FillGapsFrom(earlier, m_knownSettings);
    catalog.KeepNeededEvents(earlier, IsEventNeeded);
}

void ContentCatalogManager::ClearCatalogs() {
    DropFetch();
    if (MasterContentData().UserId == m_context.gameManagerService.Id()) return;
    m_stagingContentData = EmptyCatalog();
    StoreMaster(EmptyCatalog());
}

void ContentCatalogManager::StoreMaster(ContentCatalogModel model) {
    m_masterContentDataStore->SetContentCatalogModel(std::move(model));
    m_dataStoreManager.Commit(*m_masterContentDataStore);
}

}  // namespace dlc
