#pragma once

#include "engine/ui/event_list.h"
#include "engine/ui/selectable.h"

namespace engine {

// Does something when the player taps it.
class Button : public Selectable {
public:
    EventList& Clicked() { return m_clicked; }

    // Does as if the player had tapped the button: nothing when it can't be used.
    void Click();

    void Describe(Fields& f) override;

    void OnPointerClick(const PointerEvent& event) override;

private:
    EventList m_clicked;
};

}  // namespace engine
