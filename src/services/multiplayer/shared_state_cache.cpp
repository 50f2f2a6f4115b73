/*
 * Keeps entries in two maps that have to stay in step: one from channel to its typed, ordered
 * entries, the other from state id to channel. Adding a state writes both and deleting removes
 * from both, so a change that is given only a state id can find its channel first. Expiry times
 * sit in a third map, which reads consult separately from the entries.
 */
#include "services/multiplayer/shared_state_cache.h"

#include "kit/framework/time/pause.h"
#include "kit/framework/time/time_provider.h"

namespace multiplayer {

bool SharedStateCache::ChannelExpired(const std::string& channel) const {
    const Expiry* const expiry = m_channelExpiry.Find(channel);
    // A channel without a recorded expiry counts as expired, so one that was never read gets
    // fetched.
    return !expiry || framework::IsPauseOver(m_timeProvider.UtcNow(), expiry->end, expiry->length);
}

void SharedStateCache::UpdateChannelExpiry(const std::string& channel, int expirySeconds) {
    const auto length = engine::TimeSpan::Seconds(expirySeconds);
    m_channelExpiry.Set(channel, {m_timeProvider.UtcNow() + length, length});
}

void SharedStateCache::ExpireChannel(const std::string& channel) {
    if (Expiry* const expiry = m_channelExpiry.Find(channel)) *expiry = {};
}

bool SharedStateCache::Holds(const std::string& channel, const std::type_info& type) const {
    const Channel* const found = m_channels.Find(channel);
    return found && *found->type == type;
}

bool SharedStateCache::Add(const std::string& channelId, const std::string& stateId, const std::type_info& type,
                           std::shared_ptr<void> data) {
    // Does nothing for a known channel, whose first type stays. The check on the next line then
    // refuses entries of another type, and also a state id that is already mapped to some channel.
    m_channels.TryAdd(channelId, {&type, {}});
    if (!Holds(channelId, type) || !m_stateIdChannelMap.TryAdd(stateId, channelId)) return false;
    m_channels.At(channelId).entries.Set(stateId, std::move(data));
    ExpireChannel(channelId);
    return true;
}

bool SharedStateCache::Replace(const std::string& stateId, const std::type_info& type, std::shared_ptr<void> data) {
    const auto channel = TryGetChannelForStateId(stateId);
    if (!channel || !Holds(*channel, type)) return false;
    m_channels.At(*channel).entries.Set(stateId, std::move(data));
    ExpireChannel(*channel);
    return true;
}

bool SharedStateCache::DeleteData(const std::string& stateId) {
    const auto channel = TryGetChannelForStateId(stateId);
    if (!channel) return false;
    m_channels.At(*channel).entries.Remove(stateId);
    m_stateIdChannelMap.Remove(stateId);
    ExpireChannel(*channel);
    return true;
}

bool SharedStateCache::ClearChannel(const std::string& channelId) {
    Channel* const channel = m_channels.Find(channelId);
    if (!channel) return false;
    // The ids go along with the entries, or a later Add of the same state would be refused as a
    // duplicate. The channel itself stays, and with it its type.
    m_stateIdChannelMap.RemoveIf([&](const auto& entry) { return entry.second == channelId; });
    channel->entries.Clear();
    ExpireChannel(channelId);
    return true;
}

void SharedStateCache::Clear() {
    m_channels.Clear();
    m_stateIdChannelMap.Clear();
    m_channelExpiry.Clear();
}

std::optional<std::string> SharedStateCache::TryGetChannelForStateId(const std::string& stateId) const {
    const std::string* const channel = m_stateIdChannelMap.Find(stateId);
    return channel ? std::optional(*channel) : std::nullopt;
}

}  // namespace multiplayer
