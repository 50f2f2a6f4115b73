#pragma once

#include "engine/scene/component.h"

namespace presentation {

// On a bubble that a clip shows for a while. When it is switched off, with its popup or bar, it is over; cut short, it would stay for
// good. It needs a CanvasGroup and a ClipPlayer beside it.
class PassingBubble : public engine::Component {
public:
    // Ends all bubbles in a row before another one appears: in a narrow row they would cover each other.
    static void EndAllIn(const engine::SceneObject& row);

protected:
    void OnDisabled() override { End(); }

private:
    void End();
};

}  // namespace presentation
