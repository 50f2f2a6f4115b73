#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/base/task.h"
#include "engine/data/described.h"

namespace foundation {
class DataStoreManager;
}

namespace framework {
class ITimeProvider;
}

namespace backend {

class PlayerStateDataStore;

// Base of the document that holds a player's whole saved game.
class PlayerState : public engine::Described {};

enum class LocalStateResult {
    Missing,  // nothing was ever saved on this device
    Loaded,
    // The next save keeps the file of these two under another name.
    LoadedInPart,  // what doesn't fit has its first value
    Unreadable,    // there is something, but no game
};

enum class PutPlayerStateResult { Succuss, Failure, Failure_Etag_Mismatch };

// Keeps the player state on this device, and a copy of it at the backend.
class IGMPlayerStateService {
public:
    virtual ~IGMPlayerStateService() = default;

    virtual LocalStateResult LoadLocal(PlayerState& state) = 0;
    // On the device when it returns.
    virtual void SaveLocal(const PlayerState& state) = 0;
    // Only over the version that this device has seen last.
    virtual engine::Task<PutPlayerStateResult> SaveRemote(std::shared_ptr<const PlayerState> state) = 0;
    // Forgets the state on this device.
    virtual void Reset() = 0;
};

// Has no connection yet: whatever is for the backend fails as it does offline.
class GMPlayerStateService : public IGMPlayerStateService, public engine::Living {
public:
    GMPlayerStateService(foundation::DataStoreManager& dataStoreManager, const framework::ITimeProvider& timeService)
        : m_dataStoreManager(dataStoreManager), m_timeService(timeService) {}

    LocalStateResult LoadLocal(PlayerState& state) override;
    void SaveLocal(const PlayerState& state) override;
    engine::Task<PutPlayerStateResult> SaveRemote(std::shared_ptr<const PlayerState> state) override;
    void Reset() override;

private:
    foundation::DataStoreManager& m_dataStoreManager;
    const framework::ITimeProvider& m_timeService;
    std::shared_ptr<PlayerStateDataStore> m_dataStore;  // once it was read or written
};

}  // namespace backend
