#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <iostream>
#include <map>

#include "app/bootstrap/game.h"
#include "app/qa/autoplay/autoplay_arguments.h"
#include "app/stand_in_world.h"
#include "engine/app/engine.h"
#include "engine/app/folders.h"
#include "engine/app/screen.h"
#include "engine/base/log.h"
#include "engine/draw/drawing.h"
#include "engine/input/input.h"
#include "game/match_scene/match_game_session_adapter.h"
#include "kit/foundation/debug.h"

namespace {

constexpr const char* k_help = R"(Starts the game.
  --scene NAME     begins with this scene
  --size WxH       of the window in pixels
  --notch N        covers so many pixels at the upper edge
  --save FILE      draws without a window and writes the picture as a PNG file
  --frames N       how many frames pass before that (60, or until a test case ends)
  --every N        also writes a picture after every N frames, FILE-N.png and so on
  --seed N         makes chance repeat itself
  --link URL       starts as if this deep link had opened the game; one can also be dropped on its window
  --data FOLDER    keeps the player's files there
  --server ADDRESS joins a stand_in_server on this machine instead of starting one inside; not in a Production build
  --offline        has no network; not in a Production build
  --autoplay 1     the levels play themselves
  --tap F:X,Y      with --save: taps this pixel of the picture in frame F; as often as you like
  --swipe F:X,Y,X2,Y2  the same, but the finger moves to the second pixel
The game plays a test case by itself, presses the buttons and tells how it went; with --save it needs no window:
  AUTOPLAY_TEST_PATH_IN_RESOURCES Autoplay/FirstLevels
  AUTOPLAY_REPORT_OUTPUT_FILEPATH report.json
  EXIT_APPLICATION_ON_AUTOPLAY_COMPLETE True       with 0 when all went well, else with 1
  ENABLE_AUTOPLAY_DEBUG_VIEW True                  shows what it is doing
)";

struct Touch {
    engine::InputKind kind;
    glm::vec2 pixel;  // of the picture: y points down
};

struct Arguments {
    engine::EngineOptions options;
    std::string scene = "StartupScene";
    bootstrap::StandInChoice standIns;
    std::string picture;
    std::optional<int> frames;
    int every = 0;
    int notch = 0;
    std::multimap<int, Touch> touches;  // by frame
    bool playsTestCase = false;

    int Frames() const { return frames.value_or(playsTestCase ? INT_MAX : 60); }

    void AddSwipe(int frame, glm::vec2 from, glm::vec2 to) {
        constexpr int k_steps = 12;
        touches.insert({frame, {engine::InputKind::FingerDown, from}});
        for (int step = 1; step <= k_steps; ++step) {
            const glm::vec2 pixel = glm::mix(from, to, static_cast<float>(step) / k_steps);
            touches.insert({frame + step, {engine::InputKind::FingerMove, pixel}});
        }
        touches.insert({frame + k_steps, {engine::InputKind::FingerUp, to}});
    }
};

// None when they can't be understood.
std::optional<Arguments> Read(int count, char** texts) {
    Arguments arguments;
    arguments.options.commandLine.assign(texts + 1, texts + count);
    for (int i = 1; i < count; ++i) {
        const std::string name = texts[i];
        if (name == "--offline" && bootstrap::k_hasStandIns) {
            arguments.standIns.isOffline = true;
            continue;
        }
        if (++i >= count) return {};
        const std::string value = texts[i];
        if (name == "--scene") {
            arguments.scene = value;
        } else if (name == "--data") {
            arguments.options.dataFolder = std::filesystem::absolute(value).lexically_normal();
        } else if (name == "--server" && bootstrap::k_hasStandIns) {
            arguments.standIns.serverAddress = value;
        } else if (name == "--link") {
            arguments.options.launchLink = value;
        } else if (name == "--save") {
            arguments.picture = value;
        } else if (name == "--frames") {
            arguments.frames = std::atoi(value.c_str());
        } else if (name == "--every") {
            arguments.every = std::atoi(value.c_str());
        } else if (name == "--notch") {
            arguments.notch = std::atoi(value.c_str());
        } else if (name == "--autoplay") {
            match_scene::MatchGameSessionAdapter::s_UseAutoPlayInput = value != "0";
        } else if (name == "--tap") {
            int frame = 0;
            glm::vec2 point;
            if (std::sscanf(value.c_str(), "%d:%f,%f", &frame, &point.x, &point.y) != 3) return {};
            arguments.touches.insert({frame, {engine::InputKind::FingerDown, point}});
            arguments.touches.insert({frame, {engine::InputKind::FingerUp, point}});
        } else if (name == "--swipe") {
            int frame = 0;
            glm::vec2 from, to;
            if (std::sscanf(value.c_str(), "%d:%f,%f,%f,%f", &frame, &from.x, &from.y, &to.x, &to.y) != 5) return {};
            arguments.AddSwipe(frame, from, to);
        } else if (name == "--seed") {
            arguments.options.seed = std::strtoull(value.c_str(), nullptr, 10);
        } else if (!name.starts_with("--")) {  // for the game itself
            arguments.playsTestCase |= name == qa::AutoplayConsts::AUTOPLAY_TEST_PATH_IN_RESOURCES;
        } else if (name != "--size" || std::sscanf(value.c_str(), "%dx%d", &arguments.options.width, &arguments.options.height) != 2) {
            return {};
        }
    }
    return arguments;
}

int SavePictures(engine::Engine& engine, const Arguments& arguments) {
    const std::string name = arguments.picture.substr(0, arguments.picture.rfind('.'));
    for (int frame = 1; frame <= arguments.Frames() && !engine.IsQuitting(); ++frame) {
        const auto [first, end] = arguments.touches.equal_range(frame);
        for (auto touch = first; touch != end; ++touch) {
            const auto& [kind, pixel] = touch->second;
            const glm::vec2 point(pixel.x, static_cast<float>(engine.GetScreen().Size().y) - pixel.y);
            engine.GetInput().Send({.kind = kind, .number = 1, .position = point});
        }
        engine.RunFrame(1.f / 60);
        const bool isDue = arguments.every > 0 && frame % arguments.every == 0;
        if (isDue) engine.GetDrawing().SavePicture(name + "-" + std::to_string(frame) + ".png");
    }
    return engine.GetDrawing().SavePicture(arguments.picture) ? engine.ExitCode() : 1;
}

}  // namespace

int main(int count, char** texts) {
    std::optional<Arguments> arguments = Read(count, texts);
    if (!arguments) {
        std::cerr << k_help;
        return 2;
    }
    const bool isPicture = !arguments->picture.empty();
    arguments->options.isOffscreen = isPicture;
    arguments->options.isSilent = isPicture;
    try {
        foundation::DebugManager::Initialise();
        // A player of their own has these games: nobody loses a life or gains a level by them.
        const bool isTrial = (isPicture || arguments->playsTestCase) && arguments->options.dataFolder.empty();
        if (isTrial) arguments->options.dataFolder = engine::Folders({}).Cache() + "/Trials";
        engine::Engine engine(arguments->options);
        engine.GetScreen().SetNotch(0, 0, 0, arguments->notch);
        bootstrap::OutsideWorld outside;
        std::shared_ptr<void> standIns;
        if constexpr (bootstrap::k_hasStandIns) standIns = bootstrap::StartStandIns(engine, arguments->standIns, outside);
        const bootstrap::Game game(engine, outside, arguments->scene);
        return isPicture ? SavePictures(engine, *arguments) : engine.Run();
    } catch (const engine::Error& error) {
        engine::WriteLog(engine::LogLevel::Error, error.what());
        return 1;
    }
}
