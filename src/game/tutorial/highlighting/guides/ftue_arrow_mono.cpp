/*
 * Shows, places and dismisses the tutorial's arrows. An arrow keeps one flag for being dismissed,
 * and callbacks wait in a list until the dismissal clip reports its end. A preset arrow draws
 * nothing itself: it finds the arrow service, registers there and then has its place refreshed
 * with every update.
 */
#include "game/tutorial/highlighting/guides/ftue_arrow_mono.h"

#include "engine/animation/animator.h"
#include "engine/app/engine.h"
#include "engine/app/screen.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/camera.h"
#include "game/tutorial/highlighting/game_highlighting_system.h"
#include "game/tutorial/highlighting/highlighting_canvas_mono.h"
#include "game/tutorial/highlighting/highlighting_ui_utils.h"

namespace tutorial {

static const engine::Registered<FTUEArrowMono> s_ftueArrow;
static const engine::Registered<FTUEPresetArrowMono> s_ftuePresetArrow;

// The enumerator's number counts quarter turns: 1 gives 90 degrees, 3 gives 270.
static float DegreesOf(TutorialArrowDirection direction) { return 90.f * static_cast<float>(direction); }

void FTUEArrowMono::Present() {
    // The arrow service calls this with every update, so only the change from dismissed to present
    // may trigger the clip.
    if (std::exchange(m_isDismissed, false)) TriggerAnimation("ArrowPresent");
}

void FTUEArrowMono::Dismiss(std::function<void()> onComplete) {
    // This is also the way out for an arrow that was never presented, as it starts dismissed: no
    // clip runs, and DismissAndDestroy destroys it at once.
    if (std::exchange(m_isDismissed, true)) {
        if (onComplete) onComplete();
        return;
    }
    if (onComplete) m_onDismissComplete.Add(std::move(onComplete));
    TriggerAnimation("ArrowDismiss");
}

void FTUEArrowMono::DismissAndDestroy(std::function<void()> onComplete) {
    Dismiss([this, onComplete = std::move(onComplete)] {
        Object().Destroy();
        if (onComplete) onComplete();
    });
}

void FTUEArrowMono::AnimatorDismissComplete() {
    // The list is emptied before the calls, so a callback that adds to it doesn't disturb the
    // loop.
    for (const auto& onComplete : std::exchange(m_onDismissComplete, {})) onComplete();
}

void FTUEArrowMono::SetPositionWithOffsetAndDirection(const engine::Rect& target, glm::vec2 offset, TutorialArrowDirection direction) {
    SetPositionWithOffsetAndAngle(target, offset, DegreesOf(direction));
}

void FTUEArrowMono::SetPositionWithOffsetAndAngle(const engine::Rect& target, glm::vec2 offset, float degrees) {
    const float angle = glm::radians(degrees);
    // A target of 200 by 100 pixels around (500, 300) gives (500, 250) for 0 degrees and (600,
    // 300) for 90. Angles between lie on the ellipse through the middles of the edges.
    SetPosition(target.Centre() + glm::vec2(std::sin(angle), -std::cos(angle)) * target.Size() * 0.5f, offset);
}

void FTUEArrowMono::SetDirectPosition(glm::vec2 pixel, TutorialArrowDirection direction) {
    SetPosition(pixel, {0, 0});
    Object().SetLocalEuler({0, 0, DegreesOf(direction)});
}

void FTUEArrowMono::SetPosition(glm::vec2 pixel, glm::vec2 offset) {
    HighlightingUIUtils::PlaceAt(Object(), Object().FindInParents<HighlightingCanvasMono>()->FromScreen(pixel) + offset);
}

void FTUEArrowMono::TriggerAnimation(const std::string& trigger) {
    engine::Animator& animator = *Object().Find<engine::Animator>();
    // A trigger still pending from an earlier call would otherwise play as well.
    animator.ResetAllTriggers();
    animator.SetTrigger(trigger);
}

void FTUEArrowMono::Describe(engine::Fields& f) { f("AnimatorDismissComplete", &FTUEArrowMono::AnimatorDismissComplete); }

glm::vec2 FTUEPresetArrowMono::Position() const {
    constexpr float k_referenceWidth = 1920;
    const glm::vec2 pixel = engine::Camera::Main(Object().GetStage())->WorldToScreen(Object().Position());
    // The offset grows with the screen's width: 40 becomes 20 on a screen 960 wide.
    return pixel + m_positionOffset * (static_cast<float>(GetEngine().GetScreen().Size().x) / k_referenceWidth);
}

void FTUEPresetArrowMono::SetShouldShow(bool shouldShow) {
    // Before registration only the flag is kept; RegisterPresetArrow reads it later through
    // UpdatePresetArrows.
    if (std::exchange(m_shouldShow, shouldShow) != shouldShow && m_service) m_service->UpdatePresetArrows();
}

void FTUEPresetArrowMono::OnUpdate() {
    if (m_service) return m_service->UpdatePresetArrowPosition(*this);
    // Asked again with each update until there is a highlighting system to register with.
    const auto system = GameHighlightingSystem::Find();
    if (!system) return;
    m_service = system->ArrowService();
    m_service->RegisterPresetArrow(*this);
}

void FTUEPresetArrowMono::OnDestroyed() {
    if (m_service) m_service->DeregisterPresetArrow(*this);
}

void FTUEPresetArrowMono::Describe(engine::Fields& f) {
    f("ArrowDirection", m_arrowDirection, engine::FieldStyle::ByName)("PositionOffset", m_positionOffset)("ShouldShow", m_shouldShow);
}

}  // namespace tutorial
