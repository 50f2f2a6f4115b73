#pragma once

#include "engine/draw/graphic.h"

namespace engine {

class Camera;

// A widget that shows what a camera of its own sees: a model in a popup. With a camera that wipes only the depth, the widgets
// behind it stay visible round the model. It can't be seen through, so it comes and goes halfway through a fade.
class CameraImage : public Graphic {
public:
    CameraImage() { SetRaycastTarget(false); }

    void SetCamera(Camera& camera);

    void Draw(DrawList& list, float alpha, float pixelsPerUnit, float usualPixelsPerUnit) override;
    void Describe(Fields& f) override;

protected:
    void OnCreated() override;
    void Build(Shape&, const Rect&, float) override {}

private:
    Ref<Camera> m_camera;
};

}  // namespace engine
