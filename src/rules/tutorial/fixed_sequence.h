#pragma once

#include <optional>
#include <string>

#include "engine/base/list.h"
#include "kit/foundation/account/base_data.h"

namespace tutorial {

// Outcomes that are settled beforehand, in place of chance, while a player learns the game. The account remembers how far the sequence has
// come.
template <class T>
class GameAccountFixedSequence {
public:
    GameAccountFixedSequence(foundation::IBufferedDataProvider& account, std::string key, engine::List<T> items)
        : m_gameAccount(account), m_key(std::move(key)), m_items(std::move(items)) {}

    // The next outcome; none when chance decides again.
    std::optional<T> TryGetNext() {
        const int index = m_gameAccount.Ints().GetValueOrDefault(m_key);
        if (index < 0 || index >= m_items.Count()) return std::nullopt;
        m_gameAccount.Ints().Set(m_key, index + 1);
        return m_items[static_cast<std::size_t>(index)];
    }
    void Reset() { m_gameAccount.Ints().TryRemove(m_key); }

private:
    foundation::IBufferedDataProvider& m_gameAccount;
    const std::string m_key;
    const engine::List<T> m_items;
};

}  // namespace tutorial
