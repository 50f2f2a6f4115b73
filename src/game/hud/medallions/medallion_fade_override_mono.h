#pragma once

#include <memory>

#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace engine {
class CanvasGroup;
}

namespace hud {

// Keeps one medallion in view while the group that it stands in has faded. For that it switches on the canvas group beside it,
// which ignores its parents.
class MedallionFadeOverrideMono : public engine::Component {
public:
    enum class FadeState { FadingIn, Showing, FadingOut, NotVisible };

    // Fades the medallion in; false while it already fades in or shows.
    bool TryFadeIn();
    // Fades the medallion out again, but only once it shows fully.
    void FadeOut();

    bool IsRunning() const { return m_currentState != FadeState::NotVisible; }
    float ExpectedTotalFadeOutDuration() const { return m_delayBeforeFadeOut + m_fadeOutDuration; }

    void Describe(engine::Fields& f) override;

protected:
    void OnStarted() override;
    void OnDisabled() override { GiveWay(); }

private:
    engine::Routine FadeInRoutine();
    engine::Routine FadeOutRoutine();
    // Sets the medallion's alpha, from the parent's at 0 to fully there at 1.
    void Lift(float share);
    void GiveWay();

    float m_fadeInDuration = 0;  // in seconds
    float m_delayBeforeFadeOut = 0;
    float m_fadeOutDuration = 0;

    engine::Ref<engine::CanvasGroup> m_canvasGroup;
    engine::Ref<engine::CanvasGroup> m_parentCanvasGroup;
    FadeState m_currentState = FadeState::NotVisible;
    std::shared_ptr<engine::RoutineHandle> m_activeRoutine;
};

}  // namespace hud
