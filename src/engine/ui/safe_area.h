#pragma once

#include "engine/scene/component.h"

namespace engine {

// Keeps its object, which should fill a canvas of the whole screen, clear of notches and rounded corners.
class SafeArea : public Component, public IUpdated {
public:
    int OrderNumber() const override { return -9000; }
    void OnUpdate() override;

protected:
    void OnCreated() override { OnUpdate(); }
};

}  // namespace engine
