#pragma once

#include <array>
#include <string>

#include "model.h"

namespace meshes {

enum class Land { Town, Harbour, Park, Evening, Snow, Hills, Funfair };
enum class Roof { Gable, Steep, Hip, Mansard, Flat, Tent };

// What makes a city its own: the same houses, trees and ground, in other colours and under other roofs.
struct Theme {
    Land land;
    std::string name;
    std::vector<Colour> walls, roofs;
    std::vector<Roof> roofShapes;
    Colour glass;
    std::array<Colour, 3> leaves;
    Colour grass, paving, road, avenue, water;

    bool IsNight() const { return land == Land::Evening; }
    bool IsSnowy() const { return land == Land::Snow; }
};

const std::vector<Theme>& Themes();

}  // namespace meshes
