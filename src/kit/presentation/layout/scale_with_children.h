#pragma once

#include <glm/vec2.hpp>

#include "engine/scene/component.h"

namespace presentation {

// Makes its widget as large as its children together, whenever one is added or taken away.
class ScaleWithChildren : public engine::Component, public engine::IUpdated {
public:
    // Called when a child has changed its size. Without children the widget keeps its own.
    void ForceUpdate();

    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

protected:
    void OnStarted() override { ForceUpdate(); }

private:
    void Resize() const;

    bool m_includeInactive = true;
    bool m_scaleHorizontal = false;
    bool m_scaleVertical = false;
    glm::vec2 m_scaleMultiplier{1};
    glm::vec2 m_minimum{0};
    glm::vec2 m_padding{0};  // added to the padding of a row or column layout on the same widget
    int m_numberChildren = 0;
};

}  // namespace presentation
