#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "match3/core/levels/level_data.h"
#include "match3/core/session/match_game_session.h"

namespace match3 {

class IEntityViewFactory;
class IMatchGameRegulator;
class MatchContent;

enum class MatchOutcome { Playing, Won, Lost };

// Plays one level without a window, frame by frame: for tools, tests and benchmarks. The same seed gives the same game.
class HeadlessMatch {
public:
    static constexpr float k_frame = 1.f / 60;  // seconds

    struct Options {
        std::uint64_t seed = 1;
        float frame = k_frame;  // how long each frame lasts, in seconds: longer on a slow phone
        // Whether the engine picks the best move itself; otherwise only commands are played.
        bool autoplay = true;
        // Limits how long moves are evaluated in a frame. Without a clock all are, so that games can be repeated.
        const engine::IDeviceClock* clock = nullptr;
        // Makes the views of a match that is shown in a scene, which somebody else runs. The game is the same.
        std::function<IEntityViewFactory&(MatchLife&)> views;
        // How the colours of new pieces lean; without it they are left to chance.
        std::function<IMatchGameRegulator&(MatchLife&, IMatchGameSession&)> regulator;
    };

    // The content and the level must outlive the match. A level that cannot be played is an error.
    HeadlessMatch(const MatchContent& content, const LevelData& level, Options options);
    HeadlessMatch(const MatchContent& content, LevelData&& level, Options options) = delete;
    ~HeadlessMatch();

    void RunFrame();
    int Frames() const { return m_frames; }

    MatchOutcome Outcome() const;
    // Whether the board rests and takes a move.
    bool IsWaitingForMove() const;
    void Play(std::unique_ptr<IGridCommand> command);

    MatchGameSession& Session() const;
    std::size_t BytesUsed() const;

    // Draws the board, the top row first: a letter for each colour, '-' and '|' for line bombs, '@' for area, '+' for target and '*' for
    // colour bombs, '#' for anything else, '.' for an empty cell.
    std::string DrawBoard() const;

private:
    struct World;

    std::unique_ptr<World> m_world;
    float m_frame;
    int m_frames = 0;
};

// Makes a command of its text: "Swap (3,4) Up", "Press (2,0)".
std::unique_ptr<IGridCommand> ParseGridCommand(std::string_view text);

}  // namespace match3
