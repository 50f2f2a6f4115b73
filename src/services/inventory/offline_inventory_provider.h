#pragma once

#include "services/inventory/catalog/reconciliation.h"
#include "services/inventory/inventory_provider.h"

namespace foundation {
class IFileSystem;
class IResourceLoader;
}  // namespace foundation

namespace inventory {

// Keeps catalog and inventory as two JSON files in a folder named after the player, or at the top while the player has no id.
// The first catalog is the one built into the game. An empty file counts as tampered with.
class OfflineInventoryProvider : public engine::Living {
public:
    OfflineInventoryProvider(std::string playerId, foundation::IFileSystem& fileSystem, const foundation::IResourceLoader& resourceLoader)
        : m_playerId(std::move(playerId)), m_fileSystem(fileSystem), m_resourceLoader(resourceLoader) {}

    // Loads the inventory and brings it into line with the catalog. What was held before the player had an id becomes theirs.
    virtual engine::Task<InventoryStatePtr> LoadInventory();
    virtual engine::Task<> SaveInventory(InventoryStatePtr newState);
    virtual engine::Task<CatalogStatePtr> LoadCatalog();
    void SaveCatalog(const CatalogState& newState);
    void DeleteCatalog();
    void DeleteInventory();
    // Waits until no save is under way.
    virtual engine::Task<> WaitForPendingTransactionsCompleteAsync();
    void UpdatePlayerId(std::string id);

    const std::string& PlayerId() const { return m_playerId; }

    // Joins the backend's state with the transactions that are pending in the device's file.
    engine::Task<MergeResult> MergeState(InventoryStatePtr newState, bool preventTransactions);
    // Writes a state to the file and nowhere else. When the device has no room for it this throws, and from then on it is read from memory.
    void SaveLocalInventory(const InventoryState& newState);

    // Writes a player's state without a provider of that player. Throws for an id that isn't a plain name, as the other functions
    // do.
    static void SaveInventoryUninitialised(const InventoryState& newState, std::string_view playerId, foundation::IFileSystem& fileSystem);
    // Deletes a player's file; true when there was one.
    static bool DeleteInventoryStateUninitialised(std::string_view playerId, foundation::IFileSystem& fileSystem);

protected:
    // Repairs a state; true when it has changed or has pending transactions.
    engine::Task<bool> ValidateAndFixState(InventoryStatePtr state);
    // Reads a player's file; empty when there is none.
    InventoryStatePtr LoadInventoryFile(std::string_view targetPlayerId) const;
    CatalogStatePtr LoadLocalCatalog();
    // Deletes the file of the time without an id, once the player's own file is written.
    void DeleteIdlessInventory();

    // Gives a file that holds nothing readable another name, so that the next load begins anew. True when there was one.
    bool SetAsideDamagedInventory();
    void SetAsideDamagedCatalog();

private:
    std::string m_playerId;
    InventoryStatePtr m_unsaved;  // a state for which the device had no room; newer than the file
    // the catalog as last read or saved; the file may be older, while the device writes it or has no room
    CatalogStatePtr m_catalog;
    foundation::IFileSystem& m_fileSystem;
    const foundation::IResourceLoader& m_resourceLoader;
};

}  // namespace inventory
