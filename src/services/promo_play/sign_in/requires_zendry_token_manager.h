#pragma once

#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace promo_play {

class ZendryTokenManager;

// Lets whoever makes an object hand it the partner's tokens: for testers' pages.
class RequiresZendryTokenManager : public engine::Component {
public:
    // Hands the tokens over; nothing happens to an object without this component.
    static void SetTokenManager(engine::SceneObject& object, ZendryTokenManager& tokenManager);

    engine::Maybe<ZendryTokenManager> TokenManager() const { return m_tokenManager; }

private:
    engine::Maybe<ZendryTokenManager> m_tokenManager;
};

}  // namespace promo_play
