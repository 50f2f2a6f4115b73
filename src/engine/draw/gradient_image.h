#pragma once

#include <vector>

#include "engine/draw/graphic.h"

namespace engine {

// A widget whose colour changes evenly from top to bottom: a ground for whole screens, where a picture would be large.
class GradientImage : public Graphic {
public:
    void Describe(Fields& f) override;

protected:
    void Build(Shape& shape, const Rect& rect, float pixelsPerUnit) override;

private:
    std::vector<Colour> m_steps;  // the colours from top to bottom, at equal distances
};

}  // namespace engine
