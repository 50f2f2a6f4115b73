#include "game/account/saving/player_state_service.h"

#include <fmt/core.h>

#include "engine/app/preferences.h"
#include "engine/data/fields.h"
#include "game/account/game_account.h"
#include "services/inventory/item_manager.h"

namespace account {

namespace {

constexpr const char* k_clientSaveTagPlayerPrefsKey = "ClientSaveTag";
constexpr const char* k_mustSyncPlayerPrefsKey = "SyncBeforeRemoteSave";

}  // namespace

std::string SaveRemoteResult::ToString() const {
    return fmt::format("success: {} aggregate: {} (state: {}  inventory: {})", Success(), engine::EnumName(AggregateResult()),
                       engine::EnumName(StateResult), engine::EnumName(InventoryResult));
}

GamePlayerState::GamePlayerState() : AccountData(std::make_shared<GameAccountData>()) {}

void GamePlayerState::Describe(engine::Fields& f) {
    PlayerState::Describe(f);
    f("AccountData", *AccountData);
}

void GamePlayerState::Read(const engine::Value& json, engine::DataReader& reader) {
    const engine::Value* account = json.Find("AccountData");
    if (!account || !account->IsObject()) throw engine::DataError("The player state holds no account");
    PlayerState::Read(json, reader);
}

GamePlayerStateService::LoadedAccount GamePlayerStateService::LoadLocal() {
    GamePlayerState state(std::make_shared<GameAccountData>());
    const backend::LocalStateResult result = m_gmPlayerStateService.LoadLocal(state);
    using enum backend::LocalStateResult;
    if (result == Unreadable || result == LoadedInPart) SetMustSyncBeforeSaving(true);
    if (result == Unreadable || result == Missing) return {result, nullptr};
    m_localData = state.AccountData;
    return {result, m_localData};
}

void GamePlayerStateService::SaveAccountDataLocal(std::shared_ptr<GameAccountData> data) {
    m_localData = std::move(data);
    GamePlayerState state(m_localData);
    m_gmPlayerStateService.SaveLocal(state);
}

void GamePlayerStateService::SaveLocalAll(std::shared_ptr<GameAccountData> data) {
    SaveAccountDataLocal(std::move(data));
    SaveInventoryDataLocal();
}

engine::Task<SaveRemoteResult> GamePlayerStateService::SaveRemoteV2(std::shared_ptr<GameAccountData> stateData,
                                                                    inventory::InventoryStatePtr inventoryData) {
    const bool ignoreInventoryConflict = std::exchange(m_ignoreInventoryConflictLatch, false);
    SaveRemoteResult result;
    if (MustSyncBeforeSaving()) {
        result.StateResult = RemoteOperationResultEnum::Error_Conflict;
    } else if (!ignoreInventoryConflict && (co_await m_gmInventoryService.GetMergeConflictData()).conflictDetected) {
        result.InventoryResult = RemoteOperationResultEnum::Error_Conflict;
    } else {
        // An older mark stays: the save that it stands for never had its answer.
        const bool isMarkedHere = !TryGetPendingClientSaveTag();
        if (isMarkedHere) SetPendingClientSaveTag(*stateData);
        co_await SendState(stateData, inventoryData, result);
        if (isMarkedHere) ClearPendingClientSaveTag();
    }
    SaveRemoteResultEvent(result);
    co_return result;
}

engine::Task<> GamePlayerStateService::SendState(std::shared_ptr<GameAccountData> stateData, inventory::InventoryStatePtr inventoryData,
                                                 SaveRemoteResult& result) {
    using backend::PutPlayerStateResult;
    const PutPlayerStateResult answer = co_await m_gmPlayerStateService.SaveRemote(std::make_shared<GamePlayerState>(stateData));
    if (answer != PutPlayerStateResult::Succuss) {
        const bool isConflict = answer == PutPlayerStateResult::Failure_Etag_Mismatch;
        result.StateResult = isConflict ? RemoteOperationResultEnum::Error_Conflict : RemoteOperationResultEnum::Error_Unknown;
        co_return;
    }
    // Keeps the version that the backend has just answered with.
    if (m_localData) SaveAccountDataLocal(m_localData);
    result.StateResult = RemoteOperationResultEnum::OK;
    co_await m_gmInventoryService.ItemManager()->GetInventoryProvider().SaveInventory(inventoryData);
    result.InventoryResult = RemoteOperationResultEnum::OK;
}

std::optional<std::string> GamePlayerStateService::TryGetPendingClientSaveTag() const {
    if (!m_preferences.Has(k_clientSaveTagPlayerPrefsKey)) return std::nullopt;
    return m_preferences.GetText(k_clientSaveTagPlayerPrefsKey);
}

void GamePlayerStateService::SetPendingClientSaveTag(GameAccountData& data) {
    m_preferences.Set(k_clientSaveTagPlayerPrefsKey, GameAccountClientSaveTag::GetTag(data).value_or(std::string()));
    m_preferences.Save();
}

void GamePlayerStateService::ClearPendingClientSaveTag() {
    m_preferences.Delete(k_clientSaveTagPlayerPrefsKey);
    m_preferences.Save();
}

bool GamePlayerStateService::MustSyncBeforeSaving() const { return m_preferences.Has(k_mustSyncPlayerPrefsKey); }

void GamePlayerStateService::SetMustSyncBeforeSaving(bool mustSync) {
    if (mustSync) {
        m_preferences.Set(k_mustSyncPlayerPrefsKey, 1);
    } else {
        m_preferences.Delete(k_mustSyncPlayerPrefsKey);
    }
    m_preferences.Save();
}

}  // namespace account
