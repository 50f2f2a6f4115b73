/*
 * Keeps one saved game on the device, together with its tag, time and owed flag, and weighs it
 * against the backend's answer. Access goes through GetRecord, which registers the record when
 * none is held; Load and Delete let go of it. A write replaces all four values and commits them
 * together, so data and tag stay a pair. Merge only reports a decision, which the caller has to
 * carry out.
 */
#include "services/backend/player_data/player_state_data_store.h"

#include "engine/data/fields.h"
#include "kit/foundation/debug.h"
#include "kit/foundation/records/data_store_manager.h"
#include "kit/foundation/records/lenient_reader.h"
#include "services/backend/core/data_store.h"
#include "services/backend/core/serialisation_utils.h"

namespace backend {

namespace {

const auto s_stateStoreDebug = foundation::DebugManager::GetDebug<PlayerStateDataStore>();

// Copies to each side the keys that only the other one has. Values of keys that both have stay as they are.
void MergeMissingKeys(PlayerStateMergeOperation& operation) {
    const auto local = std::dynamic_pointer_cast<TextDictionaryPlayerState>(operation.local);
    const auto remote = std::dynamic_pointer_cast<TextDictionaryPlayerState>(operation.remote);
    if (!local || !remote) return;
    // Local {a:1, b:2} and remote {a:9, c:3} become {a:1, b:2, c:3} and {a:9, c:3, b:2}. Adding b
    // marks the backend's copy as outdated, since it lacked that key.
    for (const auto& [key, value] : remote->Values) local->Values.TryAdd(key, value);
    for (const auto& [key, value] : local->Values) operation.remoteOutdated |= remote->Values.TryAdd(key, value);
    operation.remoteData = remote->Write();
}

}  // namespace

class PlayerStateDataStore::Record : public foundation::DataStoreBase {
public:
    static constexpr const char* k_typeName = "Quorvel.GameManager.PlayerState.PlayerStateDataStore";

    PlayerStateData PlayerState;

    void Describe(engine::Fields& f) override { f("PlayerState", PlayerState); }
};

void PlayerStateData::Describe(engine::Fields& f) {
    f("SavedWhileOffline", SavedWhileOffline)("Data", Data)("Etag", Etag)("UpdatedAt", UpdatedAt);
}

PlayerStateDataStore::Record& PlayerStateDataStore::GetRecord() {
    if (!m_record) m_record = m_dataStoreManager.RegisterDeviceStorage<Record>();
    return *m_record;
}

const PlayerStateData& PlayerStateDataStore::Get() { return GetRecord().PlayerState; }

engine::Value PlayerStateDataStore::GetData() { return SerialisationUtils::TryDeserialize<engine::Value>(Get().Data).Data; }

LocalStateResult PlayerStateDataStore::Load(PlayerState& state) {
    m_record = nullptr;
    // Without data, the manager's mark tells a damaged file from one that was never written.
    if (!Exists()) return m_dataStoreManager.IsUnreadable<Record>() ? LocalStateResult::Unreadable : LocalStateResult::Missing;
    foundation::LenientReader reader;
    try {
        state.Read(engine::ParseJson(Get().Data), reader);
    } catch (const engine::Error& error) {
        s_stateStoreDebug.Error("The saved game can't be read: " + std::string(error.what()));
        m_dataStoreManager.MarkUnreadable<Record>();
        return LocalStateResult::Unreadable;
    }
    if (!reader.problems.empty()) {
        s_stateStoreDebug.Error("The saved game doesn't fit in full: " + reader.problems);
        m_dataStoreManager.MarkUnreadable<Record>();
    }
    return m_dataStoreManager.IsUnreadable<Record>() ? LocalStateResult::LoadedInPart : LocalStateResult::Loaded;
}

void PlayerStateDataStore::Save(PlayerStateData data) {
    // An empty tag means that the caller knows no newer version, so the copy still counts as based
    // on the stored one. Clearing a tag therefore has to go through Write, as SetETag does.
    if (data.Etag.empty()) data.Etag = Get().Etag;
    if (!Write(std::move(data))) throw engine::LoggedError("The game can't be saved on this device");
}

bool PlayerStateDataStore::Write(PlayerStateData data) {
    // The record in memory changes before the commit, so Get returns the new data even when this
    // answers false. A caller that wants the former copy back must write it again.
    GetRecord().PlayerState = std::move(data);
    return m_dataStoreManager.Commit(*m_record);
}

void PlayerStateDataStore::Delete() {
    GetRecord();
    m_dataStoreManager.Delete<Record>();
    m_record = nullptr;
}

PlayerStateMergeOperation PlayerStateDataStore::Merge(PlayerStateFactory create, const DataStore& remote) {
    const PlayerStateData& local = Get();
    PlayerStateMergeOperation operation{.localTime = local.UpdatedAt,
                                        .remoteTime = remote.PlayerStateUpdatedAt,
                                        .local = TryReadPlayerState(create, GetData()),
                                        .remoteData = remote.PlayerState ? remote.PlayerState->data : nullptr,
                                        .remoteEtag = remote.PlayerStateEtag};
    operation.remote = TryReadPlayerState(create, operation.remoteData);

    // A remote time of 0 stands for one that is missing or couldn't be parsed, so it decides
    // nothing.
    const bool haveBothTimes = Exists() && !operation.remoteEtag.empty() && operation.remoteTime != 0;
    // With times 100 here and 200 there, different tags make the device's copy outdated, even if
    // it is owed. With equal tags it already follows that version, and only the owed flag can make
    // the backend's outdated.
    if (haveBothTimes && operation.remoteEtag != local.Etag && operation.remoteTime > operation.localTime) {
        operation.localOutdated = operation.askPlayer = true;
    } else if ((haveBothTimes && operation.remoteTime < operation.localTime) || local.SavedWhileOffline) {
        operation.remoteOutdated = operation.askPlayer = true;
    } else {
        // Nothing here is owed or known to be later, so the backend's copy is taken without
        // asking, if there is one.
        operation.localOutdated = !operation.remoteData.IsNull();
    }
    // This can set remoteOutdated beside localOutdated. PerformMerge then stores the completed
    // remoteData and sends it back as well.
    MergeMissingKeys(operation);
    return operation;
}

}  // namespace backend
