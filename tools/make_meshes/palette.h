#pragma once

// The colours of the levels' art.
namespace meshes {

constexpr int k_white = 0xFFFDF2, k_cream = 0xFFF1CF, k_ink = 0x1B2147, k_navy = 0x3A4766, k_steel = 0x9AA6CF, k_stone = 0xC9C3C8;
constexpr int k_red = 0xF0443F, k_pink = 0xFF4D6D, k_rose = 0xFF9DB8, k_coral = 0xFF7A5A, k_orange = 0xFF9438, k_gold = 0xFFC53A;
constexpr int k_yellow = 0xFFDB4A, k_green = 0x55C25A, k_teal = 0x2FB8AE, k_sky = 0x8FD8F5, k_blue = 0x3585EE, k_violet = 0x9457E0;
constexpr int k_wood = 0xC98443, k_bark = 0x7A5236, k_sand = 0xF7E2BE, k_snow = 0xEAF2FD, k_lamplight = 0xFFDC85;

}  // namespace meshes
