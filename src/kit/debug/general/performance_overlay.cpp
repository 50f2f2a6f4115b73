#include "kit/debug/general/performance_overlay.h"

#include <fmt/core.h>

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "engine/draw/text/label.h"
#include "engine/scene/scene_object.h"
#include "kit/debug/general/label_pages.h"
#include "kit/profiling/app_memory_usage.h"

namespace debug {

static const engine::Registered<PerformanceOverlay> s_performanceOverlay;

void PerformanceOverlay::Describe(engine::Fields& f) { f("FrameRate", m_frameRate)("Memory", m_memory)("Background", m_background); }

bool PerformanceOverlay::IsShown(Module module) const {
    return (module == Module::FrameRate ? m_frameRate : m_memory)->Object().IsActive();
}

void PerformanceOverlay::Show(Module module, bool shown) {
    (module == Module::FrameRate ? m_frameRate : m_memory)->Object().SetActive(shown);
    Object().SetActive(IsShown(Module::FrameRate) || IsShown(Module::Memory));
}

engine::Colour PerformanceOverlay::Background() const { return m_background->GetColour(); }

void PerformanceOverlay::SetBackground(engine::Colour colour) { m_background->SetColour(colour); }

// Refreshes the figures only now and then: one that changes with each frame can't be read.
void PerformanceOverlay::OnUpdate() {
    constexpr float k_refreshSeconds = 0.5f;
    ++m_frames;
    m_seconds += GetEngine().Time().RealDelta();
    if (m_seconds < k_refreshSeconds) return;
    const float perFrame = std::exchange(m_seconds, 0.f) / static_cast<float>(std::exchange(m_frames, 0));
    m_frameRate->SetText(fmt::format("{:.0f} FPS, {:.1f} ms", 1 / perFrame, perFrame * 1000));
    if (!IsShown(Module::Memory)) return;
    const auto usage = profiling::AppMemoryUsage::CaptureHeap();
    m_memory->SetText(ResourcePage::SizeText(usage.ManagedHeapUsedBytes) + " of " + ResourcePage::SizeText(usage.ManagedAllocatedBytes));
}

}  // namespace debug
