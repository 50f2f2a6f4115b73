#pragma once

#include <optional>
#include <vector>

#include "app/qa/autobot/move_option_forecast.h"
#include "app/qa/autobot/move_option_forecaster.h"
#include "engine/base/living.h"
#include "engine/base/ordered.h"
#include "engine/base/random.h"
#include "engine/base/ref.h"

namespace qa {

// Plays a level move by move, with nothing but what a player could do.
class BestMovePlayer {
public:
    // Both arguments must outlive the player. With `eyes`, a source of chance, it sees only about a third of the possible moves
    // each time, otherwise all of them.
    explicit BestMovePlayer(const AutobotSettings& settings, engine::Maybe<engine::Random> eyes = {})
        : m_settings(settings), m_eyes(eyes), m_moveOptionForecaster(settings) {}

    // Plays the move that promises most, if the board can say now which there are. Answers what it expects of it, if anything.
    std::optional<MoveOptionForecast> TryPlayMove(match3::IMatchGameSession& session);

private:
    std::vector<match3::IMoveOption*> TryGetValidMoves(match3::IMatchGameSession& session);

    const AutobotSettings& m_settings;
    const engine::Maybe<engine::Random> m_eyes;
    MoveOptionForecaster m_moveOptionForecaster;
    engine::Ref<match3::IMatchGameSession> m_session;  // the level in which m_executedMoves were played
    engine::OrderedSet<const match3::IMoveOption*> m_executedMoves;
};

}  // namespace qa
