#pragma once

#include "kit/foundation/records/data_store_manager.h"
#include "services/dlc/content_engine/content_tree.h"

namespace dlc {

// The last good catalog, on the device.
class ContentDataStore : public foundation::DataStoreBase {
public:
    static constexpr const char* k_typeName = "Quorvel.Core.ContentEngineService.ContentDataStore";

    const dlc::ContentCatalogModel& ContentCatalogModel() const { return m_contentCatalogModel; }
    void SetContentCatalogModel(dlc::ContentCatalogModel model);

    void Describe(engine::Fields& f) override;

private:
    dlc::ContentCatalogModel m_contentCatalogModel;
};

// Keeps two copies of the catalog. A fetch ends in the staging copy; the master copy, which everybody reads, changes only when
// somebody asks for it. After a start the stored catalog waits as the staging copy, like one that has just been fetched.
class ContentCatalogManager {
public:
    engine::Listeners<const ContentCatalogModel&> OnMasterDataUpdated;

    ContentCatalogManager(ContentBase::Context context, foundation::IFileSystem& fileSystem, foundation::IFileSystem& encryptedFileSystem);

    const ContentCatalogModel& MasterContentData() const { return m_masterContentDataStore->ContentCatalogModel(); }
    const ContentCatalogModel& StagingContentData() const { return m_stagingContentData; }
    // Sets the known settings models, by which fetched settings are checked.
    void SetKnownSettings(const settings::GameSettingsDataModelProvider& known) { m_knownSettings = known; }
    // Tells whether a new catalog keeps an event that the backend no longer lists. Without this function it keeps none.
    std::function<bool(const EventModel& event)> IsEventNeeded;

    // Begins a fetch, unless one is under way.
    void RequestRemoteContentData();
    // Asks again for so many of the events that the last fetch lacks, each time beginning with another one.
    void RequestMissingEvents(int count);
    bool IsRequestingContent() const { return m_pendingContentCatalog != nullptr; }
    void DropFetch();
    // How many events the backend lists that haven't come, and of which the device has no earlier copy. An event that the backend
    // refuses doesn't count.
    int CountMissingEvents() const { return static_cast<int>(MissingEvents().size()); }
    // How many fetches this run has begun.
    int FetchCount() const { return m_fetchCount; }
    // Says whether a fetch has succeeded, in the frame in which it ends; none in any other frame. A fetch that brings only a part
    // has succeeded, too, unless the player is left without any settings.
    std::optional<bool> Update();
    // Whether the staging copy came from the backend, for the present player. While another one signs in, the former one's stays.
    bool HasNewCatalog() const;
    // Makes the staging copy the master, if HasNewCatalog.
    void UpdateMasterCopyAndNotify();
    // Drops the fetch under way, and the copies unless they are the present player's: every reconnection announces him anew.
    void ClearCatalogs();
    // Deletes the stored catalog. The copies in memory stay, and the next promotion stores the master copy again.
    void DeleteContentDataStore();

private:
    std::vector<ContentEvent*> MissingEvents() const;
    std::shared_ptr<ContentDataStore> LoadContentDataStore();
    std::shared_ptr<ContentDataStore> StartAnew(ContentCatalogModel master);
    ContentCatalogModel EmptyCatalog() const { return ContentCatalogModel(m_context.gameManagerService.Id()); }
    void CompleteFrom(const ContentCatalogModel& earlier, ContentCatalogModel& catalog) const;
    void StoreMaster(ContentCatalogModel model);

    const ContentBase::Context m_context;
    foundation::DataStoreManager m_dataStoreManager;
    std::shared_ptr<ContentDataStore> m_masterContentDataStore;
    ContentCatalogModel m_stagingContentData;
    settings::GameSettingsDataModelProvider m_knownSettings{settings::DataModelClasses()};
    std::unique_ptr<ContentCatalog> m_pendingContentCatalog, m_lastContentCatalog;
    int m_fetchCount = 0;
    std::size_t m_nextMissingEvent = 0;
    int m_missingBefore = 0;  // how many events were missing when some were asked for again; 0 during a whole fetch
};

}  // namespace dlc
