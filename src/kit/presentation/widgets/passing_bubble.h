#pragma once

#include "engine/scene/component.h"

namespace presentation {

// Stands on a bubble that a clip shows for a while. When the bubble is switched off together with its popup or bar, the clip is cut
// short, and the bubble would stay for good; this component ends it. It needs a CanvasGroup and a ClipPlayer beside it.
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
