#pragma once

#include "engine/scene/component.h"

namespace debug {

// A page of the testers' menu.
class DebugMenuPage : public engine::Component {
public:
    virtual void OnPageOpened() {}
    virtual void OnPageClosed() {}
};

}  // namespace debug
