/*
 * Fades a medallion from the alpha of its parent's canvas group up to full and back, with one
 * routine for each direction. The state runs from NotVisible through FadingIn, Showing and
 * FadingOut to NotVisible again, and decides which calls have an effect. Neither fade starts until
 * OnStarted has found both canvas groups.
 */
#include "game/hud/medallions/medallion_fade_override_mono.h"

#include "engine/app/engine.h"
#include "engine/app/frame_time.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/canvas_group.h"
#include "engine/scene/scene_object.h"

namespace hud {

static const engine::Registered<MedallionFadeOverrideMono> s_medallionFadeOverride;

void MedallionFadeOverrideMono::Describe(engine::Fields& f) {
    f("FadeInDuration", m_fadeInDuration)("DelayBeforeFadeOut", m_delayBeforeFadeOut)("FadeOutDuration", m_fadeOutDuration);
}

void MedallionFadeOverrideMono::OnStarted() {
    m_canvasGroup = Object().Find<engine::CanvasGroup>().Get();
    // The search starts at the parent, so that it doesn't end at this object's own group.
    if (const auto parent = Object().Parent()) m_parentCanvasGroup = parent->FindInParents<engine::CanvasGroup>().Get();
}

bool MedallionFadeOverrideMono::TryFadeIn() {
    if (!m_canvasGroup || !m_parentCanvasGroup || m_currentState == FadeState::FadingIn || m_currentState == FadeState::Showing)
        return false;
    // A fade-out may still be waiting or running; left alone, it would go on changing the alpha
    // and finally switch the group off.
    if (m_activeRoutine) m_activeRoutine->Stop();
    m_activeRoutine = StartRoutine(FadeInRoutine());
    return true;
}

void MedallionFadeOverrideMono::FadeOut() {
    // A call during the fade-in is dropped, not kept for later, so the caller has to ask again.
    if (m_canvasGroup && m_parentCanvasGroup && m_currentState == FadeState::Showing) m_activeRoutine = StartRoutine(FadeOutRoutine());
}

engine::Routine MedallionFadeOverrideMono::FadeInRoutine() {
    m_canvasGroup->SetEnabled(true);
    m_currentState = FadeState::FadingIn;
    // With a duration of 0 the loop is skipped, so nothing is divided by 0 and the medallion shows
    // at once.
    for (float t = 0; t < m_fadeInDuration; t += GetEngine().Time().Delta()) {
        Lift(t / m_fadeInDuration);
        co_yield engine::k_nextFrame;
    }
    // The shares in the loop stay below 1, so the end value is set here.
    Lift(1);
    m_currentState = FadeState::Showing;
}

engine::Routine MedallionFadeOverrideMono::FadeOutRoutine() {
    m_currentState = FadeState::FadingOut;
    co_yield engine::WaitSeconds{m_delayBeforeFadeOut};
    for (float t = 0; t < m_fadeOutDuration; t += GetEngine().Time().Delta()) {
        Lift(1 - t / m_fadeOutDuration);
        co_yield engine::k_nextFrame;
    }
    GiveWay();
}

// The parent's alpha is read at each step, so a parent that is itself fading is followed. At a
// parent alpha of 0.2, a share of 0.5 gives 0.6.
void MedallionFadeOverrideMono::Lift(float share) { m_canvasGroup->SetAlpha(glm::mix(m_parentCanvasGroup->Alpha(), 1.f, share)); }

void MedallionFadeOverrideMono::GiveWay() {
    if (m_canvasGroup) m_canvasGroup->SetEnabled(false);
    m_currentState = FadeState::NotVisible;
}

}  // namespace hud
