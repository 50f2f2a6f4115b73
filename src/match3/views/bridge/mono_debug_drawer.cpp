/*
 * Draws the frame's debug shapes with a pool of sprites. Each shape takes the sprite at m_index,
 * and a new one is made only when all are in use. OnLateUpdate hides the rest and starts again at
 * 0, so it has to run after the frame's last shape.
 */
#include "match3/views/bridge/mono_debug_drawer.h"

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/pictures/sprite.h"
#include "engine/draw/pictures/sprite_renderer.h"
#include "engine/input/input.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"

namespace match3 {

static const engine::Registered<MonoDebugDrawer> s_drawer;

void MonoDebugDrawer::DrawWireShape(DebugDrawShapeEnum shape, NumberVector3 position, NumberVector2 size, float angle,
                                    engine::Colour colour, float scale) {
    // The shape's number is its place in the list. One without a sprite is dropped before it takes
    // an instance.
    const auto sprite = static_cast<std::size_t>(shape);
    if (sprite >= m_shapeSprites.size()) return;
    engine::SpriteRenderer& instance = NextInstance();
    instance.SetSprite(m_shapeSprites[sprite]);
    instance.SetColour(colour);
    engine::SceneObject& object = instance.Object();
    // Position is a corner: at (2, 3) with size (1, 1) the object goes to (2.5, 3.5). Scale
    // changes its size but not this point.
    object.SetLocalPosition(position + NumberVector3(size * 0.5f, 0));
    object.SetLocalScale({size * scale, 1});
    object.SetLocalEuler({0, 0, -angle});
    object.SetActive(true);
}

engine::SpriteRenderer& MonoDebugDrawer::NextInstance() {
    if (m_index == m_spriteInstances.size()) {
        engine::SceneObject& object = Object().GetStage().Create(*m_shapeSpriteTemplate, &Object());
        engine::SpriteRenderer& made = *object.Find<engine::SpriteRenderer>();
        // The order is the place in the pool, so later shapes of a frame get higher orders, also
        // when sprites are reused.
        made.SetSortingOrder(static_cast<int>(m_index));
        m_spriteInstances.push_back(&made);
    }
    return *m_spriteInstances[m_index++];
}

void MonoDebugDrawer::OnLateUpdate() {
    for (std::size_t i = m_index; i < m_spriteInstances.size(); ++i) m_spriteInstances[i]->Object().SetActive(false);
    m_index = 0;
    const engine::Input& input = GetEngine().GetInput();
    m_filter.SetBoolProperty("MoveOptions", input.IsKeyHeld(engine::Key('m')) || input.Touches().Count() > 2);
}

void MonoDebugDrawer::Describe(engine::Fields& f) { f("ShapeSpriteTemplate", m_shapeSpriteTemplate)("ShapeSprites", m_shapeSprites); }

}  // namespace match3
