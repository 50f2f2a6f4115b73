#pragma once

#include <array>

#include "output.h"

namespace meshes {

struct Theme;

// The plots of a block, x and z: four of the site on its south side, four of that on its west side, each in the order in which
// they are built on. The template WORLD/CITY/Quadrant puts its buildings there.
constexpr std::array<vec2, 8> k_plots{{{-2.02f, -3.08f},
                                       {-0.96f, -3.08f},
                                       {-3.08f, -3.08f},
                                       {-0.96f, -2.02f},
                                       {-3.08f, -2.02f},
                                       {-3.08f, -0.96f},
                                       {-2.02f, -0.96f},
                                       {-2.02f, -2.02f}}};
constexpr float k_blockHeight = 0.04f;

// Tiles, what stands on them, and the dice.
void MakeBoard(const Output& out);
void MakeThrows(const Output& out);
void MakeTokens(const Output& out);
// Cars and the tram.
void MakeVehicles(const Output& out);
void MakeOrnaments(const Output& out);

// For each city.
void MakeBuildings(const Output& out, const Theme& theme);
void MakeProps(const Output& out, const Theme& theme);
void MakeLandscape(const Output& out, const Theme& theme);

// Its axle runs along x, through the origin.
Model Wheel(float radius, float width, Colour hub, int sides = 12);

}  // namespace meshes
