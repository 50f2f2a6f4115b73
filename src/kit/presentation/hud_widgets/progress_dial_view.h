#pragma once

#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace engine {
class ClipPlayer;
}

namespace presentation {

// A dial whose needle shows a progress from 0 to 1. Back at its start, it plays a clip that switches it off.
class ProgressDialView : public engine::Component {
public:
    void SetProgress(float progress);
    // Puts the dial back as it looked before it was switched off.
    void Reset();
    void Describe(engine::Fields& f) override;

private:
    int m_minAngle = 0;  // the needle's angle at progress 0, in degrees; whole turns between the two angles are left out
    int m_maxAngle = 0;
    engine::Ref<engine::SceneObject> m_needleTransform;
    engine::Ref<engine::ClipPlayer> m_deactivationAnimator;
    float m_progress = 0;
};

}  // namespace presentation
