#include "game/hud/medallions/medallion_views.h"

#include <utility>

namespace hud {

void MedallionViews::Add(std::string_view id, std::shared_ptr<IMedallionView> view) {
    m_activeViews.Add(view);
    m_medallionIdentifierToMedallionViewMap[id].Add(std::move(view));
}

void MedallionViews::Remove(std::string_view id, std::shared_ptr<IMedallionView> view) {
    m_activeViews.Remove(view);
    if (MedallionViewList* views = m_medallionIdentifierToMedallionViewMap.Find(id)) {
        views->Remove(view);
        if (views->empty()) m_medallionIdentifierToMedallionViewMap.Remove(id);
    }
    view->Release();
}

void MedallionViews::Update() {
    for (std::size_t i = 0; i < m_activeViews.size();) {
        const std::shared_ptr<IMedallionView> view = m_activeViews[i];
        if (!view->IsMarkedForDestruction()) view->Update();
        if (view->IsMarkedForDestruction()) {
            Remove(view->MedallionId(), view);
        } else {
            ++i;
        }
    }
}

void MedallionViews::RefreshMedallion(std::string_view id) {
    const MedallionViewList* views = m_medallionIdentifierToMedallionViewMap.Find(id);
    if (!views) return;
    for (const auto& view : MedallionViewList(*views)) view->Refresh();
}

void MedallionViews::Release() {
    for (const auto& view : std::exchange(m_activeViews, {})) view->Release();
    m_medallionIdentifierToMedallionViewMap.Clear();
}

engine::Maybe<presentation::ICeremonyStreamDestination> MedallionViews::TryGetMedallionCeremonyStreamDestination(
    std::string_view id) const {
    const MedallionViewList* views = m_medallionIdentifierToMedallionViewMap.Find(id);
    if (!views) return {};
    for (const auto& view : *views) {
        if (view->IsMarkedForDestruction()) continue;
        if (auto* destination = dynamic_cast<presentation::ICeremonyStreamDestination*>(view.get())) return destination;
    }
    return {};
}

}  // namespace hud
