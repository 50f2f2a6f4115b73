#pragma once

#include "game/framework/world_flow_bases.h"

namespace engine {
class ClipPlayer;
}
namespace framework {
class RendererColourGroup;
}
namespace presentation {
class SpinningWheelMono;
}

namespace world {

// A popup with a wheel, of which Go has two.
class FMGoWheelBase : public FMWorldBase {
public:
    static constexpr const char* k_spinMessage = "Spin";

    engine::Ref<engine::SceneObject> SpinButton;

    // Turns the wheel until the segment stands at the pin, after so many others have passed it, and plays the segment's animation.
    engine::Routine Spin(int numberSpins, engine::ClipPlayer& selectedAnimation);
    // Brings the wheel to rest, with no segment as its winner.
    void ResetWheel();
    // Colours the parts of a wheel that are renderers, which a canvas' fading doesn't reach.
    void ApplyColours();

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<framework::RendererColourGroup> m_rendererColourGroup;  // may be none
    engine::Ref<presentation::SpinningWheelMono> m_spinningWheelMono;
    engine::Ref<engine::ClipPlayer> m_blurGraphicAnimation;
    float m_spinDuration = 0;                             // in seconds
    engine::Ref<engine::ClipPlayer> m_selectedAnimation;  // of the winning segment; its object is hidden before the win
};

}  // namespace world
