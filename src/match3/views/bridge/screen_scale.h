#pragma once

#include <glm/vec2.hpp>

#include "engine/scene/component.h"

namespace match3 {

// Makes an object as much larger as the screen is than the one it was made for.
class ScaleWithReferenceResolution : public engine::Component, public engine::IUpdated {
public:
    enum class ScaleModeEnum { Width, Height, Smallest, Largest };

    float GetWidthBasedScale() const;
    float GetHeightBasedScale() const;

    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

private:
    float TargetScale() const;
    glm::vec2 ScreenSize() const;

    ScaleModeEnum m_scaleMode = ScaleModeEnum::Height;
    glm::vec2 m_referenceResolution{1920, 1080};
    float m_minScale = 0;
    float m_maxScale = 1000;
    bool m_disableAfterUpdate = true;  // whether it scales only once, even if the screen's size changes later

    glm::vec2 m_updatedForResolution{0};
};

// Gives a label's rectangle the size that its text wants.
class ScaleWithTextMono : public engine::Component {
public:
    // Call it after the text has changed.
    void ForceUpdate();
    void Describe(engine::Fields& f) override;

protected:
    void OnStarted() override { ForceUpdate(); }

private:
    bool m_scaleHorizontal = false;
    bool m_scaleVertical = false;
    glm::vec2 m_scaleMultiplier{1};
};

}  // namespace match3
