/*
 * Takes control of a layout group by disabling it at creation and enabling it only for the length
 * of a rebuild. The two flags choose whether a rebuild also happens at creation, at start, or
 * both.
 */
#include "kit/presentation/layout/layout_group_companion_mono.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/layout_group.h"

namespace presentation {

static const engine::Registered<LayoutGroupCompanionMono> s_layoutGroupCompanion;

void LayoutGroupCompanionMono::Describe(engine::Fields& f) {
    f("LayoutGroup", m_layoutGroup)("UpdateOnAwake", m_updateOnAwake)("UpdateOnStart", m_updateOnStart);
}

void LayoutGroupCompanionMono::OnCreated() {
    if (!m_layoutGroup) m_layoutGroup = Object().Find<engine::LayoutGroup>().Get();
    // Comes before the optional update, which itself leaves the group disabled again.
    m_layoutGroup->SetEnabled(false);
    if (m_updateOnAwake) ForceUpdate();
}

void LayoutGroupCompanionMono::OnStarted() {
    if (m_updateOnStart) ForceUpdate();
}

void LayoutGroupCompanionMono::ForceUpdate() {
    m_layoutGroup->SetEnabled(true);
    engine::RebuildLayout(m_layoutGroup->Object());
    m_layoutGroup->SetEnabled(false);
}

}  // namespace presentation
