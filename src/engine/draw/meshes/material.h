#pragma once

#include <glm/vec2.hpp>
#include <string>
#include <string_view>

#include "engine/assets/asset.h"
#include "engine/base/colour.h"
#include "engine/base/ordered.h"

namespace engine {

// How a surface mixes with what lies behind it. CutOut is solid like Opaque, but has holes where its picture is clear.
enum class BlendMode { Alpha, Additive, Opaque, CutOut };
// What a surface does with the mask of the world: its opaque parts add to it, or it shows only inside or outside.
enum class MaskMode { None, Write, Inside, Outside };

// How a surface is drawn. Renderers share the asset; whoever changes it changes them all.
class Material : public Asset {
public:
    const Colour& GetColour() const { return m_colour; }
    void SetColour(const Colour& colour) { m_colour = colour; }
    // Further colours by name; white when there is none. The main one is called "_Color".
    Colour NamedColour(std::string_view name) const;
    void SetNamedColour(std::string_view name, const Colour& colour);

    BlendMode Blend() const { return m_blend; }
    MaskMode Mask() const { return m_mask; }
    bool IsLit() const { return m_isLit; }
    const std::shared_ptr<class Sprite>& Picture() const { return m_picture; }
    // Whether the picture is repeated beyond its edges. Only meshes use this.
    bool Repeats() const { return m_repeats; }

    // What only letters have, in shares of the font's size: how much fatter and rounder they are than their font on each side, the line
    // round them, and their shadow.
    float Emboldening() const { return m_emboldening; }
    float OutlineWidth() const { return m_outlineWidth; }
    const Colour& OutlineColour() const { return m_outlineColour; }
    glm::vec2 ShadowOffset() const { return m_shadowOffset; }
    const Colour& ShadowColour() const { return m_shadowColour; }
    void SetOutlineColour(const Colour& colour) { m_outlineColour = colour; }
    void SetShadowColour(const Colour& colour) { m_shadowColour = colour; }

    void Describe(Fields& f) override;

private:
    Colour m_colour;
    OrderedMap<std::string, Colour> m_colours;
    BlendMode m_blend = BlendMode::Alpha;
    MaskMode m_mask = MaskMode::None;
    bool m_isLit = true;
    Shared<Sprite> m_picture;
    bool m_repeats = false;
    float m_emboldening = 0;
    float m_outlineWidth = 0;
    Colour m_outlineColour{0, 0, 0, 1};
    glm::vec2 m_shadowOffset{0};
    Colour m_shadowColour{0, 0, 0, 0};
};

}  // namespace engine
