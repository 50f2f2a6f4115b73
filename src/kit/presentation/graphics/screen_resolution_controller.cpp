/*
 * Applies a size limit to the screen and reports changes of resolution. A setting is checked
 * against the display, fitted to the usual shape and then set, while Update compares the present
 * resolution with the last one seen. The usual size and the size set last are remembered together,
 * to tell the controller's own changes from those of the player.
 */
#include "kit/presentation/graphics/screen_resolution_controller.h"

#include "engine/app/screen.h"
#include "engine/data/fields.h"
#include "kit/foundation/json_converters.h"

namespace presentation {

void ScreenResolutionPlayerSettings::Describe(engine::Fields& f) {
    f("DefaultWidth", defaultWidth)("DefaultHeight", defaultHeight)("DefaultIsNativeResolution", defaultIsNativeResolution);
    f("FullScreenMode", fullScreenMode);
}

void ScreenResolutionSetting::Describe(engine::Fields& f) {
    f("MaximumScreenResolution", maximumScreenResolution, foundation::Vector2Converter())("PreserveAspect", preserveAspect);
}

ScreenResolutionController::ScreenResolutionController(engine::Screen& screen, ScreenResolutionPlayerSettings settings)
    : m_screen(screen),
      m_settings(settings),
      m_usualSize(settings.defaultWidth, settings.defaultHeight),
      m_lastResolution(CurrentWindowResolution()) {}

Resolution ScreenResolutionController::CurrentWindowResolution() const { return {m_screen.Size(), m_screen.RefreshRate()}; }

// Takes the last entry for the largest, so the list must not be empty and must end with it.
Resolution ScreenResolutionController::MaximumSupportedResolution() const { return {m_screen.Sizes().back(), m_screen.RefreshRate()}; }

glm::ivec2 ScreenResolutionController::GetDefaultScreenSize() const {
    if (m_settings.fullScreenMode != ScreenResolutionPlayerSettings::Mode::Windowed) return MaximumSupportedResolution().size;
    // Before the first SetResolution the own size is 0 by 0, so the window's size counts as the
    // player's.
    const bool isPlayersChoice = m_screen.Size() != m_ownSize;
    return m_settings.defaultIsNativeResolution && isPlayersChoice ? m_screen.Size() : m_usualSize;
}

bool ScreenResolutionController::IsSupportedResolution(glm::ivec2 size) const {
    const glm::ivec2 largest = MaximumSupportedResolution().size;
    // A display of 1920 by 1080 takes 1080 by 1920, but not 1200 by 1200.
    return (largest.x >= size.x && largest.y >= size.y) || (largest.x >= size.y && largest.y >= size.x);
}

void ScreenResolutionController::SetResolution(const ScreenResolutionSetting& setting) {
    glm::ivec2 size(setting.maximumScreenResolution);
    if (!IsSupportedResolution(size)) return;
    const glm::vec2 shape(GetDefaultScreenSize());
    if (setting.preserveAspect == ScreenResolutionPreserveRules::Width) {
        // With a width of 1280 and a shape of 1920 by 1080, the height becomes 720.
        size.y = static_cast<int>(setting.maximumScreenResolution.x * shape.y / shape.x);
    } else if (setting.preserveAspect == ScreenResolutionPreserveRules::Height) {
        size.x = static_cast<int>(setting.maximumScreenResolution.y * shape.x / shape.y);
    }
    constexpr int k_smallest = 200;  // a setting whose shorter side has fewer pixels than this sets no limit
    SetResolution(std::min(size.x, size.y) < k_smallest ? glm::ivec2(shape) : size);
}

void ScreenResolutionController::SetResolution(glm::ivec2 size) {
    // Must come before m_ownSize changes: otherwise a size set by the previous call would pass for
    // the player's choice and become the usual one.
    m_usualSize = GetDefaultScreenSize();
    m_ownSize = size;
    if (size != m_screen.Size()) m_screen.SetSize(size, m_screen.Mode());
    Update();
}

void ScreenResolutionController::Update() {
    const Resolution present = CurrentWindowResolution();
    // The new value is stored before the listeners are called, so an Update from within a listener
    // does not report the same change again.
    if (std::exchange(m_lastResolution, present) != present) OnResolutionChanged.Raise(present);
}

}  // namespace presentation
