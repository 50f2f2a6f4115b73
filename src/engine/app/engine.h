#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/app/frame_time.h"
#include "engine/app/quality.h"
#include "engine/base/main_loop.h"
#include "engine/base/random.h"

namespace engine {

class Assets;
class ClipPlayers;
class Colliders;
class Drawing;
class Folders;
class IDeviceClock;
class Input;
class Preferences;
class Screen;
class Sound;
class Stage;
class WidgetEvents;

// How a run differs from a player's. All of these serve tests and tools.
struct EngineOptions {
    std::vector<std::string> commandLine;  // the words behind the program's name
    std::string launchLink;                // the deep link that started the game, if one did
    std::string assetFolder;               // beside the program when empty
    std::string dataFolder;                // the player's folder for this game when empty
    bool isOffscreen = false;              // draws without a window
    bool isSilent = false;                 // opens no sound device
    std::string soundFile;                 // records what would be heard there, as WAV, and opens no sound device either
    int width = 0, height = 0;             // the window's size in pixels; fitting the display when 0
    IDeviceClock* clock = nullptr;
    std::uint64_t seed = 0;  // the seed of the shared random source; drawn from the device when 0
    float fixedDelta = 0;    // how many seconds every frame counts as; 0 stands for its real length
};

// The running game's services and its frame loop. One frame: window events become touches, keys and widget events;
// fixed steps; updates; tasks and routines; clips; the late phase; requested destructions and scene changes; drawing.
class Engine {
public:
    explicit Engine(EngineOptions options);
    Engine(const Engine&) = delete;
    Engine& operator=(const Engine&) = delete;
    ~Engine();

    const EngineOptions& Options() const { return m_options; }
    FrameTime& Time() { return m_time; }
    engine::Random& Random() { return m_random; }
    MainLoop& Loop() { return m_loop; }
    IDeviceClock& Clock() { return *m_clock; }
    Folders& GetFolders() { return *m_folders; }
    Preferences& GetPreferences() { return *m_preferences; }
    Assets& GetAssets() { return *m_assets; }
    Screen& GetScreen() { return *m_screen; }
    engine::Quality& Quality() { return m_quality; }
    Drawing& GetDrawing() { return *m_drawing; }
    Input& GetInput() { return *m_input; }
    Colliders& GetColliders() { return *m_colliders; }
    WidgetEvents& GetWidgetEvents() { return *m_widgetEvents; }
    Sound& GetSound() { return *m_sound; }
    ClipPlayers& GetClipPlayers() { return *m_clipPlayers; }
    Stage& GetStage() { return *m_stage; }

    // Runs frames, as many a second as the quality says, until the window closes or the game quits. Returns the exit code.
    int Run();
    // Runs one frame that lasts so many seconds, however long it takes. While the system has put the game aside, its time stands still and
    // nothing is drawn. Only the tasks go on at first, for as long as a phone grants: what is sent as the player leaves has its answers.
    void RunFrame(float seconds);
    void Quit(int exitCode = 0);
    bool IsQuitting() const { return m_isQuitting; }
    int ExitCode() const { return m_exitCode; }

private:
    static constexpr float k_secondsToFinish = 10;

    EngineOptions m_options;
    FrameTime m_time;
    engine::Random m_random;
    MainLoop m_loop;
    std::unique_ptr<IDeviceClock> m_ownClock;
    IDeviceClock* m_clock;
    std::unique_ptr<Folders> m_folders;
    std::unique_ptr<Preferences> m_preferences;
    std::unique_ptr<Screen> m_screen;
    std::unique_ptr<Input> m_input;
    std::unique_ptr<Colliders> m_colliders;
    std::unique_ptr<WidgetEvents> m_widgetEvents;
    std::unique_ptr<Assets> m_assets;
    std::unique_ptr<Sound> m_sound;
    std::unique_ptr<Drawing> m_drawing;
    std::unique_ptr<ClipPlayers> m_clipPlayers;
    std::unique_ptr<Stage> m_stage;
    engine::Quality m_quality;
    float m_secondsAside = 0;
    bool m_isQuitting = false;
    int m_exitCode = 0;
};

}  // namespace engine
