#pragma once

#include <glm/vec2.hpp>
#include <optional>

#include "engine/base/colour.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace engine {
class Image;
}

namespace debug {

// Moves its marker to where a finger or the mouse touches the screen, for films of the game. When that lifts, the marker fades.
class TouchTracker : public engine::Component, public engine::IUpdated {
public:
    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

private:
    std::optional<glm::vec2> TouchPosition() const;

    engine::Ref<engine::Image> m_inputTracker;
    engine::Colour m_activecolour, m_inactivecolour;
    float m_fadeTime = 0.5f;  // seconds
    int m_touchID = 0;        // which of the present touches it follows
    float m_fadeTick = 0;     // from 0 to 1
};

}  // namespace debug
