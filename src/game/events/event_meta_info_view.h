#pragma once

#include "engine/scene/component.h"

namespace engine {
class Label;
}

namespace events {

// How much of an event's progress hangs on the level that is being played: "x3" beside the event's picture.
class EventMetaInfoView : public engine::Component {
public:
    void Setup(int quantity);
    // Sets up a copy of a template that has this component on its root.
    static std::function<void(engine::SceneObject&)> Showing(int quantity);

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Label> m_multiplierLabel;
};

}  // namespace events
