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

    // Whether it costs coins, money or an advert. Then, where it may only just have come, it hears no tap that quickly follows another
    // one or goes on in the same rhythm.
    bool CostsSomething() const { return m_costsSomething; }

    void Describe(Fields& f) override;

    void OnPointerClick(const PointerEvent& event) override;

private:
    EventList m_clicked;
    bool m_costsSomething = false;
};

}  // namespace engine
