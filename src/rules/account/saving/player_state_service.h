#pragma once

#include <optional>

#include "engine/base/listeners.h"
#include "kit/framework/services/service.h"
#include "services/backend/player_data/player_state_service.h"
#include "services/inventory/gm_inventory_service.h"

namespace engine {
class Preferences;
class Random;
}  // namespace engine

namespace account {

class GameAccountData;
struct SaveMark;

enum class RemoteOperationResultEnum { Undefined, OK, Error_Unknown, Error_Network, Error_Conflict };

struct SaveRemoteResult {
    RemoteOperationResultEnum StateResult{};
    RemoteOperationResultEnum InventoryResult{};

    // The worse of the two results: the game's and the inventory's.
    RemoteOperationResultEnum AggregateResult() const { return std::max(StateResult, InventoryResult); }
    bool Success() const { return AggregateResult() == RemoteOperationResultEnum::OK; }
    std::string ToString() const;
};

// The player's saved game as it lies on the device and at the backend: the account and what else belongs to it.
class GamePlayerState : public backend::PlayerState {
public:
    GamePlayerState();
    explicit GamePlayerState(std::shared_ptr<GameAccountData> accountData) : AccountData(std::move(accountData)) {}

    // Reads a saved game; none when the JSON holds no account.
    static std::shared_ptr<GamePlayerState> TryRead(const engine::Value& json);

    std::shared_ptr<GameAccountData> AccountData;

    // The account has the latest quantities; the inventory hears of them only with a remote save.
    void CopyQuantitiesTo(inventory::InventoryState& inventory) const;

    void Describe(engine::Fields& f) override;
    void Read(const engine::Value& json, engine::DataReader& reader) override;
};

// How the device and the backend disagree, and what is to stay.
struct GamePlayerStateConflictInfo {
    std::optional<backend::PlayerStateMergeOperation> StateMergeOperation;  // none when only the inventories differ
    inventory::MergeConflictData InventoryMergeOperation;
    inventory::InventoryStatePtr KeepInventoryState;
    bool KeepsRemote = false;
    bool IsSettled = false;  // there is nothing for the player to choose

    void SetToKeepLocal() { Keep(false); }
    void SetToKeepRemote() { Keep(true); }

private:
    void Keep(bool remote);
};

// How the game on the device relates to the one at the backend.
enum class StandingEnum {
    Unknown,  // the backend can't be asked
    Ahead,    // the backend has no game, or one in which nothing was played that this one lacks
    Behind,   // another device has gone on, and since then nothing has been played here
    Apart     // both have gone on
};

// Carries accounts to the device and to the backend, and back. It remembers the last save that both had in common, and those that
// were sent and never had their answer: the backend may hold any of them.
class GamePlayerStateService : public engine::Living, public framework::IService {
public:
    enum class SyncResultEnum { Failed, SucceededWithoutConflict, SucceededWithConflict };
    enum class ResolveConflictResultEnum { Succeeded, Failed };

    struct LoadedAccount {
        backend::LocalStateResult result;
        std::shared_ptr<GameAccountData> data;  // none unless it was loaded
    };

    GamePlayerStateService(backend::IGMPlayerStateService& playerStateService, inventory::GMInventoryService& gmInventoryService,
                           engine::Preferences& preferences);

    LoadedAccount LoadLocal();
    // Loads the account after the backend's copy has taken the place of one that has no changes of its own. None when that fails.
    engine::Task<std::shared_ptr<GameAccountData>> LoadRemoteAsync();
    const GamePlayerState& LocalPlayerStateData() const { return m_local; }
    // Whether the device holds another game now, or another player's, that is yet to be loaded. Until then the running game is
    // saved nowhere.
    bool IsWaitingForReload() const { return m_isWaitingForReload; }

    // These two write to the device, and are done when they return. False, and logged, when the device can't take it.
    bool SaveAccountDataLocal(std::shared_ptr<GameAccountData> data);
    bool SaveLocalAll(std::shared_ptr<GameAccountData> data);
    // Deletes the saved game on the device.
    void DeleteSave();

    // The whole saved game of this moment, with that account.
    std::shared_ptr<GamePlayerState> Capture(std::shared_ptr<GameAccountData> data);
    // Sends a captured game and the inventory, unless that would write over something that the player hasn't seen.
    engine::Task<SaveRemoteResult> SaveRemoteV2(std::shared_ptr<GamePlayerState> state, inventory::InventoryStatePtr inventoryData);
    engine::Listeners<const SaveRemoteResult&> SaveRemoteResultEvent;
    // Lets the next remote save go out whatever inventory the backend holds, because the player has chosen between the games.
    void SetIgnoreInventoryConflictLatch() { m_ignoreInventoryConflictLatch = true; }

    // Asks the backend how its game stands to this one. Where it holds an earlier save of this very game, the next one follows it.
    engine::Task<StandingEnum> LookAtBackend();
    // Whether something was won, bought or spent here that no other device knows of.
    bool HasUnsentPlay();
    // Finds out whether the device and the backend disagree. It fails when the backend can't be asked.
    engine::Task<SyncResultEnum> Sync();
    // What Sync has found, until it is resolved or discarded.
    engine::Maybe<GamePlayerStateConflictInfo> ConflictInfo() { return m_conflictInfo ? &*m_conflictInfo : nullptr; }
    // Gives both sides the game that is to stay, as the conflict's info says.
    engine::Task<ResolveConflictResultEnum> ResolveConflict();
    void DiscardConflict() { m_conflictInfo.reset(); }

    // The entity tags of the saved game, for testers. After ScrambleLocalETag the next remote save meets a conflict.
    std::string GetLocalETag() { return m_gmPlayerStateService.GetLocalETag(); }
    std::string GetRemoteETag() const { return m_gmPlayerStateService.GetRemoteETag(); }
    void ScrambleLocalETag(engine::Random& random);

    // The marks of the saves that were sent and not answered yet; none when there are none. The device's game follows each of them.
    std::optional<std::string> TryGetPendingClientSaveTag() const;
    // Notes one more save that is on its way.
    void SetPendingClientSaveTag(GameAccountData& data);
    void ClearPendingClientSaveTag();

    // Whether the device must compare its game with the backend's first: after a damaged save it no longer knows which version it follows.
    // Until then every remote save ends in a conflict.
    bool MustSyncBeforeSaving() const;
    void SetMustSyncBeforeSaving(bool mustSync);

private:
    engine::Task<RemoteOperationResultEnum> FindVersionToFollow();
    engine::Task<> SendState(std::shared_ptr<GamePlayerState> state, inventory::InventoryStatePtr inventoryData, SaveRemoteResult& result);
    engine::Task<SyncResultEnum> Compare();
    StandingEnum StandingOf(const backend::PlayerStateMergeOperation& operation);
    // Goes on from the backend's game and inventory. False when the inventory can't be asked for.
    engine::Task<bool> FollowBackend(backend::PlayerStateMergeOperation operation);
    std::vector<std::string> SavesOnTheWay() const;
    void NoteSavesOnTheWay(const std::vector<std::string>& marks);
    void ForgetSavesThatAreMissingIn(engine::Maybe<GameAccountData> loaded);
    SaveMark CommonSave() const;
    void SetCommonSave(const std::optional<SaveMark>& mark);
    engine::Task<bool> ApplyChoice(GamePlayerStateConflictInfo choice);
    void OnReplaced();
    void ForgetPlayer();

    backend::IGMPlayerStateService& m_gmPlayerStateService;
    inventory::GMInventoryService& m_gmInventoryService;
    engine::Preferences& m_preferences;
    GamePlayerState m_local{nullptr};  // the saved game as it lies on the device
    std::optional<GamePlayerStateConflictInfo> m_conflictInfo;
    bool m_isWaitingForReload = false;
    // whether the game on the device was the backend's; it becomes the common save once it is loaded
    bool m_hasTakenBackendsGame = false;
    bool m_ignoreInventoryConflictLatch = false;
};

}  // namespace account
