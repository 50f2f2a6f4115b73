#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "app/qa/autobot/move_option_forecast.h"
#include "app/qa/autobot/objective_cache.h"
#include "engine/base/ref.h"

namespace match3 {
class ColorMatchSwapMoveOption;
class IEntity;
class IMoveOption;
class PressMoveOption;
class SpecialSwapMoveOption;
}  // namespace match3

namespace qa {

// Chooses the move that promises most for the level's objectives.
class MoveOptionForecaster {
public:
    // The settings must outlive this object.
    explicit MoveOptionForecaster(const AutobotSettings& settings) : m_settings(settings), m_objectiveCache(settings) {}

    // The best move. Of equally good ones it is the last; the first of all when nothing can be said of any. None only when there are no
    // moves.
    engine::Maybe<match3::IMoveOption> GetMoveOptionWithHighestScoringForecast(match3::IMatchGameSession& session, match3::IGrid& grid,
                                                                               const std::vector<match3::IMoveOption*>& moveOptions);
    // What the move that was chosen last is expected to do, if anything could be said of it.
    const std::optional<MoveOptionForecast>& LastSelectedForecast() const { return m_lastSelectedForecast; }

private:
    std::optional<MoveOptionForecast> CreateForecastForMoveOption(const match3::IMoveOption& option, match3::IGrid& grid);
    std::optional<MoveOptionForecast> ForecastPress(const match3::PressMoveOption& press) const;
    MoveOptionForecast ForecastSpecialSwap(const match3::SpecialSwapMoveOption& swap, match3::IGrid& grid) const;
    std::optional<MoveOptionForecast> ForecastColourSwap(const match3::ColorMatchSwapMoveOption& swap, match3::IGrid& grid);

    bool IsSpecialTokenAtCoordinates(const match3::IGrid& grid, match3::GridCoordinates cell) const;
    void ForecastObjectivesAffectedBySpecialActivation(match3::IEntity& piece, match3::GridCoordinates origin, match3::IGrid& grid,
                                                       MoveOptionForecast& forecast) const;
    // The cells that a special piece would clear if it went off at `origin`; none for a type that the bot doesn't know.
    std::vector<match3::GridCoordinates> CellsHitBySpecial(match3::IEntity& piece, match3::GridCoordinates origin,
                                                           match3::IGrid& grid) const;
    std::vector<match3::GridCoordinates> CellsHitByColourBomb(match3::IEntity& piece, match3::IGrid& grid) const;

    const AutobotSettings& m_settings;
    ObjectiveCache m_objectiveCache;
    std::vector<match3::GridCoordinates> m_temporaryMatchCoordinates;  // kept between calls, so that its memory is used again
    std::optional<MoveOptionForecast> m_lastSelectedForecast;
};

}  // namespace qa
