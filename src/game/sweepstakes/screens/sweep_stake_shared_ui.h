#pragma once

#include <functional>

#include "engine/base/ref.h"
#include "engine/base/routine.h"
#include "engine/scene/component.h"

namespace engine {
class Canvas;
}
namespace presentation {
class AnimationFSMMono;
}
namespace world {
class CityManagerService;
}

namespace sweepstakes {

// The curtain behind which the main screen takes the city's place and gives it back. Its states are "Show", which covers, and
// "Hide". Its sequences are stepped once a frame.
class SweepStakeSharedUI : public engine::Component {
public:
    // Covers and uncovers the screen. The action runs while all is covered. Where the sweepstakes are open already, it only uncovers.
    engine::Routine CreatePresentMaskedTransitionSequence(world::CityManagerService& city, std::function<void()> maskedAction);
    engine::Routine CreateDismissMaskedTransitionSequence(world::CityManagerService& city, std::function<void()> maskedAction);
    // The first half of leaving: covers the screen and runs the action. For a screen that opens the curtain by itself and then
    // calls PutAway.
    engine::Routine CreateDismissMaskedTransitionSequenceIn(world::CityManagerService& city, std::function<void()> maskedAction);
    void PutAway();

    void SetMainScreenVisible(bool isVisible);
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::SceneObject> m_parent;  // active while the sweepstakes are open
    engine::Ref<presentation::AnimationFSMMono> m_loadingTransitionAnimator;
    engine::Ref<engine::Canvas> m_mainScreenCanvas, m_mainScreenBackgroundCanvas;
    engine::Ref<engine::Component> m_screenCover;
};

}  // namespace sweepstakes
