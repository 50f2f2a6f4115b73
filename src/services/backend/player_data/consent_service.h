#pragma once

#include <functional>

#include "engine/base/task.h"
#include "engine/base/waits.h"
#include "services/backend/player_data/consent_data_store.h"

namespace framework {
class ITimeProvider;
}

namespace backend {

class IOnlineAuthenticator;
class ServiceBase;

struct GetRemoteConsentListResult {
    ConsentsListModel data;
    bool wasError = false;
};

// What the player has agreed to, on this device and at the backend. An answer stays owed until the backend has confirmed it.
class GMConsentService : public engine::Living {
public:
    // Gets a merge that the player should decide, to hand it to PerformMerge later. Without it the merge is carried out.
    using ManualMerge = std::function<void(ConsentMergeOperation)>;

    GMConsentService(ServiceBase& service, const IOnlineAuthenticator& online, const framework::ITimeProvider& time,
                     foundation::IDataStoreManager& dataStoreManager);

    // Sets the version of the terms that is sent with an answer while the backend hasn't told the category's own.
    void SetDefaultConsentVersionForCategory(std::string_view category, std::string version);

    // Makes the first merge, offline too. Before it nothing can be loaded or saved on a new device.
    engine::Task<> Initialise(ManualMerge manualMerge = {});
    bool Initialised() const { return m_isInitialised; }
    void Uninitialise();
    // Reads the backend's list again and merges; offline it does nothing.
    engine::Task<> Update(ManualMerge manualMerge = {});
    void Merge(const ManualMerge& manualMerge = {});
    void PerformMerge(const ConsentMergeOperation& operation);

    void Save(const std::string& category, ConsentType type, bool invokeOnSaved = true);
    // The answer of a category, after an Update.
    engine::Task<ConsentTypeDataStoreResponse> Load(std::string category);
    ConsentTypeDataStoreResponse LoadLocal(std::string_view category) const { return m_store.Load(category); }
    engine::OrderedMap<std::string, ConsentTypeDataStoreResponse> LoadAllLocal() const;

    engine::Task<GetRemoteConsentListResult> GetRemoteConsentList();
    // Fetches another player's answers, through a service base that has that player's session.
    engine::Task<GetRemoteConsentListResult> GetRemoteConsentList(ServiceBase& asPlayer, std::string playerId);
    // Sends an answer; true when the backend has taken it.
    engine::Task<bool> PutRemoteConsent(std::string category, bool isGiven, std::uint64_t time);

    // The pages of the terms; empty while the backend's list isn't there.
    std::string GetInformationLinkByCategory(std::string_view category) const { return GetLinkByCategoryAndRel(category, "information"); }
    std::string GetChangesLinkByCategory(std::string_view category) const { return GetLinkByCategoryAndRel(category, "changes"); }
    std::string GetLinkByCategoryAndRel(std::string_view category, std::string_view rel) const;

    // Asks the backend to remove all that it holds of the player. It has accepted when it answers 201.
    engine::Task<GDPRRemovalResponse> StartGDPRDeletionRequest(const std::string& removalToken, const std::string& externalId);

    // Leaves the device as a new one: the next player has answered nothing, and can answer at once.
    void Reset();
    engine::Task<> SwitchPlayer();
    // Takes over the answers of the player that the device has become.
    void SwitchPlayerWithRemoteState(const GetRemoteConsentListResult& remote);

    engine::Listeners<> OnInitialised, OnLoaded, OnGetRemoteConsentList, OnPutRemoteConsent;
    engine::Listeners<const std::string&, ConsentType> OnSaved;
    engine::Listeners<>& OnMerged() { return m_store.OnMerged; }
    // Raised when an answer on this device is another one now, for whatever reason.
    engine::Listeners<>& OnChanged() { return m_store.OnChanged; }

private:
    engine::Task<> Send(std::string category, ConsentType type, std::uint64_t time);
    std::string VersionToSend(const std::string& category) const;

    ServiceBase& m_service;
    const IOnlineAuthenticator& m_online;
    const framework::ITimeProvider& m_time;
    ConsentDataStore m_store;
    engine::OrderedMap<std::string, std::string> m_defaultConsentCategoryVersions;
    // locked while an answer is sent, so that none overtakes an earlier one of its category
    engine::OrderedMap<std::string, engine::TaskLock> m_sending;
    int m_answersSent = 0;
    bool m_isInitialised = false;
};

}  // namespace backend
