#include "services/debug/qa_tools_page.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/canvas.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "engine/ui/toggle.h"
#include "kit/debug/runtime_collider_renderer.h"
#include "kit/debug/ui_blocker_debugger.h"
#include "services/debug/debug_menu_access_button.h"

namespace debug {

static const engine::Registered<QAToolsPage> s_qaToolsPage;

// Whether the canvas belongs to the testers' menu. That one stays visible, as it is the way back.
static bool BelongsToMenu(const engine::Canvas& canvas) {
    for (auto object = engine::Maybe(canvas.Object()); object; object = object->Parent()) {
        const bool holdsMenu = object->FindInChildren<DebugMenuPage>() || object->FindInChildren<DebugMenuAccessButton>();
        if (holdsMenu && object->Find<engine::Canvas>()) return true;
    }
    return false;
}

void QAToolsPage::Describe(engine::Fields& f) {
    DebugMenuPage::Describe(f);
    f("ShowInputToggle", m_showInputToggle)("ShowCollidersToggle", m_showCollidersToggle)("HideUIToggle", m_hideUIToggle);
    f("LogWidgetsToggle", m_logWidgetsToggle)("TracerTemplate", m_tracerTemplate);
}

void QAToolsPage::OnCreated() {
    const auto colliders = foundation::ServiceManager::Get<RuntimeColliderRendererService>();
    m_showInputToggle->SetOnSilently(false);
    m_showInputToggle->Changed().Add(this, &QAToolsPage::OnToggleShowInput);
    m_showCollidersToggle->SetOnSilently(colliders && colliders->Enabled());
    m_showCollidersToggle->Changed().Add(this, &QAToolsPage::OnToggleShowColliders);
    m_hideUIToggle->SetOnSilently(false);
    m_hideUIToggle->Changed().Add(this, &QAToolsPage::OnToggleUI);
    m_logWidgetsToggle->SetOnSilently(false);
    m_logWidgetsToggle->Changed().Add(this, &QAToolsPage::OnToggleLogWidgets);
}

void QAToolsPage::OnDestroyed() {
    OnToggleUI(false);
    if (m_tracer) m_tracer->Destroy();
}

void QAToolsPage::SetInputTracerEnabled(bool enabled) {
    if (enabled && !m_tracer) {
        m_tracer = Object().GetStage().Create(*engine::Maybe(m_tracerTemplate.get()));
        Object().GetStage().KeepAcrossLoads(*m_tracer);
    }
    if (m_tracer) m_tracer->SetActive(enabled);
}

void QAToolsPage::OnToggleShowColliders(bool value) {
    if (const auto colliders = foundation::ServiceManager::Get<RuntimeColliderRendererService>()) colliders->SetEnabled(value);
}

void QAToolsPage::OnToggleLogWidgets(bool value) { UIBlockerDebugger::GetInstance(Object().GetStage()).Object().SetActive(value); }

// The game keeps some canvases switched off itself; those stay so.
void QAToolsPage::OnToggleUI(bool value) {
    for (const auto& canvas : std::exchange(m_hiddenCanvases, {})) {
        if (canvas) canvas->SetEnabled(true);
    }
    if (!value) return;
    for (engine::Canvas* canvas : Object().GetStage().FindAll<engine::Canvas>()) {
        const bool showsTouches = m_tracer && &canvas->Object() == m_tracer.Get();
        if (!canvas->IsEnabled() || BelongsToMenu(*canvas) || showsTouches) continue;
        canvas->SetEnabled(false);
        m_hiddenCanvases.push_back(canvas);
    }
}

}  // namespace debug
