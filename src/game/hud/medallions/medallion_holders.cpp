#include "game/hud/medallions/medallion_holders.h"

#include <algorithm>
#include <utility>

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/layout.h"
#include "game/hud/medallions/timed_medallion.h"
#include "kit/presentation/layout/layout_group_companion_mono.h"

namespace hud {

namespace {
const engine::Registered<RewardTrackHolder> s_rewardTrackHolder;
const engine::Registered<ColumnMedallionHolder> s_columnMedallionHolder;
const engine::Registered<MedallionViewHolderMono> s_medallionViewHolder;
}  // namespace

void ColumnMedallionHolder::Describe(engine::Fields& f) { f("LayoutMono", m_layoutMono); }

void ColumnMedallionHolder::AddMedallionToHolder(HierarchySortableMedallionView& view) {
    m_medallionViews.Add(view);
    RemoveDeadMedallions();
    std::ranges::stable_sort(m_medallionViews, {}, [](const auto& medallion) { return medallion->MedallionPriority(); });
    int place = 0;
    for (const auto& medallion : m_medallionViews) medallion->SetSiblingIndex(place++);
    m_layoutMono->ForceUpdate();
}

void ColumnMedallionHolder::OnUpdate() {
    if (std::exchange(m_updateLayout, false)) m_layoutMono->ForceUpdate();
    if (RemoveDeadMedallions() || m_dirty) m_updateLayout = true;
    m_dirty = false;
    ShrinkToFit();
}

bool ColumnMedallionHolder::RemoveDeadMedallions() {
    const auto isDead = [](const auto& view) { return !view || view->IsMonoDestroyed() || view->IsMarkedForDestruction(); };
    return std::erase_if(m_medallionViews, isDead) > 0;
}

void ColumnMedallionHolder::ShrinkToFit() {
    float needed = 0;
    for (const engine::SceneObject* medallion : Object().Children()) {
        if (medallion->IsActive()) needed += engine::SizeOf(*medallion, engine::Axis::Vertical);
    }
    const float room = engine::SizeOf(Object(), engine::Axis::Vertical);
    const float scale = needed > room && room > 0 ? room / needed : 1;
    if (scale != Object().LocalScale().x) Object().SetLocalScale({scale, scale, 1});
}

void MedallionViewHolderMono::Describe(engine::Fields& f) {
    f("HolderMap", m_holderMap)("FallbackHolder", m_fallbackHolder)("LayoutGroupCompanion", m_layoutGroupCompanion);
}

MedallionHolder& MedallionViewHolderMono::GetHolder(MedallionHudAlignmentEnum alignment) const {
    const auto* holder = m_holderMap.Find(alignment);
    return holder ? **holder : *m_fallbackHolder;
}

engine::Maybe<engine::SceneObject> MedallionViewHolderMono::Centre() const {
    const auto* holder = m_holderMap.Find(MedallionHudAlignmentEnum::Center);
    return holder ? &(*holder)->Object() : nullptr;
}

void MedallionViewHolderMono::UpdateLayout() {
    if (const auto centre = Centre()) centre->SetActive(!centre->Children().empty());
    m_layoutGroupCompanion->ForceUpdate();
}

void MedallionViewHolderMono::OnUpdate() {
    const auto centre = Centre();
    const glm::vec2 size = Object().LocalRect().Size();
    const bool isResized = std::exchange(m_size, size) != size;
    if (isResized || (centre && centre->IsActive() && centre->Children().empty())) UpdateLayout();
}

}  // namespace hud
