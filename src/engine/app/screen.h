#pragma once

#include <cstdint>
#include <glm/vec2.hpp>
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/rect.h"

struct SDL_Window;
struct __GLsync;

namespace engine {

struct EngineOptions;
class GraphicsThread;
struct Pixels;

enum class WindowMode { Window, FullScreen, Borderless };

// The phone's screen: a window, or a picture in memory for tests and tools. Pixels count from the lower left corner.
class Screen {
public:
    explicit Screen(const EngineOptions& options);
    Screen(const Screen&) = delete;
    Screen& operator=(const Screen&) = delete;
    ~Screen();

    // Tells the player something in a window of its own, until he closes it: why the game can't begin.
    static void ShowMessage(const std::string& text);

    // The game's picture in the task bar and beside other windows.
    void SetIcon(const Pixels& pixels);

    // The screen's size in pixels.
    glm::ivec2 Size() const { return m_size; }
    // The part of the screen that no notch or rounded corner covers.
    Rect SafeArea() const;
    // How far a notch reaches in from the left, bottom, right and top edge.
    void SetNotch(int left, int bottom, int right, int top);
    float DotsPerInch() const { return m_dotsPerInch; }
    int RefreshRate() const { return m_refreshRate; }

    // The full-screen sizes of the display, the smallest first.
    const std::vector<glm::ivec2>& Sizes() const { return m_sizes; }
    void SetSize(glm::ivec2 size, WindowMode mode = WindowMode::Window);
    WindowMode Mode() const { return m_mode; }

    // Shows a page in the player's browser. Only "https" addresses go there, for they may come from a server. False when it
    // can't be opened; an offscreen run opens nothing.
    bool OpenPage(const std::string& address) const;
    // Begins a mail in the player's mail program, by a "mailto:" address. False when there is none. An offscreen run only keeps
    // the address.
    bool OpenMail(std::string address);
    // The address of the last mail; empty before there was one.
    const std::string& OpenedMail() const { return m_openedMail; }

    // A point as the window's events give it, in pixels from the lower left corner.
    glm::vec2 FromWindow(float x, float y) const;
    glm::vec2 ToWindow(glm::vec2 pixel) const;
    // The window; none before it is open.
    SDL_Window* Window() const { return m_window; }

    // Takes over the size that the window has got.
    void BeginFrame();
    // Shows what has been drawn. Waits until the graphics thread has taken up this picture, so that the game is at most one picture
    // ahead.
    void Present();
    // Waits until all that has been drawn is there.
    void Finish() const;
    // Opens the window. Until then an offscreen run costs nothing.
    void Open();
    // The graphics thread, once the window is open.
    GraphicsThread& Graphics() const { return *m_graphics; }
    // The picture that stands on the screen.
    Pixels Read() const;

private:
    friend class EnlargedScreen;

    void ReadDisplay();
    // The window in the units of its events; never 0.
    glm::vec2 WindowSize() const;
    // The window's pixels; the last known ones while it has none.
    glm::ivec2 DrawableSize() const;
    void SwapPictures();

    SDL_Window* m_window = nullptr;
    void* m_context = nullptr;
    std::unique_ptr<GraphicsThread> m_graphics;
    std::uint64_t m_lastSwap = 0;       // the graphics thread's ticket for showing the last picture
    __GLsync* m_lastPicture = nullptr;  // signals when the last picture is finished; only the graphics thread touches it
    bool m_isOffscreen;
    glm::ivec2 m_size{0};
    glm::ivec2 m_notchMin{0};
    glm::ivec2 m_notchMax{0};
    float m_dotsPerInch = 160;
    int m_refreshRate = 60;
    std::vector<glm::ivec2> m_sizes;
    WindowMode m_mode = WindowMode::Window;
    std::string m_openedMail;
};

}  // namespace engine
