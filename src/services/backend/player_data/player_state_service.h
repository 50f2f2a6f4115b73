#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/base/listeners.h"
#include "engine/base/task.h"
#include "services/backend/player_data/player_state_data_store.h"

namespace framework {
class ITimeProvider;
}

namespace backend {

class ServiceBase;

enum class PutPlayerStateResult { Succuss, Failure, Failure_Etag_Mismatch };

struct PlayerStateLoadOptions {
    // Gets a merge that the player should decide, to hand it to PerformMerge later. Without it the later copy wins.
    std::function<void(PlayerStateMergeOperation)> manualMerge;
    bool forceOffline = false;
};

struct LoadedPlayerState {
    std::shared_ptr<PlayerState> state;  // null when there is no state, or when the merge was left to the caller
    bool hasBackendAnswered = false;     // if not, the device's copy wasn't compared with the backend's
};

// Keeps the player state on this device, and a copy of it at the backend.
class IGMPlayerStateService {
public:
    virtual ~IGMPlayerStateService() = default;

    // Adds a provider, which lives as long as the service. It replaces an earlier one of its name.
    virtual void RegisterDataProvider(IPlayerStateProvider& provider) = 0;

    virtual LocalStateResult LoadLocal(PlayerState& state) = 0;
    // Puts the providers' parts into the document, as they are now. A save that may have to wait has them from the moment of its account.
    virtual void PatchInternalData(PlayerState& state) = 0;
    // Writes the state to the device before it returns, with the providers' parts.
    virtual void SaveLocal(PlayerState& state) = 0;
    // Whether a remote save would be sent at all.
    virtual bool CanSaveRemote() const = 0;
    // Sends the state as it is, but only over the version that this device follows. The device's copy is left as it is.
    virtual engine::Task<PutPlayerStateResult> SaveRemote(std::shared_ptr<PlayerState> state) = 0;

    // Compares the device's copy with the backend's, and changes neither. None when the backend can't be asked.
    virtual engine::Task<std::optional<PlayerStateMergeOperation>> Compare(PlayerStateFactory create) = 0;
    // Brings the two copies together. The device's stays as it is when the backend doesn't answer.
    virtual engine::Task<LoadedPlayerState> Load(PlayerStateFactory create, PlayerStateLoadOptions options) = 0;
    // Carries out a merge; false when the copy that is to stay didn't reach the other side.
    virtual engine::Task<bool> PerformMerge(PlayerStateMergeOperation operation) = 0;
    // Forgets the state on this device.
    virtual void Reset() = 0;

    virtual std::string GetLocalETag() = 0;
    virtual std::string GetRemoteETag() const = 0;
    // When the backend saved the version of that tag, as Unix time.
    virtual std::uint64_t GetRemoteUpdatedAt() const = 0;
    virtual void SetLocalETag(std::string tag) = 0;
    // The tag of the version that the last remote save has made. Answers that came later may have named another version since.
    virtual std::string GetSavedETag() const = 0;

    // Raised when the backend's copy has taken the place of the device's: what was loaded before is out of date.
    engine::Listeners<> OnReplaced;
};

class GMPlayerStateService : public IGMPlayerStateService, public engine::Living {
public:
    GMPlayerStateService(ServiceBase& service, const IOnlineAuthenticator& online, const framework::ITimeProvider& time,
                         foundation::DataStoreManager& dataStoreManager);

    void RegisterDataProvider(IPlayerStateProvider& provider) override;

    // Makes the first merge of a run, and gives the state after it: an empty one where there is none, none when the merge is the caller's.
    engine::Task<std::shared_ptr<PlayerState>> Initialise(PlayerStateFactory create, PlayerStateLoadOptions options);
    // Makes only the first merge of a run, and doesn't give the state; true when the merge was left to the caller.
    engine::Task<bool> InitialiseOld(PlayerStateFactory create, PlayerStateLoadOptions options);
    bool Initialised() const { return m_isInitialised; }
    void Uninitialise();

    LocalStateResult LoadLocal(PlayerState& state) override;
    void PatchInternalData(PlayerState& state) override;
    void SaveLocal(PlayerState& state) override;
    bool CanSaveRemote() const override { return !IsOffline(false); }
    engine::Task<PutPlayerStateResult> SaveRemote(std::shared_ptr<PlayerState> state) override;
    // Saves the state on the device and at the backend, without the providers' parts. False when it was stored nowhere.
    engine::Task<bool> SaveOld(std::shared_ptr<PlayerState> state, bool forceOffline, bool saveOfflineIfEtagFails);

    engine::Task<std::optional<PlayerStateMergeOperation>> Compare(PlayerStateFactory create) override;
    engine::Task<LoadedPlayerState> Load(PlayerStateFactory create, PlayerStateLoadOptions options) override;
    // Loads the state without the providers.
    engine::Task<LoadedPlayerState> LoadOld(PlayerStateFactory create, PlayerStateLoadOptions options);
    // The JSON of the backend's copy, whose version the device follows from now on.
    engine::Task<std::optional<std::string>> Load();
    engine::Task<bool> PerformMerge(PlayerStateMergeOperation operation) override;
    // Puts what the backend has answered last in the place of the device's copy.
    void PerformMergeToLocal();

    engine::Task<GetRemotePlayerStateResult> GetRemote();
    // Fetches another player's state, through a service base that has that player's session. Nothing of it stays here.
    engine::Task<GetRemotePlayerStateResult> GetRemote(ServiceBase& asPlayer, std::string playerId);

    engine::Value GetLocalData() { return m_store.GetData(); }
    void SetLocalData(const engine::Value& data) { m_store.SetData(engine::WriteJson(data)); }
    std::string GetLocalETag() override { return m_store.Get().Etag; }
    std::string GetRemoteETag() const override;
    std::uint64_t GetRemoteUpdatedAt() const override;
    void SetLocalETag(std::string tag) override;
    std::string GetSavedETag() const override { return m_savedETag; }
    std::uint64_t GetLocalUpdatedAt() { return m_store.Get().UpdatedAt; }
    void SetLocalUpdatedAt(std::uint64_t time);

    void Reset() override;
    void SwitchPlayer() { Reset(); }
    // Takes over the state of the player that the device has become.
    void SwitchPlayerWithRemoteState(const GetRemotePlayerStateResult& remote);
    // Gives the player that the device has become this device's own state, in place of the version with that tag.
    engine::Task<PutPlayerStateResult> UseLocalStateWithRemotePlayer(engine::Value localState, std::string replacedTag);

    engine::Listeners<> OnInit, OnSave, OnLoad;
    engine::Listeners<bool, bool> OnGet;  // the flags tell whether the answer was an error, and whether that error was expected
    engine::Listeners<bool> OnPut;        // the flag tells whether the answer was an error

private:
    bool IsOffline(bool forceOffline) const { return forceOffline || !m_online.AuthenticatedAndOnline(); }
    std::uint64_t Now() const;
    std::string FollowedETag();

    void LoadInternalData(const PlayerState& state);

    void Remember(const GetRemotePlayerStateResult& remote);
    engine::Task<bool> Merge(PlayerStateFactory create, PlayerStateLoadOptions options);
    void MergeToLocal(const engine::Value& data, std::string tag, std::uint64_t time);
    std::shared_ptr<PlayerState> GetLocalPlayerState(PlayerStateFactory create);
    void SaveStateToDataStore(const engine::Value& state, bool isOffline, std::uint64_t time);
    // Sends a state, which replaces only the version of that tag; without one, only where the backend holds none.
    // It replaces a version without a tag once after it was seen.
    engine::Task<PutPlayerStateResult> PutRemote(engine::Value state, std::string tag);
    // Sends a state that replaces whatever the backend holds.
    engine::Task<PutPlayerStateResult> ReplaceRemote(engine::Value state);
    engine::Task<PutPlayerStateResult> Put(engine::Value state, HttpHeaders condition);
    // Asks whether the backend holds that state. Needed when the answer to a save names no version, as it may come from a gateway.
    engine::Task<bool> HasArrived(engine::Value state);

    ServiceBase& m_service;
    DataStore& m_responses;
    const IOnlineAuthenticator& m_online;
    const framework::ITimeProvider& m_time;
    PlayerStateDataStore m_store;
    engine::OrderedMap<std::string, IPlayerStateProvider*> m_providers;
    std::string m_savedETag;
    bool m_isInitialised = false;
    // whether the backend's present version has no tag, as an empty one from the player's first day has none
    bool m_holdsUntagged = false;
};

}  // namespace backend
