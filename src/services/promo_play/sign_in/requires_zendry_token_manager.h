#pragma once

#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace promo_play {

class ZendryTokenManager;

// Marks an object that needs the partner's sign-in tokens, so that whoever makes the object can hand them over. For testers' pages.
class RequiresZendryTokenManager : public engine::Component {
public:
    // Hands the tokens over; nothing happens to an object without this component.
    static void SetTokenManager(engine::SceneObject& object, ZendryTokenManager& tokenManager);

    engine::Maybe<ZendryTokenManager> TokenManager() const { return m_tokenManager; }

private:
    engine::Maybe<ZendryTokenManager> m_tokenManager;
};

}  // namespace promo_play
