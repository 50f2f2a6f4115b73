#pragma once

#include "engine/scene/component.h"

namespace engine {

// Implemented by widgets that look different when a group above them is locked.
class ICanvasGroupListener {
public:
    virtual ~ICanvasGroupListener() = default;
    virtual void OnCanvasGroupChanged() = 0;
};

// Fades, locks or lets touches through a whole group of widgets: its object and all below.
class CanvasGroup : public Component {
public:
    float Alpha() const { return m_alpha; }
    void SetAlpha(float alpha) { m_alpha = alpha; }
    // Whether buttons and the like react.
    bool IsInteractable() const { return m_isInteractable; }
    void SetInteractable(bool interactable);
    // Whether touches hit the group at all.
    bool BlocksRaycasts() const { return m_blocksRaycasts; }
    void SetBlocksRaycasts(bool blocks) { m_blocksRaycasts = blocks; }
    // Whether the group takes no notice of the groups above it.
    bool IgnoresParents() const { return m_ignoresParents; }
    void SetIgnoresParents(bool ignores) { m_ignoresParents = ignores; }

    // Whether the groups of the object and of those above it let its widgets react.
    static bool IsInteractable(const SceneObject& object);

    void Describe(Fields& f) override;

protected:
    void OnEnabled() override { TellWidgets(); }
    void OnDisabled() override { TellWidgets(); }
    void OnFieldsAnimated() override { TellWidgets(); }

private:
    void TellWidgets() const;

    float m_alpha = 1;
    bool m_isInteractable = true;
    bool m_blocksRaycasts = true;
    bool m_ignoresParents = false;
};

}  // namespace engine
