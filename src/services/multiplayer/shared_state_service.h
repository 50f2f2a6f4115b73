#pragma once

#include <fmt/format.h>
#include <fmt/ranges.h>

#include "kit/foundation/json.h"
#include "kit/foundation/service_manager.h"
#include "services/backend/transport/http_response.h"
#include "services/multiplayer/gm_shared_state_service.h"
#include "services/multiplayer/shared_state_cache.h"

namespace backend {
class PlayerLife;
}

namespace multiplayer {

struct SharedStateCreateResult {
    bool Success = false;
    std::string Id;
};

template <class T>
struct SharedStateListEntry {
    std::string Id;
    std::optional<T> SharedState;  // none when the state's writer left it empty, or when it can't be read as a T
    engine::List<std::string> PlayerIds;
    engine::DateTime CreatedAt, UpdatedAt;

    std::string ToString() const {
        return fmt::format("{{Id = {}, SharedState = {}, PlayerIds = [{}], CreatedAt = {}, UpdatedAt = {}}}", Id,
                           SharedState ? SharedState->ToString() : "", fmt::join(PlayerIds, ","), CreatedAt.ToText(), UpdatedAt.ToText());
    }
    bool operator==(const SharedStateListEntry&) const = default;
};

template <class T>
struct SharedStateGetListResult {
    bool Success = false;
    bool IsRefused = false;  // the backend would refuse another attempt as well, say because the channel's player is gone
    engine::List<std::shared_ptr<SharedStateListEntry<T>>> SharedStateListEntries;  // shared with the cache

    bool operator==(const SharedStateGetListResult& other) const {
        const auto same = [](const auto& a, const auto& b) { return *a == *b; };
        return Success == other.Success && IsRefused == other.IsRefused &&
               std::ranges::equal(SharedStateListEntries, other.SharedStateListEntries, same);
    }
};

// Shared states as records of the caller's type. It reads all pages of a channel, and for a while answers one player from memory.
class SharedStateService : public engine::Living, public foundation::IService {
public:
    static constexpr int k_defaultPageLimit = 25;

    SharedStateService(IGMSharedStateService& service, const framework::ITimeProvider& timeProvider, backend::PlayerLife& player,
                       int gmPageLimit = k_defaultPageLimit);

    template <class T>
    engine::Task<SharedStateCreateResult> TryCreate(std::string channel, engine::List<std::string> playerIds, T data) {
        const auto response = co_await m_service.CreateSharedState(channel, std::move(playerIds), AsValue(data));
        if (!response || response->WasError || !response->data) co_return SharedStateCreateResult{};
        m_liveCache.AddData(channel, response->data->id, BuildListEntry<T>(*response->data));
        co_return SharedStateCreateResult{true, response->data->id};
    }

    // Reads a channel: from the cache until that expires, unless `forceGmFetch` is set. A cached channel without entries is no
    // success.
    template <class T>
    engine::Task<SharedStateGetListResult<T>> TryGetList(std::string channel, bool forceGmFetch, bool getDeletedStates) {
        SharedStateCache& cache = GetCache(getDeletedStates);
        SharedStateGetListResult<T> result;
        if (!forceGmFetch && !cache.ChannelExpired(channel)) {
            result.SharedStateListEntries = cache.GetChannelData<SharedStateListEntry<T>>(channel);
            result.Success = !result.SharedStateListEntries.empty();
            co_return result;
        }
        cache.ClearChannel(channel);
        const auto response = co_await GetAndBuildSharedStateList(channel, getDeletedStates);
        result.Success = response && !response->WasError;
        result.IsRefused = response && backend::IsRefusal(response->StatusCode) && response->StatusCode != k_noSession;
        if (!result.Success) co_return result;
        for (const SharedStateResponseData& state : response->data) {
            result.SharedStateListEntries.Add(BuildListEntry<T>(state));
            cache.AddData(channel, state.id, result.SharedStateListEntries.back());
        }
        cache.UpdateChannelExpiry(channel, m_cacheExpirySeconds);
        co_return result;
    }

    // Changes a state, but only one that has been listed or created in this run.
    template <class T>
    engine::Task<bool> TryUpdate(std::string stateId, T data) {
        if (!m_liveCache.StateIdCached(stateId)) co_return false;
        const auto response = co_await m_service.UpdateSharedState(stateId, AsValue(data));
        if (!response || response->WasError) co_return false;
        m_liveCache.UpdateData(stateId, BuildListEntry<T>(response->data.value_or(SharedStateResponseData{.id = stateId})));
        co_return true;
    }

    engine::Task<bool> TryDelete(std::string stateId);

    // Sets for how long the answers of later reads are served from memory.
    void SetCacheExpirySeconds(int expirySeconds) { m_cacheExpirySeconds = expirySeconds; }
    int CacheExpirySeconds() const { return m_cacheExpirySeconds; }
    int PageLimit() const { return m_getListPageLimit; }
    SharedStateCache& GetCache(bool deleted) { return deleted ? m_deletedCache : m_liveCache; }

private:
    // the status for a missing session; it is no refusal of the channel, as the next session may be allowed to read it
    static constexpr int k_noSession = 401;

    void ForgetPlayer();
    // Reads all pages of a channel and returns them as one, with each state once. When a page fails, returns that page's answer.
    engine::Task<std::optional<SharedStateListResponse>> GetAndBuildSharedStateList(std::string channel, bool getDeletedStates);

    template <class T>
    static engine::Value AsValue(const T& data) {
        return engine::ParseJson(foundation::Json::Serialize(data));
    }

    template <class T>
    static std::optional<T> TryReadRecord(const engine::Value& record) {
        try {
            return foundation::Json::Deserialize<std::optional<T>>(record);
        } catch (const engine::DataError&) {
            return std::nullopt;
        }
    }

    template <class T>
    static std::shared_ptr<SharedStateListEntry<T>> BuildListEntry(const SharedStateResponseData& state) {
        return std::make_shared<SharedStateListEntry<T>>(
            SharedStateListEntry<T>{state.id, TryReadRecord<T>(state.attributes.sharedStateData), state.relationships.GetPlayerIds(),
                                    state.meta.createdAt, state.meta.updatedAt});
    }

    IGMSharedStateService& m_service;
    SharedStateCache m_liveCache, m_deletedCache;
    int m_cacheExpirySeconds = 60;
    const int m_getListPageLimit;
};

}  // namespace multiplayer
