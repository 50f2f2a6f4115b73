/*
 * Stores a player's inventory and catalog as files and recovers them after an interrupted or
 * failed save. Writes go to a ".new" file that then replaces the old one, and reads look for that
 * file first. The inventory falls back from the player's folder to the file without an id, the
 * catalog from memory to its file and then to the built-in one. What is held in memory belongs to
 * the present player and is dropped when the id changes.
 */
#include "services/inventory/offline_inventory_provider.h"

#include "engine/base/waits.h"
#include "kit/foundation/debug.h"
#include "kit/foundation/files/file_system.h"
#include "kit/foundation/files/resource_loader.h"

namespace inventory {

namespace {

constexpr std::string_view k_inventoryFile = "inventory.data";
constexpr std::string_view k_catalogFile = "catalog.data";
constexpr std::string_view k_builtInCatalog = "Inventory/catalog.data";

const auto s_filesDebug = foundation::DebugManager::GetDebug<OfflineInventoryProvider>();

// The path of a player's file. The id comes from the backend, so it is checked before it becomes the name of a folder.
std::string PathOf(std::string_view playerId, std::string_view file) {
    using namespace std::string_view_literals;
    // The sv suffix keeps the zero character in the set, so "/", "\" and zero are all refused; as
    // a plain C string the set would end before the zero.
    if (playerId == "." || playerId == ".." || playerId.find_first_of("/\\\0"sv) != playerId.npos) {
        throw engine::Error("This player id can't be the name of a folder");
    }
    // Player "42" gets "42/inventory.data", and an empty id gets "inventory.data" at the top.
    return playerId.empty() ? std::string(file) : fmt::format("{}/{}", playerId, file);
}

// The name under which a new version of the file is written, before it replaces the old one.
std::string NextOf(const std::string& path) { return path + ".new"; }

// Fails with an InventoryTamperedException for empty text and a DataError for text that can't be
// read. ReadNext and SetAsideIfDamaged catch just these two, so other errors pass through them.
template <class State>
std::shared_ptr<State> Parse(const std::string& text) {
    if (text.empty()) throw InventoryTamperedException(true);
    return std::make_shared<State>(foundation::Json::Deserialize<State>(text));
}

// Reads the new version that an interrupted save has left beside the old one; null when it isn't there or incomplete.
template <class State>
std::shared_ptr<State> ReadNext(foundation::IFileSystem& files, const std::string& path) {
    const auto text = files.TryLoadFile(NextOf(path));
    if (!text) return nullptr;
    try {
        const auto state = Parse<State>(*text);
        // Does the second step of the save that was interrupted, so the old file doesn't come back
        // later.
        files.ReplaceFileLater(NextOf(path), path);
        return state;
    } catch (const InventoryTamperedException&) {
    } catch (const engine::DataError&) {
    }
    // An incomplete new version is dropped, and ReadState goes on with the old file, which that
    // save had not yet replaced.
    files.DeleteFile(NextOf(path));
    return nullptr;
}

// Null means that there is no file at all; a damaged old file throws instead.
template <class State>
std::shared_ptr<State> ReadState(foundation::IFileSystem& files, const std::string& path) {
    if (const auto newest = ReadNext<State>(files, path)) return newest;
    const auto text = files.TryLoadFile(path);
    return text ? Parse<State>(*text) : nullptr;
}

// Writes the file in such a way that it is either the old or the new one, wherever the game ends.
template <class State>
void WriteState(foundation::IFileSystem& files, const std::string& path, const State& state) {
    // The order matters. A stop during the first step leaves the old file whole beside a partial
    // new one, which ReadNext deletes; a stop before the second leaves a complete new one, which
    // ReadNext takes over.
    files.SaveFile(NextOf(path), foundation::Json::Serialize(state, true));
    files.ReplaceFileLater(NextOf(path), path);
}

bool DeleteIfThere(foundation::IFileSystem& files, const std::string& path) {
    bool wasThere = false;
    // Both versions have to go, as ReadState would bring the state back from whichever is left.
    for (const std::string& version : {NextOf(path), path}) {
        if (!files.FileExists(version)) continue;
        files.DeleteFile(version);
        wasThere = true;
    }
    return wasThere;
}

// A file that merely can't be opened is not damaged: that error goes on to the caller.
template <class State>
bool SetAsideIfDamaged(foundation::IFileSystem& files, const std::string& path) {
    try {
        // Read only to see whether it throws. A damaged new version doesn't count here, since
        // ReadNext removes it and the old file decides.
        ReadState<State>(files, path);
        return false;
    } catch (const InventoryTamperedException&) {
    } catch (const engine::DataError&) {
    }
    s_filesDebug.WarnFormat("{} is damaged and begins anew", foundation::FileSystem::GetFileNameFromPath(path));
    files.MoveFileAndOverwrite(path, path + ".unreadable");
    return true;
}

}  // namespace

engine::Task<InventoryStatePtr> OfflineInventoryProvider::LoadInventory() {
    InventoryStatePtr state = LoadInventoryFile(m_playerId);
    // Only a player without a state of their own takes over the one without an id. It is saved
    // under the present id before the other file is deleted, so a failed write can't lose both.
    if (const InventoryStatePtr idless = state ? nullptr : LoadInventoryFile({})) {
        SaveInventory(idless);
        DeleteIdlessInventory();
        co_return idless->Clone();
    }
    if (!state) state = std::make_shared<InventoryState>();
    if (co_await ValidateAndFixState(state)) SaveInventory(state);
    co_return state->Clone();
}

engine::Task<bool> OfflineInventoryProvider::ValidateAndFixState(InventoryStatePtr state) {
    const CatalogStatePtr catalog = co_await LoadCatalog();
    // BringIntoLine stands first because it has to run in each case: it repairs the state, while
    // pending transactions alone are enough for true.
    co_return BringIntoLine(*state, *catalog) || !state->Transactions.empty();
}

InventoryStatePtr OfflineInventoryProvider::LoadInventoryFile(std::string_view targetPlayerId) const {
    // After a failed save the file is out of date, so the state in memory wins. The clone keeps
    // callers from changing it.
    if (m_unsaved && targetPlayerId == m_playerId) return m_unsaved->Clone();
    return ReadState<InventoryState>(m_fileSystem, PathOf(targetPlayerId, k_inventoryFile));
}

engine::Task<MergeResult> OfflineInventoryProvider::MergeState(InventoryStatePtr newState, bool preventTransactions) {
    const CatalogStatePtr catalog = co_await LoadCatalog();
    InventoryStatePtr local = LoadInventoryFile(m_playerId);
    if (!local) local = LoadInventoryFile({});
    // Without a local file the new state is merged with itself.
    co_return Merge(*newState, local ? *local : *newState, *catalog, preventTransactions);
}

// No coroutine: the write is over when the call returns, and its error leaves the call itself
// rather than the task.
engine::Task<> OfflineInventoryProvider::SaveInventory(InventoryStatePtr newState) {
    SaveLocalInventory(*newState);
    return engine::CompletedTask();
}

engine::Task<> OfflineInventoryProvider::WaitForPendingTransactionsCompleteAsync() { return engine::CompletedTask(); }

void OfflineInventoryProvider::SaveLocalInventory(const InventoryState& newState) {
    try {
        SaveInventoryUninitialised(newState, m_playerId, m_fileSystem);
        m_unsaved = nullptr;
    } catch (const std::exception&) {
        // Kept for LoadInventoryFile, so that this run goes on with the newest state although the
        // caller gets the error. The next save that succeeds drops it.
        m_unsaved = newState.Clone();
        throw;
    }
}

// Going from no id to "42" leaves the file without an id in place, and LoadInventory can hand it
// to "42". The catalog and the unsaved state are dropped because they belong to the former id's
// folder.
void OfflineInventoryProvider::UpdatePlayerId(std::string id) {
    // Deletes the inventory from the time without an id. It was the former player's, and the next one would take it over.
    if (!m_playerId.empty()) DeleteInventoryStateUninitialised({}, m_fileSystem);
    m_playerId = std::move(id);
    m_catalog = nullptr;
    m_unsaved = nullptr;
}

void OfflineInventoryProvider::DeleteInventory() {
    // Otherwise LoadInventoryFile would return the deleted inventory from memory.
    m_unsaved = nullptr;
    DeleteInventoryStateUninitialised(m_playerId, m_fileSystem);
}

void OfflineInventoryProvider::SaveInventoryUninitialised(const InventoryState& newState, std::string_view playerId,
                                                          foundation::IFileSystem& fileSystem) {
    WriteState(fileSystem, PathOf(playerId, k_inventoryFile), newState);
}

bool OfflineInventoryProvider::DeleteInventoryStateUninitialised(std::string_view playerId, foundation::IFileSystem& fileSystem) {
    return DeleteIfThere(fileSystem, PathOf(playerId, k_inventoryFile));
}

void OfflineInventoryProvider::DeleteIdlessInventory() {
    const auto isThere = [this](std::string_view id) {
        return ReadState<InventoryState>(m_fileSystem, PathOf(id, k_inventoryFile)) != nullptr;
    };
    // With an empty id both paths name the same file, and deleting it would lose the only copy.
    // Each file is read in full, so a damaged one throws before anything is deleted.
    if (!m_playerId.empty() && isThere({}) && isThere(m_playerId)) DeleteInventoryStateUninitialised({}, m_fileSystem);
}

bool OfflineInventoryProvider::SetAsideDamagedInventory() {
    // LoadInventory can fall back to the file without an id, so damage there would stop it as
    // well.
    SetAsideIfDamaged<InventoryState>(m_fileSystem, PathOf({}, k_inventoryFile));
    return SetAsideIfDamaged<InventoryState>(m_fileSystem, PathOf(m_playerId, k_inventoryFile));
}

engine::Task<CatalogStatePtr> OfflineInventoryProvider::LoadCatalog() { co_return LoadLocalCatalog(); }

CatalogStatePtr OfflineInventoryProvider::LoadLocalCatalog() {
    if (!m_catalog) m_catalog = ReadState<CatalogState>(m_fileSystem, PathOf(m_playerId, k_catalogFile));
    if (!m_catalog) {
        const auto warn = [] { s_filesDebug.Warn("No catalog is built into the game"); };
        // SaveCatalog sets m_catalog before it writes, so there is a catalog to return even when
        // the write fails.
        SaveCatalog(m_resourceLoader.DeserializeTextAsset<CatalogState>(k_builtInCatalog, warn));
    }
    return m_catalog;
}

void OfflineInventoryProvider::SaveCatalog(const CatalogState& newState) {
    m_catalog = std::make_shared<CatalogState>(newState);
    // Errors are only logged, as the catalog can be fetched again.
    engine::Guarded(k_catalogFile, [&] { WriteState(m_fileSystem, PathOf(m_playerId, k_catalogFile), newState); });
}

void OfflineInventoryProvider::DeleteCatalog() {
    // With memory and file both empty, the next LoadCatalog starts again from the built-in
    // catalog.
    m_catalog = nullptr;
    DeleteIfThere(m_fileSystem, PathOf(m_playerId, k_catalogFile));
}

void OfflineInventoryProvider::SetAsideDamagedCatalog() {
    // While a catalog is in memory, LoadLocalCatalog doesn't read the file, so its state does no
    // harm.
    if (!m_catalog) SetAsideIfDamaged<CatalogState>(m_fileSystem, PathOf(m_playerId, k_catalogFile));
}

}  // namespace inventory
