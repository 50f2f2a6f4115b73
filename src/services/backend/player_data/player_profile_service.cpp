/*
 * Keeps the player's profile in step between the device's store and the backend. MergeAsync
 * fetches the remote profile, lets the store compare the two, and either hands the result to the
 * caller's callback or has PerformMergeAsync delete, take over or send. Changes are stored as owed
 * before they are sent, and the mark goes only when the backend has accepted them. Requests made
 * offline return an offline response at once, without raising their events.
 */
#include "services/backend/player_data/player_profile_service.h"

#include "kit/framework/time/time_provider.h"
#include "services/backend/core/data_store.h"
#include "services/backend/core/service_base.h"

namespace backend {

using engine::Task;

namespace {

constexpr const char* k_putProfileContentType = "application/vnd.quorvel.player-profiles.profile.v1+json";

std::string ProfilePath(const std::string& playerId) { return "/player-profiles/profiles/" + playerId; }

// Passes 0 as the status, because no HTTP answer belongs to an error that arises here.
GetPlayerProfileResponse ProfileError(std::string message) {
    return BaseResponse::BuildErrorResponse<GetPlayerProfileResponse>(0, std::move(message));
}

}  // namespace

GMPlayerProfileService::GMPlayerProfileService(ServiceBase& service, const IOnlineAuthenticator& online,
                                               const framework::ITimeProvider& time, foundation::IDataStoreManager& dataStoreManager)
    : m_service(service), m_online(online), m_time(time), m_store(dataStoreManager) {
    service.Player().Bind(this, &GMPlayerProfileService::Uninitialise);
}

Task<GetPlayerProfileResponse> GMPlayerProfileService::GetRemoteAsync(ServiceBase& asPlayer, std::string playerId) {
    if (!m_online.AuthenticatedAndOnline()) co_return BaseResponse::Offline<GetPlayerProfileResponse>();
    auto route = asPlayer.Route(RouteKeys::GetPlayerProfile, MethodType::GET, ProfilePath(playerId));
    route.AddAcceptHeaders({GetPlayerProfileResponse::k_acceptHeader}).AddExpectedErrors({404, 408});
    const auto response = co_await asPlayer.PerformManagedRoute<GetPlayerProfileResponse>(route.Build());
    // Listeners get the 404 separately, so they can tell a player without a profile from a failed
    // request.
    OnGet(response.WasError, response.StatusCode == 404);
    co_return response;
}

Task<PutPlayerProfileResponse> GMPlayerProfileService::PutRemoteAsync(engine::Value profile) {
    if (!m_online.AuthenticatedAndOnline()) co_return BaseResponse::Offline<PutPlayerProfileResponse>();
    auto route = m_service.Route(RouteKeys::PutPlayerProfile, MethodType::PUT, ProfilePath(m_online.Id()));
    route.WithOutboundContentType(k_putProfileContentType).WithBody(engine::WriteJson(engine::Value::Object{{"data", profile}}));
    auto response = co_await m_service.PerformManagedRoute<PutPlayerProfileResponse>(route.Build());
    OnPut(response.WasError);
    // The time of the Date header takes precedence; the body's updatedAt remains if no time can be
    // read from it.
    response.updatedAt = ParseEpochSeconds(response.Headers.Find("Date").value_or("")).value_or(response.updatedAt);
    co_return response;
}

Task<DeletePlayerProfileResponse> GMPlayerProfileService::DeleteRemoteAsync() {
    if (!m_online.AuthenticatedAndOnline()) co_return BaseResponse::Offline<DeletePlayerProfileResponse>();
    const auto route = m_service.Route(RouteKeys::DeletePlayerProfile, MethodType::DELETE, ProfilePath(m_online.Id()));
    const auto response = co_await m_service.PerformManagedRoute<DeletePlayerProfileResponse>(route.Build());
    OnDeleteRemote();
    co_return response;
}

Task<GetPlayerProfileResponse> GMPlayerProfileService::InitialiseAsync(ManualMerge manualMerge) {
    if (m_isInitialised) co_return ProfileError("Player Profile service already initialised");
    // Read before the merge, which may delete the store's copy and the request with it.
    const bool wasDeleteOwed = m_store.DeleteRequested();
    const ProfileMergeOperation operation = co_await MergeAsync(manualMerge);
    OnInit();
    // Set after the merge, because carrying out an owed deletion clears it.
    m_isInitialised = true;

    const bool hasLocal = !m_store.GetData().IsNull();
    // If the device's profile has won, the backend's answer still holds the old one.
    if (!operation.remote.IsNullData() && !wasDeleteOwed && !operation.RemoteOutdated) {
        co_return hasLocal ? operation.remote : ProfileError("Missing local player profile data");
    }
    co_return hasLocal ? LocalResponse() : ProfileError("Unknown error");
}

Task<ProfileMergeOperation> GMPlayerProfileService::MergeAsync(ManualMerge manualMerge) {
    const GetPlayerProfileResponse remote = co_await GetRemoteAsync();
    const ProfileMergeOperation operation = m_store.GetMergeOperation(remote, !m_online.AuthenticatedAndOnline());
    if (manualMerge && operation.AskPlayer) {
        manualMerge(operation);
    } else {
        co_await PerformMergeAsync(operation);
    }
    co_return operation;
}

Task<> GMPlayerProfileService::PerformMergeAsync(ProfileMergeOperation operation) {
    if (operation.DeleteRequested) {
        co_await TryDeleteRemoteAsync();
    } else if (operation.LocalOutdated) {
        // Null remote data leaves the device's copy alone, so a failed fetch can't wipe it.
        if (!operation.remote.IsNullData()) m_store.Save(operation.remote.data, false, operation.remote.updated_at);
    } else if (operation.RemoteOutdated) {
        const PutPlayerProfileResponse answer = co_await PutRemoteAsync(operation.local);
        // After a failed PUT nothing is saved, so the copy stays owed and a later merge tries
        // again.
        if (!answer.WasError) m_store.Save(operation.local, false, answer.updatedAt);
    }
}

// An owed change is merged first, and the profile is fetched afresh because that merge may have
// altered it. If the change is still owed, or the fetch fails, the device's copy is returned
// instead.
Task<GetPlayerProfileResponse> GMPlayerProfileService::TryLoadRemoteAsync(ManualMerge manualMerge) {
    if (m_online.AuthenticatedAndOnline() && m_store.GetIsSavedWhileOffline()) co_await MergeAsync(manualMerge);
    const GetPlayerProfileResponse remote = co_await GetRemoteAsync();
    const bool isRemoteCurrent = !remote.WasError && !m_store.GetIsSavedWhileOffline();
    if (isRemoteCurrent) m_store.SetUpdatedAt(remote.updated_at);
    OnLoad();
    co_return isRemoteCurrent ? remote : LocalResponse();
}

Task<bool> GMPlayerProfileService::TrySaveRemoteAsync(engine::Value profile) {
    NoteChange(profile);
    const PutPlayerProfileResponse answer = co_await PutRemoteAsync(profile);
    // if the profile was changed while this one was sent, the new one stays owed
    const bool isLatest = profile == m_store.GetData();
    // NoteChange skips a profile equal to the stored one, which may not be marked as owed. After a
    // failure it has to be marked here.
    if (isLatest && answer.WasError) SaveAsOwed(profile);
    if (isLatest && !answer.WasError) m_store.Save(profile, false, answer.updatedAt);
    OnSave();
    co_return !answer.WasError;
}

// On failure the request is kept in the store, and the next merge online finds it before looking
// at anything else. The service counts as uninitialised either way.
Task<> GMPlayerProfileService::TryDeleteRemoteAsync() {
    if ((co_await DeleteRemoteAsync()).WasError) {
        m_store.RequestDeletion();
    } else {
        m_store.Delete();
    }
    m_isInitialised = false;
    OnDelete();
}

engine::Value GMPlayerProfileService::GetData() {
    OnLoad();
    return m_store.GetData();
}

void GMPlayerProfileService::Reset() {
    m_isInitialised = false;
    m_store.Delete();
}

void GMPlayerProfileService::UseLocalStateWithRemotePlayer(const engine::Value& localProfile) {
    // Saved without NoteChange's comparison: even an unchanged profile is owed to the backend now.
    // The send isn't awaited, so this mark is what lets a later merge repeat it.
    SaveAsOwed(localProfile);
    TrySaveRemoteAsync(localProfile);
}

// Fills in data alone; updated_at stays 0 and the bans and name changes stay unset.
GetPlayerProfileResponse GMPlayerProfileService::LocalResponse() const {
    GetPlayerProfileResponse response;
    response.data = m_store.GetData();
    return response;
}

void GMPlayerProfileService::NoteChange(const engine::Value& profile) {
    if (profile != m_store.GetData()) SaveAsOwed(profile);
}

// Stamps the copy with the client's time in seconds, which GetMergeOperation later compares with
// the backend's updated_at.
void GMPlayerProfileService::SaveAsOwed(const engine::Value& profile) {
    m_store.Save(profile, true, static_cast<std::uint64_t>(m_time.UtcNow().ToUnixSeconds()));
}

}  // namespace backend
