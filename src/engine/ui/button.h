#pragma once

#include "engine/ui/event_list.h"
#include "engine/ui/selectable.h"

namespace engine {

// Does something when the player taps it.
class Button : public Selectable {
public:
    EventList& Clicked() { return m_clicked; }

    // As if the player had tapped it: nothing when it can't be used.
    void Click();

    void Describe(Fields& f) override;

    void OnPointerClick(const PointerEvent& event) override;

private:
    EventList m_clicked;
};

}  // namespace engine
