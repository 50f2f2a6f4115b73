#pragma once

#include <glm/vec2.hpp>

#include "engine/base/listeners.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"
#include "engine/scene/rect.h"
#include "engine/ui/pointer_handlers.h"

namespace engine {

// Shows a part of a larger content, which the player drags and flicks. Beyond its ends the content gives way and springs
// back.
class ScrollView : public Component, public IDragHandler, public IWheelHandler, public ILateUpdated {
public:
    Maybe<SceneObject> Content() const { return m_content.Get(); }
    void SetContent(SceneObject* content);
    // The visible part; the content's parent unless another one is set.
    SceneObject& Viewport() const;

    bool IsHorizontal() const { return m_isHorizontal; }
    void SetHorizontal(bool isHorizontal) { m_isHorizontal = isHorizontal; }
    bool IsVertical() const { return m_isVertical; }
    void SetVertical(bool isVertical) { m_isVertical = isVertical; }

    // How far the view is scrolled: 0 is the content's left and lower end, 1 its right and upper end.
    glm::vec2 NormalisedPosition() const;
    void SetNormalisedPosition(glm::vec2 position);
    void SetHorizontalPosition(float share) { SetNormalisedPosition({share, NormalisedPosition().y}); }
    void SetVerticalPosition(float share) { SetNormalisedPosition({NormalisedPosition().x, share}); }
    // How fast the content moves, in units a second of the viewport's measure.
    glm::vec2 Velocity() const { return m_velocity; }
    void StopMovement() { m_velocity = {}; }
    bool IsDragging() const { return m_isDragging; }

    // Raised with the new normalised position, however it came about.
    Listeners<glm::vec2>& Scrolled() { return m_scrolled; }

    void Describe(Fields& f) override;

    void OnDragPossible(const PointerEvent& event) override;
    bool IsStoppedBy(const PointerEvent& event) const override;
    bool TakesDrag(glm::vec2 direction) const override;
    void OnDragBegin(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnDragEnd(const PointerEvent& event) override;
    void OnWheel(const PointerEvent& event, glm::vec2 steps) override;
    void OnLateUpdate() override;

protected:
    void OnDisabled() override;

private:
    // The content's rectangle in the viewport's units.
    Rect ContentRect() const;
    // How far the content would have to move to cover the viewport again.
    glm::vec2 WayBack(glm::vec2 moved = {}) const;
    void MoveContent(glm::vec2 by);
    void FollowViewport();
    void Glide(float seconds);
    void MeasureDrag();
    void TellScrolled();

    Ref<SceneObject> m_content;
    Ref<SceneObject> m_viewport;
    bool m_isHorizontal = true;
    bool m_isVertical = true;
    bool m_isElastic = true;
    bool m_hasInertia = true;
    float m_deceleration = 0.135f;  // the share of the speed that is left after a second
    float m_wheelStep = 180;

    bool m_isDragging = false;
    int m_dragPointer = 0;
    glm::vec2 m_dragStart{0};       // the pointer, in the viewport's units
    glm::vec2 m_positionAtDrag{0};  // of the content
    glm::vec2 m_velocity{0};
    glm::vec2 m_lastPosition{0};
    glm::vec2 m_toldPosition{-1};
    glm::vec2 m_viewSize{0};
    Listeners<glm::vec2> m_scrolled;
};

}  // namespace engine
