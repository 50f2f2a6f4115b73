#pragma once

#include "engine/scene/component.h"

namespace engine {

// Lets the widgets of a canvas take touches; without it, or while it is disabled, they are only looked at. It serves its
// object and everything below that has no receiver of its own.
class TouchReceiver : public Component {
public:
    // Whether only the receiver's widgets hear of the touches that it takes: for a menu over a game that follows the fingers itself.
    bool IsExclusive() const { return m_isExclusive; }
    void SetExclusive(bool exclusive) { m_isExclusive = exclusive; }

    void Describe(Fields& f) override;

private:
    bool m_isExclusive = false;
};

}  // namespace engine
