#pragma once

#include <glm/vec2.hpp>
#include <glm/vec4.hpp>
#include <memory>
#include <string>

#include "engine/assets/asset.h"
#include "engine/draw/pictures/atlas.h"

namespace engine {

class Drawing;
struct Pixels;

// A picture that widgets and sprite renderers show: an SVG drawing, sharp at every size, or a PNG. The drawing's root
// element may say more:
//
//     <svg width="96" height="96" data-border="24 24 24 24" data-pivot="0.5 0" data-pixels-per-unit="96">
//
// the borders (left, bottom, right, top) that keep their size when the sprite is stretched, the point that lies on the
// object's position, and how many pixels are one unit of the world. A soft one may have data-largest="200": it is drawn no
// larger, and enlarged where it is shown.
class Sprite : public Asset {
public:
    static constexpr float k_pixelsPerUnit = 100;

    Sprite(Drawing& drawing, std::string bytes, bool isSvg);
    // Makes a sprite from a picture at run time, such as a player's portrait.
    Sprite(Drawing& drawing, Pixels pixels);
    ~Sprite() override;

    // The sprite in place of a missing one; visible, so that it is noticed.
    static std::shared_ptr<Sprite> Placeholder(Drawing& drawing);

    // WithBorder and CutOut make cheap sprites that share another one's picture, with the pivot in the centre and the usual pixels
    // per unit.
    static std::shared_ptr<Sprite> WithBorder(std::shared_ptr<const Sprite> whole, glm::vec4 border);
    // A sprite of a part, in pixels from the lower left corner, as far as the picture reaches. An empty rectangle means all of it.
    static std::shared_ptr<Sprite> CutOut(std::shared_ptr<const Sprite> whole, glm::vec2 corner, glm::vec2 size);

    // The size in pixels of the drawing.
    glm::vec2 Size() const { return m_size; }
    // The borders: left, bottom, right, top.
    glm::vec4 Border() const { return m_border; }
    bool HasBorder() const { return m_border != glm::vec4(0); }
    glm::vec2 Pivot() const { return m_pivot; }
    float PixelsPerUnit() const { return m_pixelsPerUnit; }

    // The picture drawn so large that one of its own pixels covers `scale` pixels of the screen, or a little larger.
    AtlasPicture At(float scale) const;
    // The whole picture, drawn in that size. Throws when it is damaged.
    Pixels Draw(glm::ivec2 size) const;
    // The picture in its own size, for the world: there its size on the screen changes all the time.
    AtlasPicture AsAuthored(PictureUse use = PictureUse::InPerspective) const;

private:
    struct Source;

    Sprite(std::shared_ptr<const Sprite> whole, glm::vec2 corner, glm::vec2 size);

    AtlasPicture AddTo(Atlas& atlas, glm::ivec2 size, PictureUse use = PictureUse::OnScreen) const;

    Drawing& m_drawing;
    std::shared_ptr<Source> m_source;       // none in a part of another sprite; the source's painter may hold it longer
    std::shared_ptr<const Sprite> m_whole;  // the sprite that this one is a part of; none in a whole one
    glm::vec2 m_corner{0};
    glm::vec2 m_size{0};
    glm::vec4 m_border{0};
    glm::vec2 m_pivot{0.5f};
    float m_pixelsPerUnit = k_pixelsPerUnit;
    float m_largest = Atlas::k_largestPicture;  // the largest side in which the picture is drawn, in pixels
    mutable std::vector<AtlasPicture> m_drawn;  // the picture as drawn for the screen, once for each size
    mutable AtlasPicture m_inPerspective, m_repeated;
};

}  // namespace engine
