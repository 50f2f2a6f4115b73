#include "engine/draw/meshes/scene_settings.h"

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/drawing.h"

namespace engine {

static const Registered<Sun> s_sun;
static const Registered<ScreenCover> s_screenCover;

void Sun::Describe(Fields& f) { f("Direction", m_light.direction)("Colour", m_light.colour)("Shadow", m_light.shadow); }

void Sun::OnCreated() {
    SceneLight& light = GetEngine().GetDrawing().Light();
    light.direction = m_light.direction;
    light.colour = m_light.colour;
    light.shadow = m_light.shadow;
}

void Sun::OnDestroyed() { GetEngine().GetDrawing().Light() = {}; }

void ScreenCover::OnEnabled() { GetEngine().GetDrawing().AddCover(); }
void ScreenCover::OnDisabled() { GetEngine().GetDrawing().RemoveCover(); }

}  // namespace engine
