#pragma once

#include "engine/base/colour.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

namespace debug {

// Shows in a corner, over everything, how smoothly the game runs and how much memory it takes.
class PerformanceOverlay : public engine::Component, public engine::IUpdated {
public:
    enum class Module { FrameRate, Memory };

    bool IsShown(Module module) const;
    // Shows or hides one of the overlay's two parts. The overlay is there as long as one of them is.
    void Show(Module module, bool shown);

    engine::Colour Background() const;
    void SetBackground(engine::Colour colour);

    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Label> m_frameRate, m_memory;
    engine::Ref<engine::Image> m_background;
    int m_frames = 0;
    float m_seconds = 0;  // how long the frames counted in m_frames took
};

}  // namespace debug
