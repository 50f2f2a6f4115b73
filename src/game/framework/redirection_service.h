#pragma once

#include <optional>
#include <utility>

#include "kit/framework/services/service.h"

namespace framework {

enum class RedirectionTypes { None, PromoPlay };

// Where the player wanted to go when the app was left for a sign-in. The board takes them there, once.
class RedirectionService : public IService {
public:
    void SetRedirection(RedirectionTypes type) { m_pendingRedirectionType = type; }
    RedirectionTypes PeekRedirection() const { return m_pendingRedirectionType; }
    std::optional<RedirectionTypes> TryConsumeRedirection() {
        const RedirectionTypes type = std::exchange(m_pendingRedirectionType, RedirectionTypes::None);
        return type == RedirectionTypes::None ? std::nullopt : std::optional(type);
    }

private:
    RedirectionTypes m_pendingRedirectionType = RedirectionTypes::None;
};

}  // namespace framework
