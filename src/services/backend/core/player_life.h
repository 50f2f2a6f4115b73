#pragma once

#include "engine/base/listeners.h"

namespace backend {

// The time in which this device is one and the same player at the backend. It ends in the moment in which the device becomes
// another; a new device's first login changes nobody. Whatever fetches, remembers or waits on a player's behalf is bound to it:
//
//     service.Player().Bind(this, &SocialLinkRepository::ForgetPlayer);
class PlayerLife {
public:
    // When the player goes, the object's tasks end, so that no late answer reaches the next one, and it forgets him.
    template <class C, class M>
    void Bind(C* object, M forget) {
        Bind(object);
        m_forget.Add(object, forget);
    }
    // Binds an object that remembers nothing.
    void Bind(engine::Living* object) { m_endTasks.Add(object, &engine::Living::EndTasks); }

    // Ends the player's time. All tasks end before anybody forgets: none meets the next player half-way.
    void End() const {
        m_endTasks.RaiseEach("A player's tasks");
        m_forget.RaiseEach("What was known of a player");
    }

private:
    engine::Listeners<> m_endTasks, m_forget;
};

}  // namespace backend
