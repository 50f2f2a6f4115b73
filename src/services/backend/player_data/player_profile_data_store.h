#pragma once

#include <memory>
#include <optional>

#include "services/backend/player_data/player_profile_models.h"

namespace foundation {
class IDataStoreManager;
}

namespace backend {

// The device's copy of the player's profile. Every change is written at once.
class PlayerProfileDataStore {
public:
    explicit PlayerProfileDataStore(foundation::IDataStoreManager& dataStoreManager);

    // Keeps a profile. A local save is one that the backend is still owed.
    void Save(const engine::Value& profile, bool isLocalSave, std::uint64_t updatedAt);
    // The next two functions do nothing when the device has no copy.
    void SetUpdatedAt(std::uint64_t time);
    void RequestDeletion();
    void Delete();

    bool DataStoreExist() const;
    // The profile; null when there is none.
    engine::Value GetData() const;
    std::uint64_t GetUpdatedAt() const;
    bool GetIsSavedWhileOffline() const;
    bool DeleteRequested() const;

    ProfileMergeOperation GetMergeOperation(GetPlayerProfileResponse remote, bool isOffline) const;

private:
    class Record;

    foundation::IDataStoreManager& m_dataStoreManager;
    std::shared_ptr<Record> m_record;
};

}  // namespace backend
