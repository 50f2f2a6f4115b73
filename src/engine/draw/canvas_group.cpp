#include "engine/draw/canvas_group.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"

namespace engine {

static const Registered<CanvasGroup> s_canvasGroup;

void CanvasGroup::SetInteractable(bool interactable) {
    if (interactable == m_isInteractable) return;
    m_isInteractable = interactable;
    TellWidgets();
}

void CanvasGroup::TellWidgets() const {
    for (ICanvasGroupListener* widget : Object().FindAllInChildren<ICanvasGroupListener>()) widget->OnCanvasGroupChanged();
}

bool CanvasGroup::IsInteractable(const SceneObject& object) {
    for (auto group = object.FindInParents<CanvasGroup>(); group;) {
        if (group->IsEnabled()) {
            if (!group->IsInteractable()) return false;
            if (group->IgnoresParents()) return true;
        }
        const auto parent = group->Object().Parent();
        group = parent ? parent->FindInParents<CanvasGroup>() : nullptr;
    }
    return true;
}

void CanvasGroup::Describe(Fields& f) {
    f("Alpha", m_alpha)("Interactable", m_isInteractable)("BlocksRaycasts", m_blocksRaycasts)("IgnoresParents", m_ignoresParents);
}

}  // namespace engine
