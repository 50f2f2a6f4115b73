#pragma once

#include "engine/base/list.h"
#include "engine/scene/component.h"

namespace presentation {

// Places the children of its widget when it starts and whenever its owner asks for it, never in between: screens need no
// layout pass in every frame.
class BaseLayoutMono : public engine::Component {
public:
    virtual void ForceUpdate() = 0;
    // Adds a child, which is placed by the next update.
    void AddChild(engine::SceneObject& child);

protected:
    void OnStarted() override { ForceUpdate(); }

    engine::List<engine::SceneObject*> ActiveChildren() const;
};

}  // namespace presentation
