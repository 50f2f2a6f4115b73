#pragma once

#include <functional>

#include "engine/base/listeners.h"
#include "engine/base/task.h"
#include "services/backend/player_data/player_profile_data_store.h"

namespace framework {
class ITimeProvider;
}

namespace backend {

class ServiceBase;

// Keeps the player's public profile on this device and at the backend. What can't be sent stays owed until the next merge.
class GMPlayerProfileService : public engine::Living {
public:
    // Gets a merge that the player should decide, to hand it to PerformMergeAsync later. Without it the later copy wins.
    using ManualMerge = std::function<void(ProfileMergeOperation)>;

    GMPlayerProfileService(ServiceBase& service, const IOnlineAuthenticator& online, const framework::ITimeProvider& time,
                           foundation::IDataStoreManager& dataStoreManager);

    // Merges once and answers with the profile; an error when there is none.
    engine::Task<GetPlayerProfileResponse> InitialiseAsync(ManualMerge manualMerge = {});
    bool Initialised() const { return m_isInitialised; }
    void Uninitialise() { m_isInitialised = false; }
    engine::Task<ProfileMergeOperation> MergeAsync(ManualMerge manualMerge = {});
    engine::Task<> PerformMergeAsync(ProfileMergeOperation operation);

    // The backend's profile; the device's when that can't be had, or lacks a change that is still owed.
    engine::Task<GetPlayerProfileResponse> TryLoadRemoteAsync(ManualMerge manualMerge = {});
    // Stores the profile on the device and sends it. What can't be sent stays owed.
    engine::Task<bool> TrySaveRemoteAsync(engine::Value profile);
    // Notes a profile that is soon to be sent: if the run ends before, the next one sends it.
    void NoteChange(const engine::Value& profile);
    // Whether the backend lacks the profile that the device has.
    bool IsOwed() const { return m_store.GetIsSavedWhileOffline(); }
    engine::Task<> TryDeleteRemoteAsync();

    // Single requests to the backend. They leave the device's copy of the profile alone.
    engine::Task<GetPlayerProfileResponse> GetRemoteAsync() { return GetPlayerProfileById(m_online.Id()); }
    engine::Task<GetPlayerProfileResponse> GetPlayerProfileById(std::string playerId) { return GetRemoteAsync(m_service, playerId); }
    // Fetches a profile through a service base that has another player's session.
    engine::Task<GetPlayerProfileResponse> GetRemoteAsync(ServiceBase& asPlayer, std::string playerId);
    engine::Task<PutPlayerProfileResponse> PutRemoteAsync(engine::Value profile);
    engine::Task<DeletePlayerProfileResponse> DeleteRemoteAsync();

    // The device's copy; null when there is none.
    engine::Value GetData();
    bool ProfileExist() const { return m_store.DataStoreExist() && !m_store.DeleteRequested(); }
    std::uint64_t GetLocalUpdatedAt() const { return m_store.GetUpdatedAt(); }
    void SetLocalUpdatedAt(std::uint64_t time) { m_store.SetUpdatedAt(time); }

    void Reset();
    void SwitchPlayer() { Reset(); }
    void SwitchPlayerWithRemoteState(const GetPlayerProfileResponse& remote) { m_store.Save(remote.data, false, remote.updated_at); }
    void UseLocalStateWithRemotePlayer(const engine::Value& localProfile);

    engine::Listeners<> OnInit, OnSave, OnLoad, OnDelete, OnDeleteRemote;
    engine::Listeners<bool, bool> OnGet;  // the flags tell whether the answer was an error, and whether that was a 404
    engine::Listeners<bool> OnPut;        // the flag tells whether the answer was an error

private:
    GetPlayerProfileResponse LocalResponse() const;
    void SaveAsOwed(const engine::Value& profile);

    ServiceBase& m_service;
    const IOnlineAuthenticator& m_online;
    const framework::ITimeProvider& m_time;
    PlayerProfileDataStore m_store;
    bool m_isInitialised = false;
};

}  // namespace backend
