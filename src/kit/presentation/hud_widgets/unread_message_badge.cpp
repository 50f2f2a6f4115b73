/*
 * Shows or hides a badge as the number of unread messages changes. The controller subscribes
 * itself when it is built and turns each count into on or off. It does not write the number, which
 * is left to whoever calls SetAmountLabel.
 */
#include "kit/presentation/hud_widgets/unread_message_badge.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "engine/scene/scene_object.h"

namespace presentation {

namespace {

const engine::Registered<UnreadMessageBadgeMono> s_unreadMessageBadge;

}  // namespace

void UnreadMessageBadgeMono::Describe(engine::Fields& f) { f("SceneObject", m_sceneObject)("AmountLabel", m_amountLabel); }

void UnreadMessageBadgeMono::SetImageActive(bool isActive) { m_sceneObject->SetActive(isActive); }

void UnreadMessageBadgeMono::SetAmountLabel(const std::string& amount) {
    if (m_amountLabel) m_amountLabel->SetText(amount);
}

UnreadMessageBadgeController::UnreadMessageBadgeController(engine::Listeners<int>& unreadMessagesCountChanged, UnreadMessageBadgeMono& mono)
    : m_mono(mono) {
    unreadMessagesCountChanged.Add(this, &UnreadMessageBadgeController::OnUnreadMessagesCountChanged);
}

void UnreadMessageBadgeController::OnUnreadMessagesCountChanged(int count) {
    // A count of 0 or less hides the badge. The count is dropped when the reference to the badge
    // tests as empty.
    if (m_mono) m_mono->SetImageActive(count > 0);
}

}  // namespace presentation
