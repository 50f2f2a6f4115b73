/*
 * Acts out a help desk session on a test sheet and reports it to the listener as the events of a
 * real one. The screens share Show, which raises the start, then a message if the tester writes
 * one, then the end.
 */
#include "stand_ins/device/help_desk.h"

namespace stand_ins {

using HelpDeskEvents = support::IHelpDeskEventsListener;

void HelpDesk::ShowConversation(const engine::Value& with) {
    unreadMessages = 0;
    Show("Conversation", with);
}

void HelpDesk::RequestUnreadMessageCount(bool) {
    // The count is sent as text, not as a number.
    Raise(HelpDeskEvents::k_receivedUnreadMessageCount, engine::Value::Object{{"count", std::to_string(unreadMessages)}});
}

void HelpDesk::Raise(std::string event, engine::Value data) const {
    if (m_listener) m_listener->HandleEvent(std::move(event), std::move(data));
}

// Takes its arguments by value because it goes on after its callers have returned, when references
// to their strings would no longer hold.
engine::Task<> HelpDesk::Show(std::string page, engine::Value with) {
    configuration = std::move(with);
    Raise(HelpDeskEvents::k_sessionStarted);
    const TestSheets::Sheet sheet{"Help desk", page + "\n" + m_domain, "Nobody reads this", {"Write", "Leave"}};
    if (co_await m_sheets.Show(sheet) == "Write") {
        Raise(HelpDeskEvents::k_conversationStart, engine::Value::Object{{"message", "Hello"}});
        Raise(HelpDeskEvents::k_messageAdd, engine::Value::Object{{"type", "text"}, {"body", "Hello"}});
        // Stands for the desk's reply. It stays unread until ShowConversation sets the count to 0,
        // and the game learns of it only by asking.
        ++unreadMessages;
    }
    Raise(HelpDeskEvents::k_sessionEnded);
}

}  // namespace stand_ins
