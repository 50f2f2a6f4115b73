#pragma once

#include "theme.h"

namespace meshes {

// Builds in the manner of a city. The style is any number: it picks colours and a roof among those of the theme.
class Builder {
public:
    static constexpr float k_storey = 0.34f;
    static float Height(int storeys) { return 0.1f + k_storey * storeys; }

    Builder(const Theme& theme, int style);

    Builder Neighbour() const { return {m_theme, m_style + 1}; }
    Colour WallColour() const { return m_wall; }
    Colour RoofColour() const { return m_roof; }
    // The colour of awnings, doors and flags.
    Colour Accent() const;

    // Walls with windows all round, but none in the front of the ground floor.
    Model Walls(float width, float depth, int storeys) const;
    // The city's roof for walls of that size. It stands on the origin.
    Model Roof(float width, float depth) const { return Roof(width, depth, m_roofShape); }
    Model Roof(float width, float depth, meshes::Roof shape) const;
    Model Spire(float radius, float height, int sides = 8) const;
    // Walls with a door and a roof.
    Model House(float width, float depth, int storeys) const;

    // The next parts face the front and have their middle at the origin.
    Model Window(float width = 0.13f, float height = 0.17f) const;
    Model Door() const;
    Model Clock(float radius) const;
    Model Awning(float width) const;

    Model Chimney() const;
    Model Flag() const;

private:
    Model GableRoof(float width, float depth, float rise) const;
    Model FlatRoof(float width, float depth) const;

    const Theme& m_theme;
    int m_style;
    Colour m_wall, m_roof;
    meshes::Roof m_roofShape;
};

}  // namespace meshes
