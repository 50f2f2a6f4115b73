/*
 * Decides which packs this client may use and when their folders are mounted. Population registers
 * the packs, resolves the batches against the registered names, hands the packs over, and only
 * then marks the catalog ready and calls the listeners. A hand-over passes the active buffers,
 * then the pack's batches, then the pack manager. The Path in a catalog entry carries the state
 * along this way: filled, it names a folder that waits or belongs to a batch; empty, the folder is
 * absent or already passed on.
 */
#include "kit/content/catalog/content_catalog_manager.h"

#include "kit/content/packs/app_pack.h"
#include "kit/content/packs/integrity_utils.h"
#include "kit/content/variants/client_permutation_set_manager.h"
#include "kit/content/variants/request_utils.h"
#include "kit/foundation/log_utils.h"

namespace content {

using engine::Maybe;
using engine::Task;
using foundation::LogUtils;
using foundation::YieldAlarmClock;

namespace {

// Slice length given to the YieldAlarmClocks here. The loops ask the clock after a pack is done,
// so the work on one pack is not split.
constexpr std::int64_t k_sliceMS = 200;

// An empty filter fits every pack.
bool Matches(const PermutationSet& packPermutations, const DesignationList& packDesignations, Maybe<const PermutationSet> permutations,
             Maybe<const DesignationList> designations) {
    // Null means no limit. Both parts have to agree, so fitting designations don't help a pack
    // with incompatible permutations.
    if (designations && !packDesignations.CompatibleWith(*designations)) return false;
    return !permutations || packPermutations.CompatibleWith(*permutations);
}

// The result points into the optional, so it may be used only while that optional lives and keeps
// its value.
template <class T>
Maybe<const T> AsMaybe(const std::optional<T>& value) {
    return value ? &*value : nullptr;
}

}  // namespace

ContentCatalogPack::ContentCatalogPack(std::string name, std::string requestKey, std::string path)
    : Name(std::move(name)), RequestKey(std::move(requestKey)), Path(std::move(path)) {
    Valid = CreatePermutationsAndDesignations();
}

// Derives both sets from Name alone, so Name has to be filled before. If it can't be parsed, the
// sets are left untouched.
bool ContentCatalogPack::CreatePermutationsAndDesignations() {
    auto parts = PackUtils::GetPermutationsAndDesignationsFromPackName(Name);
    if (!parts) return false;
    Permutations = std::move(parts->Permutations);
    Designations = std::move(parts->Designations);
    return true;
}

ContentCatalogManager::ContentCatalogManager(ClientPermutationSetManager& clientPermutationSetManager, ContentPackManager& packManager,
                                             engine::IDeviceClock& clock)
    : m_clientPermutationSetManager(clientPermutationSetManager), m_packManager(packManager), m_clock(clock) {}

// Replaces the earlier filters and skips entries that can't be parsed. Filters are read only when
// a new pack is registered, so packs already in the catalog are not judged again.
void ContentCatalogManager::SetVirtualWhitelist(const std::vector<std::string>& whitelist) {
    m_virtualWhitelistFilters.clear();
    for (const std::string& entry : whitelist) {
        auto request = RequestUtils::ParseContentRequest(entry);
        if (request) m_virtualWhitelistFilters.push_back({std::move(request->Permutations), std::move(request->Designations)});
    }
}

// The arguments come by value so that the coroutine owns them across its waits. Without a manifest
// or its pack map the catalog does not become ready, so another try remains possible.
Task<bool> ContentCatalogManager::PopulateFromCatalogManifestAndContentPath(std::optional<CatalogManifest> manifest,
                                                                            std::string contentPath) {
    if (IsRepopulationDenied()) co_return false;
    m_packsRegistered = false;
    if (!manifest || !manifest->Packs) co_return false;
    for (const auto& [key, unused] : *manifest->Packs) {
        // Cuts only the last extension: "a.b.zip" gives "a.b". Without a dot, rfind returns npos
        // and the whole key becomes the name. The full key is kept for requests.
        const std::string name = key.substr(0, key.rfind('.'));
        RegisterForPopulation(ContentCatalogPack(name, key, contentPath + "/" + name));
    }
    co_return co_await FinishPopulation(nullptr);
}

Task<bool> ContentCatalogManager::PopulateFromContentCatalogPackList(std::vector<ContentCatalogPack> packs) {
    if (IsRepopulationDenied()) co_return false;
    m_packsRegistered = false;
    YieldAlarmClock clock(m_clock, k_sliceMS, true, "PopulateFromContentCatalogPackList");
    for (const ContentCatalogPack& pack : packs) {
        RegisterForPopulation(pack);
        co_await clock.YieldIfDue();
    }
    const bool isFilled = co_await FinishPopulation(clock);
    clock.Finish();
    co_return isFilled;
}

bool ContentCatalogManager::IsRepopulationDenied() const {
    if (!m_ready) return false;
    LogUtils::WarningLog("Attempt to repopulate catalog denied because Ready = True and AllowRepopulate = False");
    return true;
}

void ContentCatalogManager::RegisterForPopulation(const ContentCatalogPack& pack) {
    engine::Guarded("Registering pack " + pack.Name, [&] { RegisterPackInCatalog(pack); });
}

// The order matters. Batches are resolved from names in the catalog, so the packs must be
// registered before. Hand-over looks up a pack's batches, so these must exist by then, or members
// would be mounted singly. Ready is set before the listeners run, so they can already resolve
// requests.
Task<bool> ContentCatalogManager::FinishPopulation(Maybe<YieldAlarmClock> clock) {
    m_packsRegistered = true;
    InitialisePackBatches();
    co_await UpdateContentForAllPacks(clock);
    m_ready = true;
    engine::Guarded("OnCatalogReady", [this] { OnCatalogReady(false); });
    co_return true;
}

bool ContentCatalogManager::RegisterPackInCatalog(const ContentCatalogPack& pack) {
    if (const auto known = FindPack(pack.Name)) {
        // The permutations were derived from the same name, so they are kept and the client check
        // is not repeated.
        known->RequestKey = pack.RequestKey;
        known->Path = pack.Path;
        return true;
    }
    if (!pack.Valid) {
        LogUtils::ErrorLog(fmt::format("Rejecting pack {} because its permutations and designations could not be parsed", pack.Name));
    }
    if (!m_clientPermutationSetManager.ActivePermutations().CompatibleWith(pack.Permutations) && !IsWhitelisted(pack)) return false;
    m_catalogPacks.Set(pack.Name, std::make_unique<ContentCatalogPack>(pack));
    return true;
}

bool ContentCatalogManager::IsWhitelisted(const ContentCatalogPack& pack) const {
    return TestPackAgainstBuffer(pack, m_virtualWhitelistFilters);
}

Task<> ContentCatalogManager::UpdateContentForAllPacks(Maybe<YieldAlarmClock> clock) {
    YieldAlarmClock ownClock(m_clock, k_sliceMS, true, "UpdateContentForAllPacks");
    // A caller's clock is shared, so registering and handing over draw on the same slices;
    // otherwise the local one sets the pace.
    YieldAlarmClock& slices = clock ? *clock : ownClock;
    // Goes by names, not references: the catalog may lose packs while this waits between two slices.
    for (const std::string& name : GetAllPackNames()) {
        if (const auto pack = FindPack(name)) HandOver(*pack);
        co_await slices.YieldIfDue();
    }
    ownClock.Finish();
}

// Hands over the catalog's own entry, not the argument, since the path may have to outlast this
// call while a buffer or batch waits.
void ContentCatalogManager::UpdateContentForPack(const ContentCatalogPack& pack) {
    const auto known = FindPack(pack.Name);
    if (!known) return;
    known->Path = pack.Path;
    known->RequestKey = pack.RequestKey;
    HandOver(*known);
}

void ContentCatalogManager::HandOver(ContentCatalogPack& pack) {
    if (!IsHeldBack(pack)) return HandOverPastBuffers(pack);
    // Keeps just the name, and once. If the path changes while the pack waits, the catalog entry
    // has the latest one for the release.
    if (std::find(m_bufferedPacks.begin(), m_bufferedPacks.end(), pack.Name) == m_bufferedPacks.end()) m_bufferedPacks.push_back(pack.Name);
}

void ContentCatalogManager::HandOverPastBuffers(ContentCatalogPack& pack) {
    // A batch member keeps its Path, because the batch may mount it later, or again after another
    // member returns. Other packs give theirs away below, so from then on IsPackAvailable depends
    // on the pack manager.
    if (m_packBatchNamesForPackName.Contains(pack.Name)) return UpdateBatches(pack);
    AddOrUpdatePackInPackManager(pack.Name, std::exchange(pack.Path, {}));
}

bool ContentCatalogManager::IsHeldBack(const ContentCatalogPack& pack) const {
    return std::any_of(m_activeBuffers.begin(), m_activeBuffers.end(),
                       [&](const auto& buffer) { return TestPackAgainstBuffer(pack, buffer.second); });
}

// A buffer under a new name can only hold back more, so waiting packs need no new test. Replacing
// one may loosen its filters, so they are tested again. Packs already mounted stay mounted.
void ContentCatalogManager::AddBuffer(const std::string& name, std::vector<PackFilter> filters) {
    const bool isReplaced = m_activeBuffers.Contains(name);
    m_activeBuffers.Set(name, std::move(filters));
    if (isReplaced) TestBufferedPacks();
}

void ContentCatalogManager::RemoveBuffer(std::string_view name) {
    m_activeBuffers.Remove(name);
    TestBufferedPacks();
}

void ContentCatalogManager::ClearAllBuffers() {
    m_activeBuffers.Clear();
    TestBufferedPacks();
}

// One fitting filter is enough. An empty list matches nothing, whereas a filter with neither part
// set matches every pack.
bool ContentCatalogManager::TestPackAgainstBuffer(const ContentCatalogPack& pack, const std::vector<PackFilter>& filters) {
    return std::any_of(filters.begin(), filters.end(), [&](const PackFilter& filter) {
        return Matches(pack.Permutations, pack.Designations, AsMaybe(filter.Permutations), AsMaybe(filter.Designations));
    });
}

void ContentCatalogManager::TestBufferedPacks() {
    // The list is taken out first because packs that are still held are appended to
    // m_bufferedPacks below, which could invalidate iterators over it. Names that have left the
    // catalog drop out.
    std::vector<std::string> held = std::exchange(m_bufferedPacks, {});
    for (const std::string& name : held) {
        const auto pack = FindPack(name);
        if (!pack) continue;
        if (IsHeldBack(*pack)) {
            m_bufferedPacks.push_back(name);
        } else {
            HandOverPastBuffers(*pack);
        }
    }
}

void ContentCatalogManager::InitialisePackBatches() {
    // Both maps are rebuilt together, because UpdateBatch expects a state for each batch name
    // listed for a pack.
    m_packBatchStates.Clear();
    m_packBatchNamesForPackName.Clear();
    for (const VirtualPackBatch& virtualBatch : m_virtualPackBatches) {
        engine::Guarded("Pack batch " + virtualBatch.Name, [&] { InitialisePackBatch(ResolvePackBatch(virtualBatch)); });
    }
}

PackBatch ContentCatalogManager::ResolvePackBatch(const VirtualPackBatch& virtualBatch) const {
    PackBatch batch{virtualBatch.Name, {}};
    for (const std::string& filter : virtualBatch.Filters) batch.Packs = GetPackNamesForPackRequest(filter, std::move(batch.Packs));
    return batch;
}

void ContentCatalogManager::InitialisePackBatch(const PackBatch& batch) {
    PackBatchState state;
    for (const std::string& pack : batch.Packs) {
        // A pack that fits two filters of the batch is listed twice in Packs. TryAdd refuses the
        // second, so one arrival updates the batch once.
        if (state.PendingPacks.TryAdd(pack, false)) m_packBatchNamesForPackName[pack].push_back(batch.Name);
    }
    m_packBatchStates.Set(batch.Name, std::move(state));
}

void ContentCatalogManager::UpdateBatches(ContentCatalogPack& pack) {
    for (const std::string& batchName : m_packBatchNamesForPackName.At(pack.Name)) UpdateBatch(batchName, pack);
}

// With members A and B, the arrival of A only marks it present. When B arrives too, both are
// mounted and AddedToCatalog is set. If A then loses its folder, the whole batch is unmounted, but
// B stays marked, so the return of A alone mounts both again from the paths kept in the catalog.
void ContentCatalogManager::UpdateBatch(const std::string& batchName, const ContentCatalogPack& pack) {
    PackBatchState& batch = m_packBatchStates.At(batchName);
    bool& isPresent = batch.PendingPacks[pack.Name];
    const bool wasPresent = std::exchange(isPresent, !pack.Path.empty());
    if (wasPresent == isPresent) {
        LogUtils::WarningLog(fmt::format("Batch {} {} content for pack {}", batchName, isPresent ? "already has" : "has no", pack.Name));
    }

    if (!isPresent) {
        // Resets the flag and reads its old value in one step; a batch that was not mounted has
        // nothing to undo.
        if (!std::exchange(batch.AddedToCatalog, false)) return;
        for (const auto& [name, unused] : batch.PendingPacks) RemoveMountedPack(name);
        return;
    }
    const auto isThere = [](const auto& pending) { return pending.second; };
    if (batch.AddedToCatalog || !std::all_of(batch.PendingPacks.begin(), batch.PendingPacks.end(), isThere)) return;
    batch.AddedToCatalog = true;
    for (const auto& [name, unused] : batch.PendingPacks) {
        if (const auto member = FindPack(name)) AddOrUpdatePackInPackManager(name, member->Path);
    }
}

bool ContentCatalogManager::ValidatePack(std::string_view, const std::string& path) {
    return !path.empty() &&
           IntegrityUtils::CreateIntegrityReport(nullptr, path, IntegrityDepth::DirectoryExists, IntegrityReportDetail::None, true).Passed;
}

void ContentCatalogManager::AddOrUpdatePackInPackManager(const std::string& name, const std::string& path) {
    // A pack that can't be mounted is logged and left out; the others go on.
    engine::Guarded("Mounting pack " + name, [&] {
        // Failing validation, as the empty path of a vanished folder does, unmounts the pack. One
        // that the manager already has stays as it is, even if the path is new.
        if (!ValidatePack(name, path)) {
            RemoveMountedPack(name);
        } else if (!m_packManager.HasPack(name)) {
            m_packManager.AddPackWithPath(path, name);
        }
    });
}

void ContentCatalogManager::RemovePackInPackManager(std::string_view, const std::string& path) {
    m_packManager.RemovePackWithPath(path, true);
}

void ContentCatalogManager::RemoveMountedPack(std::string_view name) {
    if (name == AppPack::k_name) return;  // the game's own files stay mounted, whatever a server lists under their name
    const auto pack = m_packManager.GetPack(name);
    // Uses the mounted pack's own path, since the one in the catalog may be empty by now.
    if (pack) RemovePackInPackManager(name, pack->FileSystemPath());
}

// Entries are held by unique_ptr, so the result stays valid while other packs are added, until
// this one is removed.
Maybe<ContentCatalogPack> ContentCatalogManager::FindPack(std::string_view name) const {
    const auto* const pack = m_catalogPacks.Find(name);
    return pack ? pack->get() : nullptr;
}

bool ContentCatalogManager::IsPackAvailable(std::string_view name) const {
    const auto pack = FindPack(name);
    return pack && (!pack->Path.empty() || m_packManager.HasPack(name));
}

std::optional<std::string> ContentCatalogManager::TryGetRequestKeyForPack(std::string_view name) const {
    const auto pack = FindPack(name);
    // No value means an unknown pack; a known pack without a key gives an empty string.
    return pack ? std::optional(pack->RequestKey) : std::nullopt;
}

std::vector<std::string> ContentCatalogManager::GetAllPackNames(std::vector<std::string> list) const {
    for (const auto& [name, pack] : m_catalogPacks) list.push_back(name);
    return list;
}

// Appends to the list it is given, so several queries can be gathered by passing the result on.
// Names that are in it already are not filtered out.
std::vector<std::string> ContentCatalogManager::GetPackNamesForPermutationSetAndDesignationList(Maybe<const PermutationSet> permutations,
                                                                                                Maybe<const DesignationList> designations,
                                                                                                std::vector<std::string> list) const {
    for (const auto& [name, pack] : m_catalogPacks) {
        if (Matches(pack->Permutations, pack->Designations, permutations, designations)) list.push_back(name);
    }
    return list;
}

std::vector<std::string> ContentCatalogManager::GetPackNamesForDesignationList(const DesignationList& designations,
                                                                               std::vector<std::string> list) const {
    return GetPackNamesForPermutationSetAndDesignationList(nullptr, designations, std::move(list));
}

std::vector<std::string> ContentCatalogManager::GetPackNamesForPackRequest(std::string_view request, std::vector<std::string> list) const {
    const auto parsed = RequestUtils::ParseContentRequest(request);
    if (!parsed) return list;
    return GetPackNamesForPermutationSetAndDesignationList(parsed->Permutations, parsed->Designations, std::move(list));
}

// Judges by the name alone, so it also works for packs the catalog lacks. A name that can't be
// parsed matches nothing, not even when both filters are null.
bool ContentCatalogManager::DoesPackMatchPermutationSetAndDesignationList(std::string_view name, Maybe<const PermutationSet> permutations,
                                                                          Maybe<const DesignationList> designations) {
    const auto parts = PackUtils::GetPermutationsAndDesignationsFromPackName(name, {.logErrors = true});
    return parts && Matches(parts->Permutations, parts->Designations, permutations, designations);
}

}  // namespace content
