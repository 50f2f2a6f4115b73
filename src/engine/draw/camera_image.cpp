#include "engine/draw/camera_image.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/camera.h"
#include "engine/draw/drawing.h"

namespace engine {

static const Registered<CameraImage> s_cameraImage;

void CameraImage::OnCreated() {
    if (m_camera) SetCamera(*m_camera);
}

void CameraImage::SetCamera(Camera& camera) {
    m_camera = camera;
    camera.SetTarget(*this);
}

void CameraImage::Draw(DrawList&, float alpha, float, float) {
    if (alpha * GetColour().a >= 0.5f && m_camera && m_camera->IsActiveAndEnabled()) GetDrawing().DrawInWidget(*m_camera);
}

void CameraImage::Describe(Fields& f) {
    Graphic::Describe(f);
    f("Camera", m_camera);
}

}  // namespace engine
