#include "services/backend/player_data/player_state_service.h"

#include "engine/data/fields.h"
#include "kit/foundation/debug.h"
#include "kit/framework/time/time_provider.h"
#include "services/backend/core/data_store.h"
#include "services/backend/core/service_base.h"

namespace backend {

using engine::Task;
using engine::Value;

namespace {

const auto s_stateDebug = foundation::DebugManager::GetDebug<GMPlayerStateService>();

struct PlayerStatePutModel {
    Value data;

    void Describe(engine::Fields& f) { f("data", data); }
};

std::string PlayerStatePath(const std::string& playerId) { return "/player-state/" + playerId; }

}  // namespace

GMPlayerStateService::GMPlayerStateService(ServiceBase& service, const IOnlineAuthenticator& online, const framework::ITimeProvider& time,
                                           foundation::DataStoreManager& dataStoreManager)
    : m_service(service), m_responses(service.DataStore()), m_online(online), m_time(time), m_store(dataStoreManager) {
    service.Player().Bind(this, &GMPlayerStateService::Uninitialise);
}

std::uint64_t GMPlayerStateService::Now() const { return static_cast<std::uint64_t>(m_time.UtcNow().ToUnixSeconds()); }

void GMPlayerStateService::RegisterDataProvider(IPlayerStateProvider& provider) {
    m_providers.Set(provider.Name(), &provider);
    if (m_isInitialised) provider.Initialise();
}

void GMPlayerStateService::PatchInternalData(PlayerState& state) {
    for (const auto& [name, provider] : m_providers) state.internalData.Set(name, provider->GetStateData());
}

void GMPlayerStateService::LoadInternalData(const PlayerState& state) {
    for (const auto& [name, provider] : m_providers) {
        provider->Clear();
        if (const Value* data = state.internalData.Find(name)) provider->LoadStateData(data->IsObject() ? *data : Value());
    }
}

Task<std::shared_ptr<PlayerState>> GMPlayerStateService::Initialise(PlayerStateFactory create, PlayerStateLoadOptions options) {
    for (const auto& [name, provider] : m_providers) provider->Initialise();
    if (co_await InitialiseOld(create, options)) co_return nullptr;
    const std::shared_ptr<PlayerState> state = m_store.Exists() ? GetLocalPlayerState(create) : create();
    LoadInternalData(*state);
    co_return state;
}

Task<bool> GMPlayerStateService::InitialiseOld(PlayerStateFactory create, PlayerStateLoadOptions options) {
    if (m_isInitialised) co_return false;
    bool isLeftToCaller = false;
    if (!IsOffline(options.forceOffline)) {
        const GetRemotePlayerStateResult remote = co_await GetRemote(m_service, m_online.Id());
        if (!remote.WasNon404Error()) {
            Remember(remote);
            isLeftToCaller = co_await Merge(create, options);
        }
    }
    OnInit();
    m_isInitialised = true;
    co_return isLeftToCaller;
}

void GMPlayerStateService::Uninitialise() {
    m_isInitialised = m_holdsUntagged = false;
    m_responses.PlayerStateEtag.clear();
    m_responses.PlayerState = nullptr;
}

LocalStateResult GMPlayerStateService::LoadLocal(PlayerState& state) {
    const LocalStateResult result = m_store.Load(state);
    OnLoad();
    if (result == LocalStateResult::Loaded || result == LocalStateResult::LoadedInPart) LoadInternalData(state);
    return result;
}

std::shared_ptr<PlayerState> GMPlayerStateService::GetLocalPlayerState(PlayerStateFactory create) {
    if (!m_store.Exists()) return nullptr;
    auto state = TryReadPlayerState(create, m_store.GetData());
    if (!state) throw engine::DataError("The player state on this device can't be read");
    return state;
}

void GMPlayerStateService::SaveLocal(PlayerState& state) {
    PatchInternalData(state);
    SaveStateToDataStore(state.Write(), true, Now());
    OnSave();
}

void GMPlayerStateService::SaveStateToDataStore(const Value& state, bool isOffline, std::uint64_t time) {
    m_store.Save({isOffline, engine::WriteJson(state), m_responses.PlayerStateEtag, time});
    m_responses.PlayerStateEtag = m_store.Get().Etag;
    m_responses.PlayerStateUpdatedAt = time;
}

// The tag of the version that this device's next save follows. Early in a run it is known from the device's copy only.
std::string GMPlayerStateService::FollowedETag() { return GetRemoteETag().empty() ? GetLocalETag() : GetRemoteETag(); }

Task<PutPlayerStateResult> GMPlayerStateService::SaveRemote(std::shared_ptr<PlayerState> state) {
    if (IsOffline(false)) co_return PutPlayerStateResult::Failure;
    const bool foundNothing = m_responses.PlayerState && m_responses.PlayerState->data.IsNull();
    PutPlayerStateResult result = co_await PutRemote(state->Write(), FollowedETag());
    // The backend has answered with 404. That could have come from a gateway, so the save first names the version that the device
    // knows. Only when that doesn't exist either is the state saved as a new one.
    if (result == PutPlayerStateResult::Failure_Etag_Mismatch && foundNothing) {
        result = co_await Put(state->Write(), {{"If-None-Match", "*"}});
    }
    if (result == PutPlayerStateResult::Succuss) OnSave();
    co_return result;
}

Task<bool> GMPlayerStateService::SaveOld(std::shared_ptr<PlayerState> state, bool forceOffline, bool saveOfflineIfEtagFails) {
    const Value data = state->Write();
    if (IsOffline(forceOffline)) {
        SaveStateToDataStore(data, true, Now());
    } else {
        const bool isSent = co_await PutRemote(data, FollowedETag()) == PutPlayerStateResult::Succuss;
        if (!isSent && !saveOfflineIfEtagFails) co_return false;
        SaveStateToDataStore(data, !isSent, m_responses.PlayerStateUpdatedAt);
    }
    OnSave();
    co_return true;
}

Task<PutPlayerStateResult> GMPlayerStateService::PutRemote(Value state, std::string tag) {
    HttpHeaders condition;
    const bool replacesUntagged = std::exchange(m_holdsUntagged, false);
    if (!tag.empty()) {
        condition.Set("If-Match", engine::WriteJson(tag));
    } else if (!replacesUntagged) {
        condition.Set("If-None-Match", "*");
    }
    return Put(std::move(state), std::move(condition));
}

Task<PutPlayerStateResult> GMPlayerStateService::ReplaceRemote(Value state) { return Put(std::move(state), {}); }

Task<PutPlayerStateResult> GMPlayerStateService::Put(Value state, HttpHeaders condition) {
    constexpr const char* k_type = PlayerStateGetModel::k_contentType;
    m_service.Routes().Add(RouteKeys::PutPlayerState, MethodType::PUT, PlayerStatePath(m_online.Id()), AuthType::SessionAuth, {k_type});

    const ResponseLinks answer =
        co_await m_service.PerformManagedRoute(RouteKeys::PutPlayerState, k_type, PlayerStatePutModel{state}, condition);
    // The new version's tag and time stand in the headers, whatever media type a server gives to an answer without a body.
    const bool isNamed = !answer.WasError && EntityTagOf(answer.Headers);
    if (isNamed) m_responses.HandleResponse(k_type, nullptr, answer.Headers);
    const bool isSaved = isNamed || (!answer.WasError && co_await HasArrived(state));
    if (isSaved) m_savedETag = GetRemoteETag();
    OnPut(!isSaved);
    if (isSaved) co_return PutPlayerStateResult::Succuss;
    if (answer.StatusCode == 412) co_return PutPlayerStateResult::Failure_Etag_Mismatch;
    s_stateDebug.Error(answer.WasError ? answer.ErrorMessage : "The backend doesn't have the state that it was said to have taken");
    co_return PutPlayerStateResult::Failure;
}

Task<bool> GMPlayerStateService::HasArrived(Value state) {
    const GetRemotePlayerStateResult remote = co_await GetRemote(m_service, m_online.Id());
    if (remote.wasError || engine::WriteJson(remote.data) != engine::WriteJson(state)) co_return false;
    Remember(remote);
    co_return true;
}

Task<GetRemotePlayerStateResult> GMPlayerStateService::GetRemote(ServiceBase& asPlayer, std::string playerId) {
    auto builder = asPlayer.Route(RouteKeys::GetPlayerState, MethodType::GET, PlayerStatePath(playerId));
    builder.AddAcceptHeaders({PlayerStateGetModel::k_contentType}).WithOutboundContentType(PlayerStateGetModel::k_contentType);
    const RouteDefinition route = builder.AddExpectedErrors({404}).Build();
    const PlayerStateGetModel answer = co_await asPlayer.PerformManagedRoute<PlayerStateGetModel>(route);
    OnGet(answer.WasError, route.ExpectsError(answer.StatusCode));

    GetRemotePlayerStateResult result;
    result.data = answer.data;
    result.updatedAt = answer.last_modified;
    result.etag = EntityTagOf(answer.Headers).value_or("");
    result.wasError = answer.WasError;
    result.statusCode = answer.StatusCode;
    co_return result;
}

Task<GetRemotePlayerStateResult> GMPlayerStateService::GetRemote() {
    const GetRemotePlayerStateResult remote = co_await GetRemote(m_service, m_online.Id());
    if (!remote.WasNon404Error()) Remember(remote);
    co_return remote;
}

// Keeps the backend's answer. Whoever compares it with the device's copy must do so without waiting in between: a save at that
// moment would use this answer's tag.
void GMPlayerStateService::Remember(const GetRemotePlayerStateResult& remote) {
    m_responses.PlayerState = std::make_shared<PlayerStateGetModel>();
    m_responses.PlayerState->data = remote.data;
    m_responses.PlayerState->last_modified = remote.updatedAt;
    m_responses.PlayerStateEtag = remote.etag;
    m_holdsUntagged = !remote.wasError && remote.etag.empty();
    m_responses.PlayerStateUpdatedAt = ParseEpochSeconds(remote.updatedAt).value_or(0);
    // the backend holds no version on which the device's copy could be based
    if (m_holdsUntagged && remote.IsNullData()) m_store.SetETag("");
}

Task<std::optional<PlayerStateMergeOperation>> GMPlayerStateService::Compare(PlayerStateFactory create) {
    if (IsOffline(false)) co_return std::nullopt;
    const GetRemotePlayerStateResult remote = co_await GetRemote(m_service, m_online.Id());
    if (remote.WasNon404Error()) co_return std::nullopt;
    Remember(remote);
    const PlayerStateMergeOperation operation = m_store.Merge(create, m_responses);
    // Until one of the two copies is chosen, the device's saves go on naming its old version. If the backend's copy can't be read,
    // there is nothing to choose.
    if (operation.remote) m_responses.PlayerStateEtag = GetLocalETag();
    co_return operation;
}

Task<LoadedPlayerState> GMPlayerStateService::Load(PlayerStateFactory create, PlayerStateLoadOptions options) {
    const LoadedPlayerState loaded = co_await LoadOld(create, options);
    if (loaded.state) LoadInternalData(*loaded.state);
    co_return loaded;
}

Task<LoadedPlayerState> GMPlayerStateService::LoadOld(PlayerStateFactory create, PlayerStateLoadOptions options) {
    bool hasBackendAnswered = false;
    if (!IsOffline(options.forceOffline)) {
        const GetRemotePlayerStateResult remote = co_await GetRemote(m_service, m_online.Id());
        hasBackendAnswered = !remote.WasNon404Error();
        if (hasBackendAnswered) Remember(remote);
        if (hasBackendAnswered && m_store.Get().SavedWhileOffline) {
            if (co_await Merge(create, options)) co_return LoadedPlayerState{nullptr, true};
        } else if (TryReadPlayerState(create, remote.data)) {
            PerformMergeToLocal();
        }
    }
    OnLoad();
    co_return LoadedPlayerState{GetLocalPlayerState(create), hasBackendAnswered};
}

Task<std::optional<std::string>> GMPlayerStateService::Load() {
    const GetRemotePlayerStateResult remote = co_await GetRemote();
    if (!remote.wasError) SetLocalETag(remote.etag);
    OnLoad();
    if (remote.IsNullData()) co_return std::nullopt;
    co_return engine::WriteJson(remote.data);
}

Task<bool> GMPlayerStateService::Merge(PlayerStateFactory create, PlayerStateLoadOptions options) {
    const PlayerStateMergeOperation operation = m_store.Merge(create, m_responses);
    if (!operation.remoteData.IsNull() && !operation.remote) co_return false;

    if (options.manualMerge && operation.askPlayer) {
        // Until the player has chosen, the device's saves go on naming its old version, so that the backend refuses them.
        m_responses.PlayerStateEtag = GetLocalETag();
        options.manualMerge(operation);
        co_return true;
    }
    co_await PerformMerge(operation);
    co_return false;
}

Task<bool> GMPlayerStateService::PerformMerge(PlayerStateMergeOperation operation) {
    if (operation.localOutdated) {
        if (!operation.remote) co_return false;
        MergeToLocal(operation.remoteData, operation.remoteEtag, operation.remoteTime);
        LoadInternalData(*operation.remote);
    }
    if (operation.remoteOutdated) {
        if (!operation.local) co_return false;
        if (!operation.localOutdated) LoadInternalData(*operation.local);
        const Value data = operation.localOutdated ? operation.remoteData : operation.local->Write();
        const std::string onDevice = m_store.Get().Data;
        // The save replaces only the version that was compared. If a third device has saved since, it fails, and the new version
        // has to be compared first.
        if (co_await PutRemote(data, operation.remoteEtag) != PutPlayerStateResult::Succuss) co_return false;
        // If the game was saved on this device while the merged state was sent, that save is the later one and stays.
        if (m_store.Get().Data != onDevice) {
            SetLocalETag(GetRemoteETag());
        } else {
            SaveStateToDataStore(data, false, m_responses.PlayerStateUpdatedAt);
        }
    }
    co_return true;
}

void GMPlayerStateService::PerformMergeToLocal() {
    if (!m_responses.PlayerState || m_responses.PlayerState->data.IsNull()) return;
    MergeToLocal(m_responses.PlayerState->data, m_responses.PlayerStateEtag, m_responses.PlayerStateUpdatedAt);
}

void GMPlayerStateService::MergeToLocal(const Value& data, std::string tag, std::uint64_t time) {
    // The tag is stored in the same write as the data, so that the two always belong together.
    const PlayerStateData former = m_store.Get();
    m_responses.PlayerStateEtag = tag;
    try {
        SaveStateToDataStore(data, false, time);
    } catch (...) {
        // The device couldn't store the other game. The present one goes on and keeps its own tag; with the new tag its next save
        // would replace the other game at the backend.
        m_responses.PlayerStateEtag = former.Etag;
        m_store.Write(former);
        throw;
    }
    SetLocalETag(std::move(tag));
    OnReplaced();
}

std::string GMPlayerStateService::GetRemoteETag() const { return m_responses.PlayerStateEtag; }

std::uint64_t GMPlayerStateService::GetRemoteUpdatedAt() const { return m_responses.PlayerStateUpdatedAt; }

void GMPlayerStateService::SetLocalETag(std::string tag) {
    m_responses.PlayerStateEtag = tag;
    m_store.SetETag(std::move(tag));
}

void GMPlayerStateService::SetLocalUpdatedAt(std::uint64_t time) {
    m_responses.PlayerStateUpdatedAt = time;
    m_store.SetUpdatedAt(time);
}

void GMPlayerStateService::Reset() {
    Uninitialise();
    m_store.Delete();
    LoadInternalData(PlayerState());
}

void GMPlayerStateService::SwitchPlayerWithRemoteState(const GetRemotePlayerStateResult& remote) {
    if (remote.IsNullData()) return Reset();
    MergeToLocal(remote.data, remote.etag, ParseEpochSeconds(remote.updatedAt).value_or(0));
}

// Sends this device's state in place of the other player's version with that tag. If the request fails, the next save names the
// same tag, so the player needn't choose again.
Task<PutPlayerStateResult> GMPlayerStateService::UseLocalStateWithRemotePlayer(Value localState, std::string replacedTag) {
    SetLocalETag(std::move(replacedTag));
    return ReplaceRemote(std::move(localState));
}

}  // namespace backend
