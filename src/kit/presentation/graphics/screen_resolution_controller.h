#pragma once

#include <glm/vec2.hpp>
#include <string>

#include "engine/base/listeners.h"

namespace engine {
class Fields;
class Screen;
}  // namespace engine

namespace presentation {

// The screen that the game was built for.
struct ScreenResolutionPlayerSettings {
    enum class Mode { ExclusiveFullScreen, FullScreenWindow, MaximisedWindow, Windowed };

    static constexpr const char* k_settingsFileName = "ScreenResolutionPlayerSettings";

    int defaultWidth = 0;
    int defaultHeight = 0;
    // Whether a window's present size is the usual one, unless a graphics profile has set it.
    bool defaultIsNativeResolution = false;
    Mode fullScreenMode = Mode::ExclusiveFullScreen;

    void Describe(engine::Fields& f);
};

// Which side of a setting's largest size is kept; the other one follows from the shape of the device's screen.
enum class ScreenResolutionPreserveRules { None, Width, Height };

// How large the game may draw at the most.
struct ScreenResolutionSetting {
    glm::vec2 maximumScreenResolution{0};
    ScreenResolutionPreserveRules preserveAspect = ScreenResolutionPreserveRules::None;

    void Describe(engine::Fields& f);
};

struct Resolution {
    glm::ivec2 size{0};
    int refreshRate = 0;

    friend bool operator==(const Resolution&, const Resolution&) = default;
};

// Keeps the resolution in which the game draws as low as its graphics profile wants it, and tells when it has changed.
class ScreenResolutionController {
public:
    ScreenResolutionController(engine::Screen& screen, ScreenResolutionPlayerSettings settings);

    engine::Listeners<Resolution> OnResolutionChanged;

    Resolution CurrentWindowResolution() const;
    Resolution MaximumSupportedResolution() const;
    // The screen's size when no graphics profile has changed it. In full screen it is the largest that the display has.
    glm::ivec2 GetDefaultScreenSize() const;
    // Whether the display is at least as large as `size`, in portrait or landscape.
    bool IsSupportedResolution(glm::ivec2 size) const;

    // Sets the resolution in which the game draws. A setting that is larger than the device's display is ignored.
    void SetResolution(const ScreenResolutionSetting& setting);
    void SetResolution(glm::ivec2 size);

    // Called once a frame: the player may have resized the window.
    void Update();

private:
    engine::Screen& m_screen;
    const ScreenResolutionPlayerSettings m_settings;
    glm::ivec2 m_usualSize;
    // what this controller set last; when the window has another size, the player has unfolded his phone or resized the window
    glm::ivec2 m_ownSize{0};
    Resolution m_lastResolution;
};

}  // namespace presentation
