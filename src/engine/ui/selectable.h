#pragma once

#include <string>

#include "engine/base/ref.h"
#include "engine/draw/canvas_group.h"
#include "engine/scene/component.h"
#include "engine/ui/pointer_handlers.h"

namespace engine {

class ClipPlayer;
class Graphic;

enum class WidgetLook { Normal, Highlighted, Pressed, Selected, Disabled };

// How a widget shows its look: not at all, by a tint of its target graphic, or by clips of its object's ClipPlayer.
enum class Transition { None, Tint, Clips };

// The clip for each look. An empty name plays nothing; without one for "Disabled" the widget turns grey by itself.
struct TransitionNames {
    std::string normal = "Normal";
    std::string highlighted = "Highlighted";
    std::string pressed = "Pressed";
    std::string selected = "Selected";
    std::string disabled = "Disabled";

    const std::string& Of(WidgetLook look) const;
    void Describe(Fields& f);
};

// Base of the widgets that the player presses. One that is not interactable is shown grey and takes no presses; one that
// is merely disabled takes none either but keeps its look.
class Selectable : public Component, public IHoverHandler, public IPressHandler, public ISelectHandler, public ICanvasGroupListener {
public:
    // Whether the widget can be used: by its own flag; and by those of the canvas groups above it too.
    bool IsInteractable() const { return m_isInteractable; }
    void SetInteractable(bool isInteractable);
    bool CanBeUsed() const;

    Maybe<Graphic> TargetGraphic() const;

    engine::Transition Transition() const { return m_transition; }
    const TransitionNames& Transitions() const { return m_names; }
    void SetTransitions(TransitionNames names) { m_names = std::move(names); }
    WidgetLook Look() const { return m_look; }

    void Describe(Fields& f) override;

    void OnPointerEnter(const PointerEvent& event) override;
    void OnPointerExit(const PointerEvent& event) override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnSelected() override;
    void OnDeselected() override;
    void OnCanvasGroupChanged() override;

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnFieldsAnimated() override;

private:
    WidgetLook WantedLook() const;
    void Refresh();
    void Show(WidgetLook look);
    void ShowColours();
    Maybe<ClipPlayer> Player() const;

    bool m_isInteractable = true;
    engine::Transition m_transition = engine::Transition::Tint;
    TransitionNames m_names;
    Ref<Graphic> m_targetGraphic;  // when absent, the graphic of the widget's own object

    bool m_isPointed = false;
    bool m_isPressed = false;
    bool m_isSelected = false;
    WidgetLook m_look = WidgetLook::Normal;
    std::string m_clip;  // the clip that has given the widget its present look
};

}  // namespace engine
