#pragma once

#include "engine/draw/meshes/scene_light.h"
#include "engine/scene/component.h"

namespace engine {

// Sets the sun of its scene. When it is destroyed the light is the usual one again, the ambient light too.
class Sun : public Component {
public:
    void Describe(Fields& f) override;

protected:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    SceneLight m_light;
};

// Belongs on a page that hides the whole screen: while it is enabled no camera is drawn, only the overlays.
class ScreenCover : public Component {
protected:
    void OnEnabled() override;
    void OnDisabled() override;
};

}  // namespace engine
