// play_level FILE… [--seed N] [--fps N] [--moves "Swap (3,4) Up; Press (2,0)"] [--show] [--json]
// Plays levels without a window: by the engine's own autoplay, or by the moves given. The same seed gives the same game.
//
// play_level FILE… --tries 50
// Tells how often an ordinary player wins each of them, and how many moves he needs: the way to tune a level.
#include <cmath>
#include <fstream>
#include <iostream>

#include "app/qa/autobot/autobot_settings.h"
#include "app/qa/autobot/best_move_player.h"
#include "engine/app/engine.h"
#include "engine/base/enum_names.h"
#include "engine/base/text.h"
#include "match3/core/levels/headless_match.h"
#include "match3/core/levels/level_file.h"
#include "match3/core/levels/match_content.h"
#include "match3/core/objectives/objectives_progress.h"

namespace {

using namespace match3;

constexpr int k_maxFrames = 60 * 60 * 60;  // an hour of play

struct Arguments {
    std::vector<std::string> files;
    std::uint64_t seed = 1;
    float framesPerSecond = 60;
    int tries = 0;
    std::optional<std::string> moves;
    bool show = false;
    bool json = false;
};

Arguments ReadArguments(int count, char** texts) {
    Arguments arguments;
    for (int i = 1; i < count; ++i) {
        const std::string text = texts[i];
        const auto next = [&] {
            if (++i == count) throw engine::Error(text + " needs a value");
            return std::string(texts[i]);
        };
        if (text == "--seed") {
            arguments.seed = std::stoull(next());
        } else if (text == "--fps") {
            arguments.framesPerSecond = std::stof(next());
        } else if (text == "--tries") {
            arguments.tries = std::stoi(next());
        } else if (text == "--moves") {
            arguments.moves = next();
        } else if (text == "--show") {
            arguments.show = true;
        } else if (text == "--json") {
            arguments.json = true;
        } else if (text.starts_with("--")) {
            throw engine::Error("There is no option " + text);
        } else {
            arguments.files.push_back(text);
        }
    }
    if (arguments.files.empty())
        throw engine::Error("play_level FILE... [--seed N] [--fps N] [--moves TEXT] [--show] [--json] [--tries N]");
    return arguments;
}

// Prints each move with the board that it leaves.
class MovePrinter : public engine::Living {
public:
    explicit MovePrinter(HeadlessMatch& match) : m_match(match) {
        match.Session().CommandProcessedEvent.Add(this, &MovePrinter::OnCommandProcessed);
        std::cout << match.DrawBoard() << std::endl;
    }

    void PrintBoard() {
        if (!std::exchange(m_hasMoved, false)) return;
        std::cout << m_match.DrawBoard() << std::endl;
    }

private:
    void OnCommandProcessed(const IGridCommand& command) {
        PrintBoard();
        std::cout << command.ToText() << std::endl;
        m_hasMoved = true;
    }

    HeadlessMatch& m_match;
    bool m_hasMoved = false;
};

void PlayLevel(HeadlessMatch& match, const Arguments& arguments) {
    std::vector<std::string> moves = arguments.moves ? engine::Split(*arguments.moves, ';') : std::vector<std::string>();
    std::erase_if(moves, [](const std::string& move) { return move.find_first_not_of(' ') == move.npos; });
    std::optional<MovePrinter> printer;
    if (arguments.show) printer.emplace(match);
    std::size_t played = 0;
    while (match.Outcome() == MatchOutcome::Playing && match.Frames() < k_maxFrames) {
        match.RunFrame();
        if (!match.IsWaitingForMove()) continue;
        if (printer) printer->PrintBoard();
        if (!arguments.moves) continue;
        if (played == moves.size()) break;
        match.Play(ParseGridCommand(moves[played++]));
    }
    if (printer) printer->PrintBoard();
}

engine::Value Describe(const std::string& file, const LevelData& level, const HeadlessMatch& match) {
    const MatchOutcome outcome = match.Outcome();
    engine::Value objectives = engine::Value::Object();
    for (const auto& objective : level.objectives) {
        objectives.Set(objective->Context(), match.Session().Objectives().GetRemainingQuantityForObjectiveType(objective->Context()));
    }
    engine::Value result;
    result.Set("File", file);
    result.Set("Result", outcome == MatchOutcome::Playing ? "Unfinished" : engine::EnumName(outcome));
    result.Set("MovesLeft", match.Session().Moves());
    result.Set("ObjectivesLeft", objectives);
    result.Set("Frames", match.Frames());
    result.Set("Seconds", std::round(match.Session().Time() * 10) / 10);
    return result;
}

void Print(const engine::Value& result, bool asJson) {
    if (asJson) {
        std::cout << engine::WriteJson(result) << std::endl;
        return;
    }
    std::cout << result.Find("File")->AsText() << ":";
    for (const engine::Value::Member& member : result.AsObject()) {
        if (member.name != "File") std::cout << "  " << member.name << " " << engine::WriteJson(member.value);
    }
    std::cout << std::endl;
}

// How many moves an ordinary player needs, in order; more than the level allows where it takes him so many.
std::vector<int> MovesNeeded(const LevelData& original, const MatchContent& content, int tries) {
    constexpr int k_moves = 70;
    const auto settings = content.Assets().Load<qa::AutobotSettings>(qa::AutobotSettings::k_path);
    settings->ScoreWeights = qa::ScoreWeights::k_ordinaryPlayer;
    LevelData level = original;
    level.numMoves = k_moves;

    std::vector<int> needed;
    for (int seed = 1; seed <= tries; ++seed) {
        HeadlessMatch match(content, level, {.seed = static_cast<std::uint64_t>(seed), .autoplay = false});
        qa::BestMovePlayer player(*settings);
        while (match.Outcome() == MatchOutcome::Playing && match.Frames() < k_maxFrames) {
            match.RunFrame();
            if (match.IsWaitingForMove()) player.TryPlayMove(match.Session());
        }
        needed.push_back(k_moves - match.Session().Moves());
    }
    std::ranges::sort(needed);
    return needed;
}

void TellHowHardItIs(const std::string& file, const LevelData& level, const MatchContent& content, int tries) {
    const std::vector<int> needed = MovesNeeded(level, content, tries);
    const auto won = std::ranges::upper_bound(needed, level.numMoves) - needed.begin();
    std::cout << file << ": won " << won << " of " << tries << " with " << level.numMoves << " moves; a quarter of the tries need "
              << needed[tries / 4] << " at most, half " << needed[tries / 2] << ", three quarters " << needed[tries * 3 / 4] << std::endl;
}

LevelData LoadLevel(const std::string& file) {
    std::ifstream stream(file, std::ios::binary);
    if (!stream) throw engine::Error("there is no such file");
    return ReadLevel(std::string(std::istreambuf_iterator<char>(stream), {}));
}

}  // namespace

int main(int count, char** texts) {
    try {
        const Arguments arguments = ReadArguments(count, texts);
        if (arguments.tries > 0) engine::SetLowestLogLevel(engine::LogLevel::Warning);  // the player tells of each move
        engine::Engine engine({.isOffscreen = true, .isSilent = true, .seed = 1});
        const MatchContent content(engine.GetAssets());
        bool areAllSound = true;
        for (const std::string& file : arguments.files) {
            try {
                const LevelData level = LoadLevel(file);
                if (arguments.tries > 0) {
                    TellHowHardItIs(file, level, content, arguments.tries);
                    continue;
                }
                HeadlessMatch match(content, level,
                                    {.seed = arguments.seed, .frame = 1 / arguments.framesPerSecond, .autoplay = !arguments.moves});
                PlayLevel(match, arguments);
                Print(Describe(file, level, match), arguments.json);
            } catch (const std::exception& error) {
                std::cerr << file << ": " << error.what() << std::endl;
                areAllSound = false;
            }
        }
        return areAllSound ? 0 : 1;
    } catch (const std::exception& error) {
        std::cerr << error.what() << std::endl;
        return 2;
    }
}
