#pragma once

#include "output.h"

namespace meshes {

struct Theme;

// Tiles, what stands on them, and the dice.
void MakeBoard(const Output& out);
void MakeThrows(const Output& out);
void MakeTokens(const Output& out);
// Cars and the tram.
void MakeVehicles(const Output& out);

// For each city.
void MakeBuildings(const Output& out, const Theme& theme);
void MakeProps(const Output& out, const Theme& theme);
void MakeLandscape(const Output& out, const Theme& theme);

// Its axle runs along x, through the origin.
Model Wheel(float radius, float width, Colour hub, int sides = 12);

}  // namespace meshes
