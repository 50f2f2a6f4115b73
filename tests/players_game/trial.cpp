#include <chrono>
#include <thread>

#include "app/bootstrap/game.h"
#include "app/qa/autoplay/autoplay_controller.h"
#include "engine/app/engine.h"
#include "engine/draw/drawing.h"

// Runs the game as it is built for players, and has it play the test case that the command line names, quickly and without any
// server. It saves a picture of the end, and returns 0 if all went well. The first argument is the player's folder.
int main(int count, char** words) {
    const std::string folder = words[1];
    engine::Engine engine(
        {.commandLine = {words + 2, words + count}, .dataFolder = folder, .isOffscreen = true, .isSilent = true, .seed = 7});
    const bootstrap::Game game(engine, {.skipsTutorial = true}, "StartupScene");
    qa::ZelkAutoplayControllerImplementation::TryStartAutomatedTesting(engine);
    // Files and the network take their time on a busy machine, and the test case waits for them only so many of the game's seconds.
    constexpr std::chrono::milliseconds k_leastFrame(1);
    while (!engine.IsQuitting()) {
        const auto next = std::chrono::steady_clock::now() + k_leastFrame;
        engine.RunFrame(1.f / 60);
        std::this_thread::sleep_until(next);
    }
    engine.GetDrawing().SavePicture(folder + "/End.png");
    return engine.ExitCode();
}
