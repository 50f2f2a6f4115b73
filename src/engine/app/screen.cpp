#include "engine/app/screen.h"

#include <SDL.h>
#include <epoxy/gl.h>

#include "engine/app/engine.h"
#include "engine/base/log.h"
#include "engine/draw/graphics_thread.h"
#include "engine/draw/pictures/pixels.h"

namespace engine {

namespace {

constexpr const char* k_title = "Lantern Row";
constexpr glm::ivec2 k_referenceSize{1080, 1920};
// A phone's screen is about this wide.
constexpr float k_phoneInches = 2.7f;

// A window's size: as large as the display allows, in the shape of a phone.
glm::ivec2 FittingSize() {
    SDL_Rect free{};
    if (SDL_GetDisplayUsableBounds(0, &free) != 0 || free.h <= 0) return k_referenceSize;
    const float scale = std::min({1.f, 0.9f * free.h / k_referenceSize.y, 0.9f * free.w / k_referenceSize.x});
    return glm::ivec2(glm::vec2(k_referenceSize) * scale);
}

}  // namespace

Screen::Screen(const EngineOptions& options) : m_isOffscreen(options.isOffscreen), m_size(options.width, options.height) {
    if (m_isOffscreen) {
        if (m_size.x <= 0 || m_size.y <= 0) m_size = k_referenceSize;
        m_sizes = {m_size};
        m_dotsPerInch = static_cast<float>(m_size.x) / k_phoneInches;
    } else {
        Open();
    }
}

Screen::~Screen() {
    if (!m_window) return;
    m_graphics->Post([this] {
        SDL_GL_MakeCurrent(m_window, nullptr);
        SDL_TLSCleanup();  // frees what SDL keeps for this thread; SDL does so by itself only in threads that it has made
    });
    m_graphics.reset();
    SDL_GL_DeleteContext(m_context);
    SDL_DestroyWindow(m_window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Screen::Open() {
    if (m_window) return;
    if (m_isOffscreen) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    // by default SDL keeps the computer from locking and sleeping, even while the game is minimised
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
    SDL_SetHint(SDL_HINT_APP_NAME, k_title);
    // The names that the task bar shows; the volume control shows the last one.
    for (const char* name : {"SDL_VIDEO_X11_WMCLASS", "SDL_VIDEO_WAYLAND_WMCLASS"}) setenv(name, k_title, 0);
    setenv("PULSE_PROP_OVERRIDE", (std::string("application.name='") + k_title + "'").c_str(), 0);
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) throw Error(std::string("No display can be opened: ") + SDL_GetError());
    // Without a display SDL falls back on its offscreen driver, whose window nobody sees.
    if (!m_isOffscreen && !std::getenv("SDL_VIDEODRIVER") && SDL_GetCurrentVideoDriver() == std::string_view("offscreen")) {
        throw Error("There is no display to open the game's window on. With --save it draws without one.");
    }
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    for (const SDL_GLattr colour : {SDL_GL_RED_SIZE, SDL_GL_GREEN_SIZE, SDL_GL_BLUE_SIZE}) SDL_GL_SetAttribute(colour, 8);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
    SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
    if (m_size.x <= 0 || m_size.y <= 0) m_size = FittingSize();
    SDL_SetHint(SDL_HINT_ORIENTATIONS, "Portrait PortraitUpsideDown");
    m_window = SDL_CreateWindow(k_title, SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, m_size.x, m_size.y,
                                SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!m_window) throw Error(std::string("The window can't be opened: ") + SDL_GetError());
    m_graphics = std::make_unique<GraphicsThread>();
    m_context = SDL_GL_CreateContext(m_window);
    if (!m_context) throw Error(std::string("There is no OpenGL ES 3: ") + SDL_GetError());
    // The frame loop keeps the pace; waiting for the display as well would make it uneven.
    SDL_GL_SetSwapInterval(0);
    SDL_GL_MakeCurrent(m_window, nullptr);
    m_graphics->Run([this] { SDL_GL_MakeCurrent(m_window, m_context); });
    if (!m_isOffscreen) ReadDisplay();
    BeginFrame();
}

void Screen::SetIcon(const Pixels& pixels) {
    if (!m_window) return;
    std::vector<std::uint8_t> bytes;  // the icon's pixels, their colours no longer multiplied by the opacity
    for (const std::uint32_t pixel : pixels.data) {
        const std::uint32_t opacity = pixel >> 24;
        for (int shift = 0; shift < 24; shift += 8)
            bytes.push_back(static_cast<std::uint8_t>((pixel >> shift & 0xFF) * 255 / std::max(opacity, 1u)));
        bytes.push_back(static_cast<std::uint8_t>(opacity));
    }
    SDL_Surface* icon =
        SDL_CreateRGBSurfaceWithFormatFrom(bytes.data(), pixels.width, pixels.height, 32, pixels.width * 4, SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(m_window, icon);
    SDL_FreeSurface(icon);
}

void Screen::ReadDisplay() {
    const int display = std::max(SDL_GetWindowDisplayIndex(m_window), 0);
    float dots = 0;
    if (SDL_GetDisplayDPI(display, &dots, nullptr, nullptr) == 0 && dots > 0) m_dotsPerInch = dots;
    SDL_DisplayMode mode{};
    if (SDL_GetCurrentDisplayMode(display, &mode) == 0 && mode.refresh_rate > 0) m_refreshRate = mode.refresh_rate;
    m_sizes.clear();
    for (int i = SDL_GetNumDisplayModes(display) - 1; i >= 0; --i) {
        if (SDL_GetDisplayMode(display, i, &mode) == 0) m_sizes.emplace_back(mode.w, mode.h);
    }
    const auto smaller = [](glm::ivec2 a, glm::ivec2 b) { return std::pair(a.x, a.y) < std::pair(b.x, b.y); };
    std::sort(m_sizes.begin(), m_sizes.end(), smaller);
    m_sizes.erase(std::unique(m_sizes.begin(), m_sizes.end()), m_sizes.end());
    if (m_sizes.empty()) m_sizes = {m_size};
}

Rect Screen::SafeArea() const { return {glm::vec2(m_notchMin), glm::vec2(m_size - m_notchMax)}; }

void Screen::SetNotch(int left, int bottom, int right, int top) {
    m_notchMin = {left, bottom};
    m_notchMax = {right, top};
}

void Screen::SetSize(glm::ivec2 size, WindowMode mode) {
    if (size.x <= 0 || size.y <= 0) throw Error("A screen can't be " + std::to_string(size.x) + " by " + std::to_string(size.y));
    m_mode = mode;
    if (!m_window) {
        m_size = size;
        return;
    }
    const Uint32 flags[] = {0, SDL_WINDOW_FULLSCREEN, SDL_WINDOW_FULLSCREEN_DESKTOP};
    SDL_SetWindowFullscreen(m_window, 0);
    // SDL measures windows in units that may be larger than a pixel, on displays with scaling.
    glm::ivec2 units(0);
    SDL_GetWindowSize(m_window, &units.x, &units.y);
    const glm::ivec2 inUnits = glm::round(glm::vec2(size) * glm::vec2(units) / glm::vec2(DrawableSize()));
    SDL_SetWindowSize(m_window, inUnits.x, inUnits.y);
    SDL_SetWindowFullscreen(m_window, flags[static_cast<int>(mode)]);
    BeginFrame();
}

void Screen::ShowMessage(const std::string& text) { SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, k_title, text.c_str(), nullptr); }

bool Screen::OpenPage(const std::string& address) const {
    constexpr std::string_view k_thisMachine = "http://127.0.0.1:";
    const std::size_t afterPort = address.find_first_not_of("0123456789", k_thisMachine.size());
    const bool isOnThisMachine = address.starts_with(k_thisMachine) && (afterPort == address.npos || address[afterPort] == '/');
    if (!address.starts_with("https://") && !isOnThisMachine) {
        // The query is left out of the log: in the address of a sign-in it holds secrets.
        WriteLog(LogLevel::Warning, "This is no address for a browser: " + address.substr(0, address.find_first_of("?#")));
        return false;
    }
    return !m_isOffscreen && SDL_OpenURL(address.c_str()) == 0;
}

bool Screen::OpenMail(std::string address) {
    if (!address.starts_with("mailto:")) throw Error("This is no mail: " + address.substr(0, address.find('?')));
    m_openedMail = std::move(address);
    return m_isOffscreen || SDL_OpenURL(m_openedMail.c_str()) == 0;
}

glm::vec2 Screen::FromWindow(float x, float y) const {
    const glm::vec2 share = glm::vec2(x, y) / WindowSize();
    return glm::vec2(share.x, 1 - share.y) * glm::vec2(m_size);
}

glm::vec2 Screen::ToWindow(glm::vec2 pixel) const {
    const glm::vec2 share = pixel / glm::vec2(glm::max(m_size, 1));
    return glm::vec2(share.x, 1 - share.y) * WindowSize();
}

glm::vec2 Screen::WindowSize() const {
    glm::ivec2 size = m_size;
    if (m_window) SDL_GetWindowSize(m_window, &size.x, &size.y);
    return glm::max(size, 1);
}

glm::ivec2 Screen::DrawableSize() const {
    glm::ivec2 size(0);
    SDL_GL_GetDrawableSize(m_window, &size.x, &size.y);
    return size.x > 0 && size.y > 0 ? size : m_size;
}

void Screen::BeginFrame() {
    if (m_window) m_size = DrawableSize();
}

void Screen::Present() {
    if (m_window) m_graphics->WaitFor(std::exchange(m_lastSwap, m_graphics->Post([this] { SwapPictures(); })));
}

void Screen::Finish() const {
    if (m_window) m_graphics->Run([] { glFinish(); });
}

// Shows the picture, and waits for the one before: the graphics library never has more than two under way.
void Screen::SwapPictures() {
    SDL_GL_SwapWindow(m_window);
    if (m_lastPicture) {
        constexpr GLuint64 k_longest = 1'000'000'000;  // nanoseconds
        glClientWaitSync(m_lastPicture, GL_SYNC_FLUSH_COMMANDS_BIT, k_longest);
        glDeleteSync(m_lastPicture);
    }
    m_lastPicture = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
}

Pixels Screen::Read() const {
    Pixels upsideDown(m_size.x, m_size.y);
    m_graphics->Run([&] {
        glPixelStorei(GL_PACK_ALIGNMENT, 4);
        glReadPixels(0, 0, m_size.x, m_size.y, GL_RGBA, GL_UNSIGNED_BYTE, upsideDown.data.data());
    });
    Pixels pixels(m_size.x, m_size.y);
    for (int y = 0; y < m_size.y; ++y) {
        const auto row = upsideDown.data.begin() + std::ptrdiff_t{y} * m_size.x;
        std::transform(row, row + m_size.x, pixels.data.begin() + std::ptrdiff_t{m_size.y - 1 - y} * m_size.x,
                       [](std::uint32_t colour) { return colour | 0xFF000000; });
    }
    return pixels;
}

}  // namespace engine
