#pragma once

#include <memory>
#include <optional>
#include <string>
#include <typeinfo>

#include "engine/base/date_time.h"
#include "engine/base/list.h"
#include "engine/base/ordered.h"

namespace framework {
class ITimeProvider;
}

namespace multiplayer {

// What has been read of each channel, and for how long it can be trusted. A channel keeps the type of entry that it was first used
// with. Entries are shared with whoever gets them, and every change expires their channel. The functions that change entries return
// false when nothing has changed.
class SharedStateCache {
public:
    explicit SharedStateCache(const framework::ITimeProvider& timeProvider) : m_timeProvider(timeProvider) {}

    bool ChannelExpired(const std::string& channel) const;
    void UpdateChannelExpiry(const std::string& channel, int expirySeconds);
    void ExpireChannel(const std::string& channel);

    template <class E>
    bool AddData(const std::string& channelId, const std::string& stateId, std::shared_ptr<E> data) {
        return Add(channelId, stateId, typeid(E), std::move(data));
    }
    template <class E>
    std::shared_ptr<E> GetData(const std::string& stateId) const {
        const auto channel = TryGetChannelForStateId(stateId);
        if (!channel || !Holds(*channel, typeid(E))) return {};
        return std::static_pointer_cast<E>(m_channels.At(*channel).entries.At(stateId));
    }
    // The entries in the order in which they were added; empty for a channel of another type.
    template <class E>
    engine::List<std::shared_ptr<E>> GetChannelData(const std::string& channel) const {
        engine::List<std::shared_ptr<E>> found;
        if (!Holds(channel, typeid(E))) return found;
        for (const auto& [id, entry] : m_channels.At(channel).entries) found.Add(std::static_pointer_cast<E>(entry));
        return found;
    }
    // Whether the channel has been used with entries of another type.
    template <class E>
    bool RefusesData(const std::string& channel) const {
        return m_channels.Contains(channel) && !Holds(channel, typeid(E));
    }
    template <class E>
    bool UpdateData(const std::string& stateId, std::shared_ptr<E> data) {
        return Replace(stateId, typeid(E), std::move(data));
    }
    bool DeleteData(const std::string& stateId);
    bool ClearChannel(const std::string& channelId);
    void Clear();

    std::optional<std::string> TryGetChannelForStateId(const std::string& stateId) const;
    bool StateIdCached(const std::string& stateId) const { return m_stateIdChannelMap.Contains(stateId); }

private:
    struct Expiry {
        engine::DateTime end;
        engine::TimeSpan length;
    };
    struct Channel {
        const std::type_info* type = nullptr;
        engine::OrderedMap<std::string, std::shared_ptr<void>> entries;
    };

    bool Holds(const std::string& channel, const std::type_info& type) const;
    bool Add(const std::string& channelId, const std::string& stateId, const std::type_info& type, std::shared_ptr<void> data);
    bool Replace(const std::string& stateId, const std::type_info& type, std::shared_ptr<void> data);

    const framework::ITimeProvider& m_timeProvider;
    engine::OrderedMap<std::string, Channel> m_channels;
    engine::OrderedMap<std::string, std::string> m_stateIdChannelMap;
    engine::OrderedMap<std::string, Expiry> m_channelExpiry;
};

}  // namespace multiplayer
