#pragma once

#include <vector>

#include "engine/assets/asset.h"
#include "match3/core/grid/grid_coordinates.h"

namespace match3 {

// Cells for pieces of one colour, arranged so that one swap makes a match of them.
class LookAheadPattern {
public:
    LookAheadPattern() = default;
    // Makes a pattern without a swap.
    explicit LookAheadPattern(std::vector<GridCoordinates> points) : m_points(std::move(points)) {}

    const std::vector<GridCoordinates>& Points() const { return m_points; }
    bool HasSwap() const { return m_points.size() > 1; }
    GridCoordinates SwapSource() const { return m_swapSource; }
    Direction SwapDirection() const { return m_swapDirection; }
    // The cells beside, above and below the points. Empty until they are asked for.
    const std::vector<GridCoordinates>& SurroundingPoints() const { return m_surroundingPoints; }
    void RefreshSurroundingPoints();

    // Turns and mirrors the pattern in one of eight ways.
    LookAheadPattern CreateVariant(int variant) const;
    // Patterns are equal whatever the order of their points.
    friend bool operator==(const LookAheadPattern& a, const LookAheadPattern& b);

    void Describe(engine::Fields& f);

private:
    std::vector<GridCoordinates> m_points;
    GridCoordinates m_swapSource;
    Direction m_swapDirection = Direction::Up;
    std::vector<GridCoordinates> m_surroundingPoints;
};

class ILookAheadPatterns {
public:
    virtual ~ILookAheadPatterns() = default;
    virtual const std::vector<LookAheadPattern>& Patterns() const = 0;
};

// Authored patterns, each in all its different variants.
class LookAheadPatternsSO : public engine::Asset, public ILookAheadPatterns {
public:
    const std::vector<LookAheadPattern>& Patterns() const override { return m_patternsWithVariants; }
    void RefreshVariantsAndSurroundingPoints();

    void Describe(engine::Fields& f) override;
    void OnLoaded() override { RefreshVariantsAndSurroundingPoints(); }

private:
    std::vector<LookAheadPattern> m_patterns;
    std::vector<LookAheadPattern> m_patternsWithVariants;
};

}  // namespace match3
