/*
 * Hands a token manager to the component of a scene object that needs it; an object without that
 * component is left unchanged.
 */
#include "services/promo_play/sign_in/requires_zendry_token_manager.h"

#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"

namespace promo_play {

static const engine::Registered<RequiresZendryTokenManager> s_requiresTokenManager;

void RequiresZendryTokenManager::SetTokenManager(engine::SceneObject& object, ZendryTokenManager& tokenManager) {
    if (const auto component = object.Find<RequiresZendryTokenManager>()) component->m_tokenManager = tokenManager;
}

}  // namespace promo_play
