#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "services/backend/player_data/player_state.h"

namespace foundation {
class DataStoreManager;
}

namespace backend {

class DataStore;

struct PlayerStateData {
    bool SavedWhileOffline = false;  // may hold something that the backend doesn't
    std::string Data;                // the document's JSON
    std::string Etag;                // the entity tag of the backend's version that this copy is based on
    std::uint64_t UpdatedAt = 0;     // Unix time

    void Describe(engine::Fields& f);
};

enum class LocalStateResult {
    Missing,  // nothing was ever saved on this device
    Loaded,
    // The next two mean a damaged file, which the next save keeps under another name.
    LoadedInPart,  // values that don't fit have their initial values
    Unreadable,    // the file exists, but holds no saved game
};

// The device's copy of the player state. Its file is read when it is first needed and by Load; every change is written at once.
class PlayerStateDataStore {
public:
    explicit PlayerStateDataStore(foundation::DataStoreManager& dataStoreManager) : m_dataStoreManager(dataStoreManager) {}

    LocalStateResult Load(PlayerState& state);
    // The device's copy; empty when there is none.
    const PlayerStateData& Get();
    bool Exists() { return !Get().Data.empty(); }
    // The copy as JSON; null when there is none that can be read.
    engine::Value GetData();

    // Keeps a copy, and throws unless it has reached the device. Without a tag it keeps the one that it has.
    void Save(PlayerStateData data);
    // Keeps a copy as it is; false when it hasn't reached the device.
    bool Write(PlayerStateData data);
    // The next three functions do nothing when the device has no copy.
    void SetData(std::string text) { Change(&PlayerStateData::Data, std::move(text)); }
    void SetETag(std::string tag) { Change(&PlayerStateData::Etag, std::move(tag)); }
    void SetUpdatedAt(std::uint64_t time) { Change(&PlayerStateData::UpdatedAt, time); }
    void Delete();

    // Compares the copy with what the backend has just answered, and changes nothing.
    PlayerStateMergeOperation Merge(PlayerStateFactory create, const DataStore& remote);

private:
    class Record;

    template <class T>
    void Change(T PlayerStateData::* member, T value) {
        if (!Exists() || Get().*member == value) return;
        PlayerStateData changed = Get();
        changed.*member = std::move(value);
        Write(std::move(changed));
    }
    Record& GetRecord();

    foundation::DataStoreManager& m_dataStoreManager;
    std::shared_ptr<Record> m_record;
};

}  // namespace backend
