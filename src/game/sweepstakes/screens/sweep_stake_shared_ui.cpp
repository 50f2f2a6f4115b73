/*
 * Swaps the city for the main screen and back while an animated curtain hides the change. Each
 * sequence sends the animator to "Show" or "Hide" and then yields frame by frame until it has
 * stopped playing. The parent's active flag is the state they share: it tells the present sequence
 * whether the curtain must close first, and PutAway clears it when leaving is over.
 */
#include "game/sweepstakes/screens/sweep_stake_shared_ui.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/canvas.h"
#include "engine/scene/scene_object.h"
#include "game/world/city/city_manager_service.h"
#include "kit/presentation/animation/animation_fsm_mono.h"

namespace sweepstakes {

static const engine::Registered<SweepStakeSharedUI> s_sharedUI;

engine::Routine SweepStakeSharedUI::CreatePresentMaskedTransitionSequence(world::CityManagerService& city,
                                                                          std::function<void()> maskedAction) {
    if (!m_parent->IsActive()) {
        // The canvases go off before the parent comes on, or the main screen could be seen before
        // the curtain has closed over it.
        SetMainScreenVisible(false);
        m_parent->SetActive(true);
        m_loadingTransitionAnimator->GoToState("Show");
        while (m_loadingTransitionAnimator->IsPlaying()) co_yield engine::k_nextFrame;
    }
    // Here the action runs before the city is hidden and the main screen shown; on the way out it
    // runs after both changes.
    maskedAction();
    city.SetCityVisibility(false);
    SetMainScreenVisible(true);
    m_loadingTransitionAnimator->GoToState("Hide");
    while (m_loadingTransitionAnimator->IsPlaying()) co_yield engine::k_nextFrame;
}

engine::Routine SweepStakeSharedUI::CreateDismissMaskedTransitionSequence(world::CityManagerService& city,
                                                                          std::function<void()> maskedAction) {
    co_yield CreateDismissMaskedTransitionSequenceIn(city, maskedAction);
    m_loadingTransitionAnimator->GoToState("Hide");
    while (m_loadingTransitionAnimator->IsPlaying()) co_yield engine::k_nextFrame;
    // The parent stays active until "Hide" has played out. Once it is inactive, the next present
    // sequence covers the screen again.
    PutAway();
}

engine::Routine SweepStakeSharedUI::CreateDismissMaskedTransitionSequenceIn(world::CityManagerService& city,
                                                                            std::function<void()> maskedAction) {
    m_parent->SetActive(true);
    m_loadingTransitionAnimator->GoToState("Show");
    while (m_loadingTransitionAnimator->IsPlaying()) co_yield engine::k_nextFrame;
    city.SetCityVisibility(true);
    SetMainScreenVisible(false);
    maskedAction();
}

void SweepStakeSharedUI::PutAway() { m_parent->SetActive(false); }

void SweepStakeSharedUI::SetMainScreenVisible(bool isVisible) {
    m_mainScreenCanvas->SetEnabled(isVisible);
    m_mainScreenBackgroundCanvas->SetEnabled(isVisible);
    m_screenCover->SetEnabled(isVisible);
}

void SweepStakeSharedUI::Describe(engine::Fields& f) {
    f("Parent", m_parent)("LoadingTransitionAnimator", m_loadingTransitionAnimator)("ScreenCover", m_screenCover);
    f("MainScreenCanvas", m_mainScreenCanvas)("MainScreenBackgroundCanvas", m_mainScreenBackgroundCanvas);
    f("PutAway", &SweepStakeSharedUI::PutAway);
}

}  // namespace sweepstakes
