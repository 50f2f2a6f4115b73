#pragma once

#include "engine/base/task.h"
#include "kit/content/catalog/catalog_utils.h"
#include "kit/content/packs/content_pack_manager.h"
#include "kit/content/packs/pack_utils.h"
#include "kit/foundation/utils/yield_alarm_clock.h"

namespace content {

class ClientPermutationSetManager;

// What the catalog knows of one pack.
struct ContentCatalogPack {
    std::string Name;
    std::string RequestKey;  // the key under which the pack is downloaded; may be empty
    std::string Path;        // of its folder, until the folder is handed over to the pack manager
    PermutationSet Permutations;
    DesignationList Designations;
    bool Valid = false;  // whether the pack's name could be read

    ContentCatalogPack(std::string name, std::string requestKey, std::string path);
    bool CreatePermutationsAndDesignations();
};

// Packs that are mounted together or not at all.
struct VirtualPackBatch {
    std::string Name;
    std::vector<std::string> Filters;  // requests such as "CORE"; the packs that match one belong to the batch
};
struct PackBatch {
    std::string Name;
    std::vector<std::string> Packs;
};

// Knows every pack that this client may use, on the device or not. It is filled once per run; from then on a pack is
// mounted as soon as its folder arrives, unless a buffer holds it back or its batch is not complete. A pack that is
// broken is logged and left out.
class ContentCatalogManager : public engine::Living {
public:
    static constexpr bool AllowRepopulate = false;

    struct PackFilter {
        std::optional<PermutationSet> Permutations;
        std::optional<DesignationList> Designations;
    };

    ContentCatalogManager(ClientPermutationSetManager& clientPermutationSetManager, ContentPackManager& packManager,
                          engine::IDeviceClock& clock);

    engine::Listeners<bool> OnCatalogReady;  // tells whether the catalog has replaced an earlier one

    // Set both lists before the catalog is filled. An entry is a request; packs that match one are used whatever client they are for.
    void SetVirtualWhitelist(const std::vector<std::string>& whitelist);
    void SetVirtualPackBatches(std::vector<VirtualPackBatch> batches) { m_virtualPackBatches = std::move(batches); }

    // Fills the catalog; false when it has been filled before.
    engine::Task<bool> PopulateFromCatalogManifestAndContentPath(std::optional<CatalogManifest> manifest, std::string contentPath);
    engine::Task<bool> PopulateFromContentCatalogPackList(std::vector<ContentCatalogPack> packs);
    bool PacksRegistered() const { return m_packsRegistered; }
    bool Ready() const { return m_ready; }

    // Adds a pack; false when it is for another kind of client.
    bool RegisterPackInCatalog(const ContentCatalogPack& pack);
    void RemovePackFromCatalog(std::string_view name) { m_catalogPacks.Remove(name); }
    engine::Task<> UpdateContentForAllPacks(engine::Maybe<foundation::YieldAlarmClock> clock = nullptr);
    // The pack's folder has arrived, or has gone when its path is empty. A pack that the catalog lacks is ignored.
    void UpdateContentForPack(const ContentCatalogPack& pack);

    // Packs that match a buffer's filters are not mounted as long as the buffer is there.
    void AddBuffer(const std::string& name, std::vector<PackFilter> filters);
    void RemoveBuffer(std::string_view name);
    void ClearAllBuffers();
    static bool TestPackAgainstBuffer(const ContentCatalogPack& pack, const std::vector<PackFilter>& filters);

    static bool ValidatePack(std::string_view name, const std::string& path);
    void RemovePackInPackManager(std::string_view name, const std::string& path);

    bool DoesPackExist(std::string_view name) const { return m_catalogPacks.Contains(name); }
    // Whether the pack is mounted, or on the device and waiting for that.
    bool IsPackAvailable(std::string_view name) const;
    std::optional<std::string> TryGetRequestKeyForPack(std::string_view name) const;
    std::vector<std::string> GetAllPackNames(std::vector<std::string> list = {}) const;
    std::vector<std::string> GetPackNamesForPermutationSetAndDesignationList(engine::Maybe<const PermutationSet> permutations,
                                                                             engine::Maybe<const DesignationList> designations,
                                                                             std::vector<std::string> list = {}) const;
    std::vector<std::string> GetPackNamesForDesignationList(const DesignationList& designations, std::vector<std::string> list = {}) const;
    // The packs that match a request such as "CORE"; one that can't be read is an error.
    std::vector<std::string> GetPackNamesForPackRequest(std::string_view request, std::vector<std::string> list = {}) const;
    static bool DoesPackMatchPermutationSetAndDesignationList(std::string_view name, engine::Maybe<const PermutationSet> permutations,
                                                              engine::Maybe<const DesignationList> designations);

private:
    struct PackBatchState {
        engine::OrderedMap<std::string, bool> PendingPacks;  // by the pack's name: whether its folder is on the device
        bool AddedToCatalog = false;
    };

    bool IsRepopulationDenied() const;
    void RegisterForPopulation(const ContentCatalogPack& pack);
    engine::Task<bool> FinishPopulation(engine::Maybe<foundation::YieldAlarmClock> clock);
    bool IsWhitelisted(const ContentCatalogPack& pack) const;

    void InitialisePackBatches();
    PackBatch ResolvePackBatch(const VirtualPackBatch& virtualBatch) const;
    void InitialisePackBatch(const PackBatch& batch);
    void UpdateBatches(ContentCatalogPack& pack);
    void UpdateBatch(const std::string& batchName, const ContentCatalogPack& pack);

    // Hands a pack that has arrived on: to the buffers first, then to its batch, then to the pack manager.
    void HandOver(ContentCatalogPack& pack);
    void HandOverPastBuffers(ContentCatalogPack& pack);
    void TestBufferedPacks();
    bool IsHeldBack(const ContentCatalogPack& pack) const;
    void AddOrUpdatePackInPackManager(const std::string& name, const std::string& path);
    void RemoveMountedPack(std::string_view name);

    engine::Maybe<ContentCatalogPack> FindPack(std::string_view name) const;

    ClientPermutationSetManager& m_clientPermutationSetManager;
    ContentPackManager& m_packManager;
    engine::IDeviceClock& m_clock;
    bool m_packsRegistered = false;
    bool m_ready = false;
    engine::OrderedMap<std::string, std::unique_ptr<ContentCatalogPack>> m_catalogPacks;
    std::vector<PackFilter> m_virtualWhitelistFilters;
    std::vector<VirtualPackBatch> m_virtualPackBatches;
    engine::OrderedMap<std::string, PackBatchState> m_packBatchStates;
    engine::OrderedMap<std::string, std::vector<std::string>> m_packBatchNamesForPackName;
    std::vector<std::string> m_bufferedPacks;
    engine::OrderedMap<std::string, std::vector<PackFilter>> m_activeBuffers;
};

}  // namespace content
