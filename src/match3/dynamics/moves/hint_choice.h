#pragma once

#include <string>
#include <vector>

#include "engine/base/ordered.h"
#include "engine/base/ref.h"
#include "match3/core/grid/grid_coordinates.h"

namespace match3 {

class ColorMatchSwapMoveOption;
class HintServiceSettingsSO;
class IGrid;
class SwapMoveOption;
struct HintVisualisationSetting;

// A move that may be shown to the player, and how.
struct PotentialHint {
    engine::Ref<const SwapMoveOption> move;
    const HintVisualisationSetting* visualisationSetting = nullptr;

    // Whether the move is still possible and, if it was to make a match, still makes one. The board also changes without a move, as
    // by pieces that are bought; then what was a match may be a swap with a special.
    bool IsStillThere() const;
    // The cells of the match that the move makes, or the two that change places.
    std::vector<GridCoordinates> Cells() const;
};

// Finds the moves that are worth a hint: those of the first of the settings' buckets for which the board has any.
class HintChoice {
public:
    HintChoice(IGrid& grid, const HintServiceSettingsSO& settings);

    std::vector<PotentialHint> Choose();

private:
    using MovesByKey = engine::OrderedMap<std::string, std::vector<const SwapMoveOption*>>;

    MovesByKey SortMoves() const;
    // The key of a move's kind in the settings; empty for a move that is never hinted.
    std::string KeyOf(const SwapMoveOption& move) const;
    // The place of the best special in the settings' order.
    int PriorityOf(const std::vector<std::string>& specials) const;
    bool IsRuledOut(const SwapMoveOption& move) const;
    bool HasDisqualifyingDestination(const ColorMatchSwapMoveOption& move) const;
    bool Overlaps(const ColorMatchSwapMoveOption& a, const ColorMatchSwapMoveOption& b) const;

    IGrid& m_grid;
    const HintServiceSettingsSO& m_settings;
    std::vector<const HintVisualisationSetting*> m_settingsByPriority;
    std::vector<PotentialHint> m_chosen;
};

}  // namespace match3
