#pragma once

#include "kit/debug/debug_menu_page.h"

namespace debug {

class PerformanceOverlay;

// Switches the overlay's parts on and off and leads its ground through colours and shades. The overlay stays when the page is closed.
class PerformanceDebugPage : public DebugMenuPage {
public:
    void OnToggleFPSModule();
    void OnToggleMemoryModule();
    void OnToggleBackgroundColor();
    void OnToggleBackgroundAlpha();
    // Lets go of memory that nobody uses.
    void ResourcesCleanup();

    void Describe(engine::Fields& f) override;

private:
    PerformanceOverlay& Overlay();

    engine::Shared<engine::Template> PerformanceOverlayTemplate;
    engine::Ref<PerformanceOverlay> m_activePerformanceOverlay;
};

}  // namespace debug
