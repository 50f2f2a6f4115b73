#pragma once

#include <glm/vec2.hpp>

#include "engine/base/list.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"
#include "engine/scene/rect.h"

namespace presentation {

// Keeps panels, which should fill the screen, clear of notches and rounded corners.
class ScreenSafeAreaContainer : public engine::Component, public engine::IUpdated {
public:
    // Which edges of the screen count.
    enum class SafeAreaType { Full, HorizontalOnly, VerticalOnly };

    // Fits the panels into the screen's present safe area. Does nothing when neither that nor the screen's size has changed.
    void Refresh();
    // The safe area that was taken over last, in pixels.
    const engine::Rect& LastSafeArea() const { return m_lastSafeArea; }

    int OrderNumber() const override { return -9000; }  // updated before whatever arranges itself in the panels
    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

protected:
    void OnCreated() override { Refresh(); }

private:
    void ApplySafeArea(const engine::Rect& area, glm::vec2 screenSize) const;

    bool m_updateEachFrame = true;
    engine::List<engine::Ref<engine::SceneObject>> m_panels;
    SafeAreaType m_safeAreaType = SafeAreaType::Full;
    glm::vec2 m_allowanceMargin{0};  // pixels by which the panels may go beyond the safe area on each side
    engine::Rect m_lastSafeArea;
    glm::vec2 m_lastScreenSize{0};
};

}  // namespace presentation
