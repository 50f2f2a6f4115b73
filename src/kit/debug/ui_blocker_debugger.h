#pragma once

#include <glm/vec2.hpp>
#include <string>

#include "engine/scene/component.h"

namespace engine {
class Stage;
}

namespace debug {

// Logs, for every touch, which widgets lie under it: for finding out what keeps a button from being pressed.
class UIBlockerDebugger : public engine::Component, public engine::IUpdated {
public:
    // The one instance, made when it is first asked for.
    static UIBlockerDebugger& GetInstance(engine::Stage& stage);

    std::string ReportAt(glm::vec2 pixel) const;

protected:
    void OnUpdate() override;
};

}  // namespace debug
