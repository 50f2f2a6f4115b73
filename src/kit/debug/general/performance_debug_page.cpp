#include "kit/debug/general/performance_debug_page.h"

#include <malloc.h>

#include "engine/app/engine.h"
#include "engine/base/numbers.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "kit/debug/general/performance_overlay.h"
#include "kit/debug/menu_note.h"

namespace debug {

namespace {

const engine::Registered<PerformanceDebugPage> s_performanceDebugPage;

constexpr engine::Colour k_colours[] = {
    {0, 1, 0},          {0, 0, 1}, {0, 1, 1}, {1, 0, 1}, {1, 0, 0}, {1, 0.6f, 0}, {1, 0.92156863f, 0.015686275f},
    {0.5f, 0.5f, 0.5f}, {0, 0, 0}, {1, 1, 1}};
constexpr float k_alphas[] = {0, 0.25f, 0.5f, 0.75f, 1};

// The value after the first one that fits, to step through a cycle; the first of all when none fits or the last one did.
template <class T, std::size_t count, class Fits>
T Next(const T (&cycle)[count], Fits fits) {
    const auto found = std::ranges::find_if(cycle, fits);
    return found == std::end(cycle) || std::next(found) == std::end(cycle) ? cycle[0] : *std::next(found);
}

}  // namespace

void PerformanceDebugPage::Describe(engine::Fields& f) {
    DebugMenuPage::Describe(f);
    f("PerformanceOverlayTemplate", PerformanceOverlayTemplate);
    f("OnToggleFPSModule", &PerformanceDebugPage::OnToggleFPSModule)("OnToggleMemoryModule", &PerformanceDebugPage::OnToggleMemoryModule);
    f("OnToggleBackgroundColor", &PerformanceDebugPage::OnToggleBackgroundColor);
    f("OnToggleBackgroundAlpha", &PerformanceDebugPage::OnToggleBackgroundAlpha)("ResourcesCleanup",
                                                                                 &PerformanceDebugPage::ResourcesCleanup);
}

// Finds the scene's performance overlay, or makes one that shows nothing yet.
PerformanceOverlay& PerformanceDebugPage::Overlay() {
    if (m_activePerformanceOverlay) return *m_activePerformanceOverlay;
    engine::Stage& stage = Object().GetStage();
    m_activePerformanceOverlay = stage.Find<PerformanceOverlay>().Get();
    if (m_activePerformanceOverlay) return *m_activePerformanceOverlay;
    engine::SceneObject& made = stage.Create(*PerformanceOverlayTemplate);
    stage.KeepAcrossLoads(made);
    m_activePerformanceOverlay = made.Find<PerformanceOverlay>().Get();
    m_activePerformanceOverlay->Show(PerformanceOverlay::Module::FrameRate, false);
    m_activePerformanceOverlay->Show(PerformanceOverlay::Module::Memory, false);
    return *m_activePerformanceOverlay;
}

static void Toggle(PerformanceOverlay& overlay, PerformanceOverlay::Module module) { overlay.Show(module, !overlay.IsShown(module)); }

void PerformanceDebugPage::OnToggleFPSModule() { Toggle(Overlay(), PerformanceOverlay::Module::FrameRate); }

void PerformanceDebugPage::OnToggleMemoryModule() { Toggle(Overlay(), PerformanceOverlay::Module::Memory); }

void PerformanceDebugPage::OnToggleBackgroundColor() {
    const engine::Colour now = Overlay().Background();
    engine::Colour next =
        Next(k_colours, [now](const engine::Colour& each) { return each.r == now.r && each.g == now.g && each.b == now.b; });
    next.a = now.a;
    SetBackground(next);
}

void PerformanceDebugPage::OnToggleBackgroundAlpha() {
    engine::Colour background = Overlay().Background();
    const double alpha = engine::RoundHalfEven(background.a * 100.0) / 100;
    background.a = Next(k_alphas, [alpha](float each) { return each == alpha; });
    SetBackground(background);
}

void PerformanceDebugPage::SetBackground(const engine::Colour& colour) {
    using enum PerformanceOverlay::Module;
    Overlay().SetBackground(colour);
    if (!Overlay().IsShown(FrameRate) && !Overlay().IsShown(Memory))
        MenuNote::Show(Object().GetStage(), "It is seen with the frame rate or the memory.");
}

// Gives unused heap memory back to the system. Assets that nobody holds need no cleaning up: the engine forgets them by itself.
void PerformanceDebugPage::ResourcesCleanup() {
    malloc_trim(0);
    MenuNote::Show(Object().GetStage(), "The system has back what isn't used.");
}

}  // namespace debug
