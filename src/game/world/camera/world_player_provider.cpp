#include "game/world/camera/world_player_provider.h"

#include "engine/data/fields.h"
#include "engine/scene/scene_object.h"

namespace world {

glm::vec3 WorldPlayerProvider::CameraFocusPosition() const {
    const glm::vec3 position = m_playerTransform->Position();
    return {position.x, m_focusY, position.z};
}

glm::vec3 WorldPlayerProvider::PlayerForward() const { return m_playerTransform->Forward(); }

void WorldPlayerProvider::Describe(engine::Fields& f) { f("FocusY", m_focusY)("PlayerTransform", m_playerTransform); }

}  // namespace world
