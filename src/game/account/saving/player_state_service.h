#pragma once

#include <optional>

#include "engine/base/listeners.h"
#include "kit/framework/services/service.h"
#include "services/backend/player_data/player_state_service.h"
#include "services/inventory/gm_inventory_service.h"

namespace engine {
class Preferences;
}

namespace account {

class GameAccountData;

enum class RemoteOperationResultEnum { Undefined, OK, Error_Unknown, Error_Network, Error_Conflict };

struct SaveRemoteResult {
    RemoteOperationResultEnum StateResult{};
    RemoteOperationResultEnum InventoryResult{};

    // The worse of the two.
    RemoteOperationResultEnum AggregateResult() const { return std::max(StateResult, InventoryResult); }
    bool Success() const { return AggregateResult() == RemoteOperationResultEnum::OK; }
    std::string ToString() const;
};

// The player's saved game as it lies on the device and at the backend: the account and what else belongs to it.
class GamePlayerState : public backend::PlayerState {
public:
    GamePlayerState();
    explicit GamePlayerState(std::shared_ptr<GameAccountData> accountData) : AccountData(std::move(accountData)) {}

    std::shared_ptr<GameAccountData> AccountData;

    void Describe(engine::Fields& f) override;
    void Read(const engine::Value& json, engine::DataReader& reader) override;
};

// Carries accounts to the device and to the backend, and back.
class GamePlayerStateService : public engine::Living, public framework::IService {
public:
    struct LoadedAccount {
        backend::LocalStateResult result;
        std::shared_ptr<GameAccountData> data;  // none unless it was loaded
    };

    GamePlayerStateService(backend::IGMPlayerStateService& playerStateService, inventory::GMInventoryService& gmInventoryService,
                           engine::Preferences& preferences)
        : m_gmPlayerStateService(playerStateService), m_gmInventoryService(gmInventoryService), m_preferences(preferences) {}

    LoadedAccount LoadLocal();
    // On the device when it returns.
    void SaveAccountDataLocal(std::shared_ptr<GameAccountData> data);
    void SaveInventoryDataLocal() { m_gmInventoryService.SaveLocalInventory(); }
    void SaveLocalAll(std::shared_ptr<GameAccountData> data);
    // Forgets what lies on the device.
    void DeleteSave() { m_gmPlayerStateService.Reset(); }

    // Sends the account's data and the inventory, unless that would write over something that the player hasn't seen.
    engine::Task<SaveRemoteResult> SaveRemoteV2(std::shared_ptr<GameAccountData> stateData, inventory::InventoryStatePtr inventoryData);
    engine::Listeners<const SaveRemoteResult&> SaveRemoteResultEvent;
    // The next remote save goes out whatever inventory the backend holds: the player has chosen.
    void SetIgnoreInventoryConflictLatch() { m_ignoreInventoryConflictLatch = true; }

    // The mark of the account that was being sent when the app ended; none when none was.
    std::optional<std::string> TryGetPendingClientSaveTag() const;
    void SetPendingClientSaveTag(GameAccountData& data);
    void ClearPendingClientSaveTag();

    // After a damaged save the device no longer knows which version of the backend's it follows. Until the two have been
    // compared, every remote save ends in a conflict.
    bool MustSyncBeforeSaving() const;
    void SetMustSyncBeforeSaving(bool mustSync);

private:
    engine::Task<> SendState(std::shared_ptr<GameAccountData> stateData, inventory::InventoryStatePtr inventoryData,
                             SaveRemoteResult& result);

    backend::IGMPlayerStateService& m_gmPlayerStateService;
    inventory::GMInventoryService& m_gmInventoryService;
    engine::Preferences& m_preferences;
    std::shared_ptr<GameAccountData> m_localData;  // what lies on the device
    bool m_ignoreInventoryConflictLatch = false;
};

}  // namespace account
