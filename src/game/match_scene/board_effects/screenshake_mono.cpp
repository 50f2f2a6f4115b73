#include "game/match_scene/board_effects/screenshake_mono.h"

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/drawing.h"

namespace match_scene {

static const engine::Registered<ScreenshakeMono> s_screenshake;

void ScreenshakeMono::ScreenshakeSettings::Describe(engine::Fields& f) {
    f("ScreenshakeType", screenshakeType)("ScreenshakeDuration", screenshakeDuration);
    f("ScreenshakeMagnitude", screenshakeMagnitude)("ShakeUI", shakeUI);
}

void ScreenshakeMono::Describe(engine::Fields& f) {
    f("ScreenshakeSettings", m_screenshakeSettings)("CameraTransform", m_cameraTransform)("UITransforms", m_UITransforms);
}

void ScreenshakeMono::SetScreenshakeSettings(std::string_view screenshakeType) {
    const auto found = std::find_if(m_screenshakeSettings.begin(), m_screenshakeSettings.end(),
                                    [&](const ScreenshakeSettings& settings) { return settings.screenshakeType == screenshakeType; });
    m_currentScreenshakeSettings = found == m_screenshakeSettings.end() ? ScreenshakeSettings() : *found;
    m_totalTime = std::max(m_totalTime, m_currentScreenshakeSettings.screenshakeDuration);
}

void ScreenshakeMono::AddOwner(const void*) {
    if (!m_currentScreenshakeSettings.screenshakeType.empty()) m_isScreenShaking = true;
}

void ScreenshakeMono::OnLateUpdate() {
    const bool wasDisplaced = !m_displaced.empty();
    PutBack();
    if (!m_isScreenShaking) return;
    const float seconds = GetEngine().Time().Delta();
    m_elapsedTime += seconds;
    if (m_elapsedTime >= m_totalTime) {
        m_isScreenShaking = false;
        m_elapsedTime = m_totalTime = 0;
        return;
    }
    if (wasDisplaced) return;  // the shake displaces only in every other frame

    constexpr float k_longestStep = 1.f / 30;  // a long frame would throw the board off the screen
    engine::Random& random = GetEngine().GetDrawing().EffectsRandom();
    const float angle = random.Float(0, 2 * glm::pi<float>());
    const float distance = std::sqrt(random.Float()) * m_currentScreenshakeSettings.screenshakeMagnitude * std::min(seconds, k_longestStep);
    const glm::vec3 offset{std::cos(angle) * distance, std::sin(angle) * distance, 0};
    if (m_cameraTransform) Displace(*m_cameraTransform, offset);
    if (!m_currentScreenshakeSettings.shakeUI) return;
    for (const auto& widget : m_UITransforms) {
        if (widget) Displace(*widget, offset);
    }
}

void ScreenshakeMono::Displace(engine::SceneObject& object, const glm::vec3& offset) {
    const glm::vec3 rest = object.Position();
    object.SetPosition(rest + offset);
    m_displaced.push_back({object, rest, object.Position()});
}

void ScreenshakeMono::PutBack() {
    for (const Displaced& displaced : m_displaced) {
        // An object that something else has moved since the shake stays where it is.
        if (displaced.object && displaced.object->Position() == displaced.shaken) displaced.object->SetPosition(displaced.rest);
    }
    m_displaced.clear();
}

}  // namespace match_scene
