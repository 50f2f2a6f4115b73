#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/base/colour.h"
#include "engine/base/ordered.h"
#include "match3/core/grid/grid_coordinates.h"
#include "match3/dynamics/matching/match_color.h"

namespace match3 {

enum class DebugDrawShapeEnum {
    Box,
    Diamond,
    Arrow,
    Delta,
    SpecialTargetBomb,
    SpecialLineBombH,
    SpecialLineBombV,
    SpecialAreaBomb,
    SpecialColorBomb,
    Tick,
    Cross,
    Question,
    Red,
    Yellow,
    Blue,
    Green,
    Pink,
    Orange,
    Purple,
    Cyan,
    None,
};

// The options of debug drawings: switches and amounts by name.
class DebugDrawFilter {
public:
    const engine::OrderedMap<std::string, bool>& BoolProperties() const { return m_bools; }
    const engine::OrderedMap<std::string, float>& FloatProperties() const { return m_floats; }
    void SetBoolProperty(std::string_view key, bool value) { m_bools.Set(key, value); }
    void SetFloatProperty(std::string_view key, float value) { m_floats.Set(key, value); }

private:
    engine::OrderedMap<std::string, bool> m_bools;
    engine::OrderedMap<std::string, float> m_floats;
};

// Draws simple markers over the board for people who work on it.
class IDebugDrawer {
public:
    virtual ~IDebugDrawer() = default;

    virtual bool Enabled() const = 0;
    virtual void SetEnabled(bool enabled) = 0;
    virtual DebugDrawFilter* Filter() { return nullptr; }

    // Draws a shape that fills the box from the position on; the angle is in degrees, the scale about the box's centre.
    virtual void DrawWireShape(DebugDrawShapeEnum shape, NumberVector3 position, NumberVector2 size, float angle, engine::Colour colour,
                               float scale) = 0;
    void DrawWireShape(DebugDrawShapeEnum shape, Direction direction, NumberVector3 position, NumberVector2 size, engine::Colour colour,
                       float scale);
};

// An entity's module that can show what it is about.
class IDebugDrawable {
public:
    virtual ~IDebugDrawable() = default;
    virtual void DebugDraw(IDebugDrawer& drawer) = 0;
};

// Draws the simple shapes as lines; the others stay invisible.
class EditorVectorDebugDrawer : public IDebugDrawer {
public:
    using DrawLine = std::function<void(NumberVector3 from, NumberVector3 to, engine::Colour colour)>;
    explicit EditorVectorDebugDrawer(DrawLine drawLine) : m_drawLine(std::move(drawLine)) {}

    bool Enabled() const override { return m_enabled; }
    void SetEnabled(bool enabled) override { m_enabled = enabled; }

    using IDebugDrawer::DrawWireShape;
    void DrawWireShape(DebugDrawShapeEnum shape, NumberVector3 position, NumberVector2 size, float angle, engine::Colour colour,
                       float scale) override;

private:
    DrawLine m_drawLine;
    bool m_enabled = false;
};

// How the entities of a type are marked.
struct EntityDebugVisual {
    engine::Colour colour;
    DebugDrawShapeEnum shape = DebugDrawShapeEnum::None;
};

class DebugDrawUtils {
public:
    static float DirectionToAngle(Direction direction) { return static_cast<float>(direction) * 45; }
    static engine::Colour GetColorForMatchColorEnum(MatchColorEnum colour);
};

}  // namespace match3
