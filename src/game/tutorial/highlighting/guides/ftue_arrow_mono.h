#pragma once

#include <functional>

#include "engine/base/list.h"
#include "engine/scene/rect.h"
#include "game/tutorial/highlighting/finder/object_identifier.h"

namespace tutorial {

class FTUEArrowService;

// An arrow on the tutorial's canvas; its tip is its position. Its dismissal ends in "AnimatorDismissComplete".
class FTUEArrowMono : public engine::Component {
public:
    void Present();
    // Takes the arrow away. When it is dismissed already, `onComplete` is called at once.
    void Dismiss(std::function<void()> onComplete = {});
    void DismissAndDestroy(std::function<void()> onComplete = {});

    // Puts the arrow at the middle of the target's edge, which is given in pixels; the offset is in units of the canvas. The arrow isn't
    // turned, for each direction has its template.
    void SetPositionWithOffsetAndDirection(const engine::Rect& target, glm::vec2 offset, TutorialArrowDirection direction);
    // The angle goes round the target: 0 degrees is below it, 90 to its right.
    void SetPositionWithOffsetAndAngle(const engine::Rect& target, glm::vec2 offset, float degrees);
    // Puts the arrow at a pixel, and turns it.
    void SetDirectPosition(glm::vec2 pixel, TutorialArrowDirection direction);

    void Describe(engine::Fields& f) override;

private:
    void SetPosition(glm::vec2 pixel, glm::vec2 offset);
    void TriggerAnimation(const std::string& trigger);
    void AnimatorDismissComplete();

    bool m_isDismissed = true;
    engine::List<std::function<void()>> m_onDismissComplete;
};

// A place in the world at which an arrow can be shown.
class FTUEPresetArrowMono : public engine::Component, public engine::IUpdated {
public:
    TutorialArrowDirection ArrowDirection() const { return m_arrowDirection; }
    // The place in pixels.
    glm::vec2 Position() const;

    bool ShouldShow() const { return m_shouldShow; }
    void Show() { SetShouldShow(true); }
    void Hide() { SetShouldShow(false); }

    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

protected:
    void OnDestroyed() override;

private:
    void SetShouldShow(bool shouldShow);

    TutorialArrowDirection m_arrowDirection{};
    glm::vec2 m_positionOffset{0};  // pixels of a screen that is 1920 wide
    bool m_shouldShow = false;
    engine::Ref<FTUEArrowService> m_service;  // set once the arrow is registered
};

}  // namespace tutorial
