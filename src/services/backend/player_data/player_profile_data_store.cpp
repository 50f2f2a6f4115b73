/*
 * Holds the device's copy of the profile in one registered record and decides how it compares with
 * the backend's. Setters change the record and commit it at once, and the getters fall back to
 * null, 0 or false when there is no copy. GetMergeOperation only reads: it sets flags that the
 * caller has to carry out.
 */
#include "services/backend/player_data/player_profile_data_store.h"

#include "engine/data/fields.h"
#include "kit/foundation/records/data_store_manager.h"
#include "services/backend/core/serialisation_utils.h"

namespace backend {

namespace {

struct PlayerProfileData {
    bool SavedWhileOffline = false;
    engine::Value Data;  // the profile's JSON text, or the profile itself
    std::uint64_t UpdatedAt = 0;
    bool DeleteRequested = false;  // whether the backend has still to be asked to delete the profile

    void Describe(engine::Fields& f) {
        f("SavedWhileOffline", SavedWhileOffline)("Data", Data)("UpdatedAt", UpdatedAt)("DeleteRequested", DeleteRequested);
    }
};

}  // namespace

class PlayerProfileDataStore::Record : public foundation::DataStoreBase {
public:
    static constexpr const char* k_typeName = "Quorvel.GameManager.PlayerProfile.PlayerProfileDataStore";

    std::optional<PlayerProfileData> PlayerProfile;

    void Describe(engine::Fields& f) override { f("PlayerProfile", PlayerProfile); }
};

PlayerProfileDataStore::PlayerProfileDataStore(foundation::IDataStoreManager& dataStoreManager)
    : m_dataStoreManager(dataStoreManager), m_record(dataStoreManager.RegisterDeviceStorage<Record>()) {}

// Replaces the whole entry, so DeleteRequested falls back to false and a new save cancels a
// deletion that was still owed. A null profile is kept as null, not as JSON text.
void PlayerProfileDataStore::Save(const engine::Value& profile, bool isLocalSave, std::uint64_t updatedAt) {
    m_record->PlayerProfile = {isLocalSave, profile.IsNull() ? profile : engine::WriteJson(profile), updatedAt};
    m_dataStoreManager.Commit(*m_record);
}

void PlayerProfileDataStore::SetUpdatedAt(std::uint64_t time) {
    if (!DataStoreExist()) return;
    m_record->PlayerProfile->UpdatedAt = time;
    m_dataStoreManager.Commit(*m_record);
}

void PlayerProfileDataStore::RequestDeletion() {
    if (!DataStoreExist()) return;
    m_record->PlayerProfile->DeleteRequested = true;
    m_dataStoreManager.Commit(*m_record);
}

void PlayerProfileDataStore::Delete() {
    m_dataStoreManager.Delete<Record>();
    // Registers a fresh record, since m_record would otherwise still point to the deleted one.
    m_record = m_dataStoreManager.RegisterDeviceStorage<Record>();
}

bool PlayerProfileDataStore::DataStoreExist() const { return m_record->PlayerProfile.has_value(); }

engine::Value PlayerProfileDataStore::GetData() const {
    if (!DataStoreExist()) return nullptr;
    const engine::Value& data = m_record->PlayerProfile->Data;
    return data.IsText() ? SerialisationUtils::TryDeserialize<engine::Value>(data.AsText()).Data : data;
}

std::uint64_t PlayerProfileDataStore::GetUpdatedAt() const { return DataStoreExist() ? m_record->PlayerProfile->UpdatedAt : 0; }

bool PlayerProfileDataStore::GetIsSavedWhileOffline() const { return DataStoreExist() && m_record->PlayerProfile->SavedWhileOffline; }

bool PlayerProfileDataStore::DeleteRequested() const { return DataStoreExist() && m_record->PlayerProfile->DeleteRequested; }

// The order of the cases sets their priority: an owed deletion, a later remote profile, an owed
// local change. With an owed copy of time 100, a remote time of 101 makes the local one outdated,
// while 100 makes the remote one outdated.
ProfileMergeOperation PlayerProfileDataStore::GetMergeOperation(GetPlayerProfileResponse remote, bool isOffline) const {
    ProfileMergeOperation operation{.AskPlayer = true, .local = GetData(), .remote = std::move(remote)};
    if (!isOffline && DeleteRequested()) {
        operation.DeleteRequested = true;
    } else if (DataStoreExist() && !operation.remote.WasError && operation.remote.updated_at > GetUpdatedAt()) {
        operation.LocalOutdated = true;
    } else if (!isOffline && GetIsSavedWhileOffline()) {
        // also when both profiles have the same time: only a later one of the backend's beats a change that it is still owed
        operation.RemoteOutdated = true;
    } else {
        // Reached when there is nothing to decide, for example without a local copy or with
        // nothing owed and no later remote. The remote profile may be taken without asking;
        // PerformMergeAsync skips it if its data is null.
        operation.LocalOutdated = true;
        operation.AskPlayer = false;
    }
    return operation;
}

}  // namespace backend
