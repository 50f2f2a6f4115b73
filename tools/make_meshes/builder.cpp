#include "builder.h"

#include "palette.h"

namespace meshes {

namespace {

// How far a sticker stands off the wall that it is on.
constexpr float k_gap = 0.005f;

template <class T>
T Pick(const std::vector<T>& from, int number) {
    return from[static_cast<std::size_t>(number) % from.size()];
}

}  // namespace

Builder::Builder(const Theme& theme, int style)
    : m_theme(theme),
      m_style(style),
      m_wall(Pick(theme.walls, style)),
      m_roof(Pick(theme.roofs, style + style / 4)),
      m_roofShape(Pick(theme.roofShapes, style)) {}

Colour Builder::Accent() const { return Pick<Colour>({k_teal, k_red, k_blue, k_orange, k_pink, k_green}, m_style); }

Model Builder::Window(float width, float height) const {
    const bool isLit = m_theme.IsNight() || m_theme.IsSnowy();
    Model glass = Sticker(Rectangle(width, height), m_theme.glass).At(0, 0, 2 * k_gap);
    for (Corner& corner : glass.faces[0].corners) {
        if (corner.place.y < 0) corner.colour = isLit ? corner.colour.Mixed(k_orange, 0.5f) : corner.colour.Mixed(0xD8F6FF, 0.55f);
    }
    if (m_theme.IsNight()) return glass.As(Kind::Glow);
    const bool hasShutters = m_theme.land == Land::Hills;
    const Model frame =
        hasShutters ? Sticker(Rectangle(width + 0.11f, height), 0x4F9A8A) : Sticker(Rectangle(width + 0.05f, height + 0.05f), k_white);
    return frame.At(0, 0, k_gap) + glass.As(isLit ? Kind::Glow : Kind::Body);
}

Model Builder::Door() const {
    const Outline arch{{-0.08f, -0.13f}, {0.08f, -0.13f}, {0.08f, 0.07f}, {0.04f, 0.13f}, {-0.04f, 0.13f}, {-0.08f, 0.07f}};
    return Sticker(arch, Accent().Darker(0.15f)).At(0, 0, k_gap) + Box(0.24f, 0.03f, 0.07f, k_white).At(0, -0.14f, 0.03f);
}

Model Builder::Clock(float radius) const {
    const Model hands =
        Sticker({{-0.07f, -0.07f}, {0.5f, -0.07f}, {0.5f, 0.07f}, {0.07f, 0.07f}, {0.07f, 0.7f}, {-0.07f, 0.7f}}, k_ink).Scaled(radius);
    const Kind dial = m_theme.IsNight() || m_theme.IsSnowy() ? Kind::Glow : Kind::Body;
    return Biscuit(Circle(radius * 1.2f, 12), 0.03f, k_gold) + Sticker(Circle(radius, 12), k_white).At(0, 0, 0.02f).As(dial) +
           hands.At(0, 0, 0.026f);
}

Model Builder::Awning(float width) const {
    constexpr int k_stripes = 7;
    Model awning;
    for (int i = 0; i < k_stripes; ++i) {
        const Model stripe =
            Patch(Rectangle(width / k_stripes, 0.17f), i % 2 ? Colour(k_white) : Accent()).At(0, 0, 0.085f).Turned(28, 0, 0) +
            Sticker(Rectangle(width / k_stripes, 0.04f), i % 2 ? Colour(k_white) : Accent()).At(0, -0.1f, 0.15f);
        awning += stripe.At(width * ((i + 0.5f) / k_stripes - 0.5f), 0, 0);
    }
    return awning;
}

Model Builder::Chimney() const {
    return Box(0.1f, 0.34f, 0.1f, m_wall.Darker(0.1f)) + Box(0.135f, 0.045f, 0.135f, k_white).Up(0.34f) +
           Patch(Rectangle(0.07f, 0.07f), k_navy).Up(0.39f);
}

Model Builder::Flag() const {
    return Cylinder(0.012f, 0.28f, k_white, 4) + Biscuit({{0, 0.15f}, {0.19f, 0.215f}, {0, 0.28f}}, 0.012f, Accent());
}

Model Builder::Walls(float width, float depth, int storeys) const {
    Model walls = Box(width, Height(storeys), depth, m_wall, 0.02f).Footed(Height(storeys) * 0.9f, 0.17f);
    for (int side = 0; side < 4; ++side) {
        const float length = side % 2 ? depth : width, out = (side % 2 ? width : depth) / 2;
        const int columns = length > 0.55f ? 2 : 1;
        for (int storey = side == 0 ? 1 : 0; storey < storeys; ++storey) {
            for (int column = 0; column < columns; ++column) {
                const bool isDark = m_theme.IsNight() && (m_style + side * 2 + storey * 3 + column * 4) % 5 == 0;
                const Model window = isDark ? Sticker(Rectangle(0.13f, 0.17f), m_wall.Darker(0.5f)).At(0, 0, k_gap) : Window();
                walls += window.At((column - (columns - 1) / 2.f) * length * 0.46f, 0.24f + k_storey * storey, out).Yawed(90.f * side);
            }
        }
    }
    return walls;
}

// A roof whose ridge runs from the front to the back. Three rows of tiles overlap on each side; snow lies on them as one blanket.
Model Builder::GableRoof(float width, float depth, float rise) const {
    const float half = width / 2;
    const vec2 peak(0, rise), eaves = glm::mix(peak, vec2(half, 0), 1 + 0.06f / half);
    const auto slope = [&](float from, float to, float thickness, float overhang, Colour colour) {
        const vec2 high = glm::mix(peak, eaves, from), low = glm::mix(peak, eaves, to);
        return Biscuit({high, low, low + vec2(0.012f, thickness), high + vec2(0, thickness * 0.6f)}, depth + overhang, colour).Paired();
    };
    Model roof =
        Biscuit({{-half, -0.02f}, {half, -0.02f}, peak}, depth, m_wall) + Window(0.08f, 0.09f).At(0, rise * 0.3f, depth / 2).Around(2);
    if (m_theme.IsSnowy()) {
        const Outline blanket{peak + vec2(0, 0.02f),
                              eaves + vec2(0, 0.035f),
                              eaves + vec2(0.03f, 0.11f),
                              peak + vec2(0.04f, 0.12f),
                              peak + vec2(-0.04f, 0.12f),
                              eaves * vec2(-1, 1) + vec2(-0.03f, 0.11f),
                              eaves * vec2(-1, 1) + vec2(0, 0.035f)};
        return roof + slope(0, 1, 0.045f, 0.08f, m_roof) + Biscuit(blanket, depth + 0.12f, k_snow, 0.015f);
    }
    for (int row = 0; row < 3; ++row) roof += slope(row / 3.f, (row + 1) / 3.f, 0.06f, 0.1f, m_roof.Darker(0.07f * row));
    return roof + Box(0.06f, 0.04f, depth + 0.13f, m_roof.Lighter(0.3f)).Up(rise + 0.015f);
}

Model Builder::FlatRoof(float width, float depth) const {
    const Colour rim = m_theme.IsNight() ? m_wall.Lighter(0.25f) : Colour(k_white);
    const Model deck = Box(width + 0.06f, 0.07f, depth + 0.06f, rim, 0.015f).Up(-0.02f) +
                       Patch(Rectangle(width - 0.06f, depth - 0.06f), m_roof).Up(0.055f);
    const Model tank = Cylinder(0.09f, 0.17f, m_wall.Mixed(k_wood, 0.5f), 8) + Cone(0.11f, 0.07f, rim, 8).Up(0.17f);
    const Model skylight = Hip({0.2f, 0.26f}, {0, 0.16f}, 0.08f, m_theme.glass).As(m_theme.IsNight() ? Kind::Glow : Kind::Body);
    if (width < 0.55f) return deck + tank.Up(0.05f);
    const Model sign = Hoop(0.1f, 0.018f, Accent().Lighter(0.3f), 8).Turned(60, 0, 0).Up(0.11f).As(Kind::Glow);
    return deck + skylight.At(-width * 0.2f, 0.05f, depth * 0.1f) +
           (m_theme.IsNight() && m_style % 2 ? sign : tank).At(width * 0.22f, 0.05f, -depth * 0.15f);
}

Model Builder::Spire(float radius, float height, int sides) const {
    const Model spire = Lathe({{radius, 0}, {radius * 0.55f, height * 0.3f}, {0, height}}, m_roof, sides).Faceted();
    const Model knob = Ball(0.035f, k_gold, 5).Up(height);
    if (m_theme.IsSnowy()) return spire + knob + Lathe({{radius * 1.06f, 0}, {radius * 0.58f, height * 0.32f}}, k_snow, sides).Faceted();
    return knob + (m_roofShape == Roof::Tent ? spire.Striped(sides, {m_roof, k_white}) : spire);
}

Model Builder::Roof(float width, float depth, meshes::Roof shape) const {
    const vec2 eaves(width + 0.12f, depth + 0.12f);
    const float narrow = std::min(eaves.x, eaves.y);
    const Model cornice = Box(eaves.x, 0.04f, eaves.y, m_roof.Darker(0.2f)).Up(-0.03f);
    switch (shape) {
        case Roof::Gable: return GableRoof(width, depth, width * 0.42f);
        case Roof::Steep: return GableRoof(width, depth, width * 0.62f);
        case Roof::Flat: return FlatRoof(width, depth);
        case Roof::Hip: {
            Model rows = cornice;
            for (int row = 0; row < 3; ++row) {
                rows += Hip(eaves - narrow * row / 3, glm::max(eaves - narrow * (row + 1.f) / 3, 0.f), narrow * 0.1f,
                            m_roof.Darker(0.07f * (2 - row)))
                            .Up(narrow * 0.115f * row + 0.01f);
                if (row > 0)
                    rows += Hip(eaves - narrow * row / 3, eaves - narrow * row / 3, narrow * 0.015f, m_roof.Darker(0.35f))
                                .Up(narrow * (0.115f * row - 0.015f) + 0.01f);
            }
            return rows;
        }
        case Roof::Mansard: {
            const Model dormer =
                Box(0.17f, 0.17f, 0.14f, m_theme.IsNight() ? m_wall : Colour(k_white)) + Window(0.09f, 0.1f).At(0, 0.09f, 0.07f);
            return cornice + Hip(eaves - 0.04f, eaves - 0.26f, 0.24f, m_roof) +
                   Hip(eaves - 0.22f, eaves - narrow, 0.1f, m_roof.Lighter(0.14f)).Up(0.24f) +
                   dormer.At(0, 0.02f, depth / 2 - 0.05f).Around(2);
        }
        case Roof::Tent: {
            const float radius = glm::length(eaves) * 0.44f;
            const Model tent =
                Lathe({{radius, -0.07f}, {radius, 0.01f}, {radius * 0.45f, radius * 0.36f}, {0, radius * 0.95f}}, m_roof, 12);
            return tent.Striped(12, {m_roof, k_white}).Faceted() + Flag().Up(radius * 0.9f);
        }
    }
    return {};
}

Model Builder::House(float width, float depth, int storeys) const {
    const Model entrance = width > 0.55f ? Door().At(-width * 0.2f, 0.14f, depth / 2) + Window().At(width * 0.23f, 0.24f, depth / 2)
                                         : Door().At(0, 0.14f, depth / 2);
    return Walls(width, depth, storeys) + entrance + Roof(width, depth).Up(Height(storeys));
}

}  // namespace meshes
