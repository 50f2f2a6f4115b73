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

    // Whether it costs coins, money or an advert. Then it hears nobody who was tapping on and on there before it came, until he breaks
    // his rhythm.
    bool CostsSomething() const { return m_costsSomething; }

    void Describe(Fields& f) override;

    void OnPointerClick(const PointerEvent& event) override;

private:
    EventList m_clicked;
    bool m_costsSomething = false;
};

}  // namespace engine
