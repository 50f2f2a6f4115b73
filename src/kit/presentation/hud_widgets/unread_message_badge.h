#pragma once

#include <string>

#include "engine/base/listeners.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace engine {
class Label;
}

namespace presentation {

// The badge that tells of unread messages.
class UnreadMessageBadgeMono : public engine::Component {
public:
    void SetImageActive(bool isActive);
    // Writes the number; does nothing on a badge without one.
    void SetAmountLabel(const std::string& amount);
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::SceneObject> m_sceneObject;
    engine::Ref<engine::Label> m_amountLabel;
};

// Shows the badge while there are unread messages, from the first change of their number on.
class UnreadMessageBadgeController : public engine::Living {
public:
    UnreadMessageBadgeController(engine::Listeners<int>& unreadMessagesCountChanged, UnreadMessageBadgeMono& mono);

private:
    void OnUnreadMessagesCountChanged(int count);

    const engine::Ref<UnreadMessageBadgeMono> m_mono;
};

}  // namespace presentation
