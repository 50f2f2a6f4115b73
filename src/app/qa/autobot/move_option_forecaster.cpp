/*
 * Rates the offered moves without playing them and returns the one with the best score. A
 * selection first refreshes the objective cache, then turns each option into a forecast according
 * to its kind: special swap, press or colour swap. For swaps, the cells that would be hit are
 * worked out here, and the cache adds those that count towards an objective to the forecast. The
 * swap forecasts read the cache, so they are only meaningful after the refresh at the start of a
 * selection. The winning forecast is kept for callers who want to know why a move was chosen.
 */
#include "app/qa/autobot/move_option_forecaster.h"

#include <algorithm>
#include <fmt/core.h>

#include "app/qa/autobot/autobot_settings.h"
#include "engine/base/log.h"
#include "engine/base/type_name.h"
#include "match3/core/entities/entity_tracker.h"
#include "match3/core/entities/entity_unit.h"
#include "match3/core/entities/pressable.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_location.h"
#include "match3/dynamics/moves/swapping.h"
#include "match3/specials/bombs/damage_pattern.h"
#include "match3/specials/pieces/special_module.h"
#include "match3/specials/pieces/special_swap.h"

namespace qa {

using match3::GridCoordinates;
using match3::IEntityUnit;

// Looks through all units in the cell, so a piece counts even if it shares the cell with others.
static bool HoldsPieceOfType(const match3::IGridLocation& location, const std::string& entityType) {
    return std::ranges::any_of(location.AllUnits(), [&](const IEntityUnit* unit) { return unit->Entity().EntityType() == entityType; });
}

engine::Maybe<match3::IMoveOption> MoveOptionForecaster::GetMoveOptionWithHighestScoringForecast(
    match3::IMatchGameSession& session, match3::IGrid& grid, const std::vector<match3::IMoveOption*>& moveOptions) {
    if (moveOptions.empty()) {
        engine::WriteLog(engine::LogLevel::Error,
                         "[MoveOptionForecaster::GetMoveOptionWithHighestScoringForecast] No move options supplied for forecasting");
        return {};
    }
    // The board has changed since the last move, and old cells would give wrong distances and
    // hits. Once per selection is enough, as rating the options plays nothing.
    m_objectiveCache.RefreshCache(grid, session);

    // A move without a forecast scores -1, which is below this start, so it can't displace the
    // first option or an earlier winner.
    int bestScore = 0;
    match3::IMoveOption* bestOption = moveOptions.front();
    std::optional<MoveOptionForecast> bestForecast;
    for (match3::IMoveOption* option : moveOptions) {
        std::optional<MoveOptionForecast> forecast = CreateForecastForMoveOption(*option, grid);
        const int score = forecast ? forecast->GetScore(m_settings.ScoreWeights) : -1;
        // Only a lower score is skipped, so a tie goes to the later option: of the scores 12, 20
        // and 20 the third wins.
        if (score < bestScore) continue;
        bestScore = score;
        bestOption = option;
        bestForecast = std::move(forecast);
    }
    if (bestForecast) {
        engine::WriteLog(engine::LogLevel::Info,
                         fmt::format("[MoveOptionForecaster::GetMoveOptionWithHighestScoringForecast] Selected: {} {}",
                                     bestForecast->GetDescription(), bestScore));
        // Moved only now, because the log line above still reads it.
        m_lastSelectedForecast = std::move(bestForecast);
    }
    return bestOption;
}

// The dynamic type of the option picks the forecast. An unknown kind is logged and gives none, so
// it stays selectable but ranks behind every move that scores 0 or more.
std::optional<MoveOptionForecast> MoveOptionForecaster::CreateForecastForMoveOption(const match3::IMoveOption& option,
                                                                                    match3::IGrid& grid) {
    if (const auto* swap = dynamic_cast<const match3::SpecialSwapMoveOption*>(&option)) return ForecastSpecialSwap(*swap, grid);
    if (const auto* press = dynamic_cast<const match3::PressMoveOption*>(&option)) return ForecastPress(*press);
    if (const auto* swap = dynamic_cast<const match3::ColorMatchSwapMoveOption*>(&option)) return ForecastColourSwap(*swap, grid);
    engine::WriteLog(engine::LogLevel::Error,
                     fmt::format("[MoveOptionForecaster::CreateForecastForMoveOption] Failed to determine type of move: {}",
                                 engine::SimpleTypeName(typeid(option))));
    return {};
}

MoveOptionForecast MoveOptionForecaster::ForecastSpecialSwap(const match3::SpecialSwapMoveOption& swap, match3::IGrid& grid) const {
    match3::IEntity& piece = swap.Swappable().Entity();
    // The piece goes off where it lands, not where it starts: a vertical line bomb swapped from x
    // = 3 to x = 4 clears column 4. Distance and hits are therefore measured from this cell.
    const GridCoordinates target = grid.Format().GetNeighbourCoordinates(swap.Coordinates(), swap.Direction());
    // Nothing has moved yet, so the target cell still holds the other piece of the swap; if that
    // is special too, the move earns the combination weight on top of the activation weight.
    MoveOptionForecast forecast{.IsSpecialCombo = IsSpecialTokenAtCoordinates(grid, target),
                                .IsSpecialActivation = true,
                                .DistanceFromNearestObjective = m_objectiveCache.GetDistanceToNearestObjective(target).value_or(0),
                                .Origin = swap.Coordinates(),
                                .EntityType = piece.EntityType(),
                                .SwapDirection = swap.Direction()};
    ForecastObjectivesAffectedBySpecialActivation(piece, target, grid, forecast);
    return forecast;
}

std::optional<MoveOptionForecast> MoveOptionForecaster::ForecastPress(const match3::PressMoveOption& press) const {
    const std::string& type = press.Pressable().Entity().EntityType();
    if (!m_settings.SpecialTokenIDs.IsSpecialToken(type)) return {};
    // No distance or objectives are worked out for a press, so its score is exactly the activation
    // weight.
    return MoveOptionForecast{.IsSpecialActivation = true, .Origin = press.Coordinates(), .EntityType = type};
}

std::optional<MoveOptionForecast> MoveOptionForecaster::ForecastColourSwap(const match3::ColorMatchSwapMoveOption& swap,
                                                                           match3::IGrid& grid) {
    const match3::EntityMatchResult* const match = swap.MatchResult();
    // Without a match result there is nothing to rate, and the move is ranked like one of an
    // unknown kind.
    if (!match) return {};
    const GridCoordinates target = grid.Format().GetNeighbourCoordinates(swap.Coordinates(), swap.Direction());
    // The token count is the size of the primary pattern, or 0 if the match has none. A board
    // without objectives gives distance 0, so nothing is deducted.
    MoveOptionForecast forecast{
        .CreatesSpecial = !match->Specials().empty(),
        .NumRegularTokensMatched = match->PrimarySpecification() ? match->PrimarySpecification()->gridPattern.Count() : 0,
        .DistanceFromNearestObjective = m_objectiveCache.GetDistanceToNearestObjective(target).value_or(0),
        .Origin = swap.Coordinates(),
        .EntityType = swap.Swappable().Entity().EntityType(),
        .SwapDirection = swap.Direction()};
    // The list is shared by all colour swaps and still holds the cells of the previous one, which
    // must not count for this move.
    m_temporaryMatchCoordinates.clear();
    swap.GetSpeculativeMatchEntityCoordinates(m_temporaryMatchCoordinates);
    // A match also touches the cells beside it, hence `true`. The forecast keeps a set, so an
    // objective reached from two matched cells counts once.
    for (const GridCoordinates cell : m_temporaryMatchCoordinates) {
        m_objectiveCache.ForecastObjectivesAffectedByEntityMatchAtLocation(grid, cell, match3::DamageReasonEnum::Match, true, forecast);
    }
    return forecast;
}

// The target of a swap may have no location on the grid; that gives false.
bool MoveOptionForecaster::IsSpecialTokenAtCoordinates(const match3::IGrid& grid, GridCoordinates cell) const {
    const auto location = grid.TryGetLocation(cell);
    return location && std::ranges::any_of(m_settings.SpecialTokenIDs.AllSpecialTokens,
                                           [&](const std::string& type) { return HoldsPieceOfType(*location, type); });
}

void MoveOptionForecaster::ForecastObjectivesAffectedBySpecialActivation(match3::IEntity& piece, GridCoordinates origin,
                                                                         match3::IGrid& grid, MoveOptionForecast& forecast) const {
    // A special hits just the cells in its pattern, so their neighbours are not looked at.
    for (const GridCoordinates cell : CellsHitBySpecial(piece, origin, grid)) {
        m_objectiveCache.ForecastObjectivesAffectedByEntityMatchAtLocation(grid, cell, match3::DamageReasonEnum::Special, false, forecast);
    }
}

// The result may hold cells outside the board: an offset of (-1, 0) from (0, 0) gives (-1, 0).
// That does no harm, because the cache ignores cells that it doesn't know as objectives. An area
// or colour bomb without a special module gives no cells.
std::vector<GridCoordinates> MoveOptionForecaster::CellsHitBySpecial(match3::IEntity& piece, GridCoordinates origin,
                                                                     match3::IGrid& grid) const {
    const SpecialTokenIDs& specials = m_settings.SpecialTokenIDs;
    const std::string& type = piece.EntityType();
    std::vector<GridCoordinates> cells;
    if (type == specials.VerticalLineBomb) {
        // On a board of height 9, a bomb at (4, 2) gives (4, 0) to (4, 8), its own cell included.
        for (int y = 0; y < grid.Height(); ++y) cells.push_back({origin.x, y});
    } else if (type == specials.HorizontalLineBomb) {
        for (int x = 0; x < grid.Width(); ++x) cells.push_back({x, origin.y});
    } else if (type == specials.AreaBomb && piece.Special()) {
        for (const match3::BlastRing* ring : piece.Special()->DamagePattern().Offsets()) {
            for (const GridCoordinates offset : *ring) cells.push_back(origin + offset);
        }
    } else if (type == specials.ColourBomb && piece.Special()) {
        return CellsHitByColourBomb(piece, grid);
    }
    return cells;
}

// The caller must have checked that the piece has a special module, as it is used here without a
// test. The place of the bomb doesn't matter: it hits every cell with a token of the most frequent
// unlocked colour.
std::vector<GridCoordinates> MoveOptionForecaster::CellsHitByColourBomb(match3::IEntity& piece, match3::IGrid& grid) const {
    std::vector<GridCoordinates> cells;
    const auto* const tracker = dynamic_cast<const match3::EntityColourTracker*>(piece.Special()->EntityTracker().Get());
    // A tracker of another type, or a colour without a token in the settings, leaves this null,
    // and the forecast then has no affected objectives.
    const std::string* const type = tracker ? m_settings.ColourTokenIDS.Find(tracker->GetUnlockedColourWithHighestFrequency()) : nullptr;
    if (!type) return cells;
    grid.ForEachLocation([&](const match3::IGridLocation& location) {
        if (HoldsPieceOfType(location, *type)) cells.push_back(location.Coordinates());
    });
    return cells;
}

}  // namespace qa
