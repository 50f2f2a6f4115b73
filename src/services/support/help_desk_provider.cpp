/*
 * Passes the game's support requests on to the phone's help desk and brings its events back on the
 * thread that calls Update. HandleEvent puts events in a queue under a lock; Update takes them out
 * one by one, and Raise turns the known ones into the callbacks the game listens to. Login and
 * Logout share a flag that keeps repeated calls from reaching the help desk.
 */
#include "services/support/help_desk_provider.h"

#include <charconv>

#include "engine/base/log.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"

namespace support {

using engine::Value;

static const engine::Registered<HelpDeskSettings> s_helpDeskSettings;

static std::string TextOfEvent(const Value& data, std::string_view name) {
    const Value* const member = data.Find(name);
    return member && member->IsText() ? member->AsText() : "";
}

static int CountOfEvent(const Value& data) {
    const std::string text = TextOfEvent(data, "count");
    int count = 0;
    // The whole text must be a number that fits: "12" gives 12, while "", "12a" and a value too
    // large for int give 0.
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), count);
    return error == std::errc() && end == text.data() + text.size() ? count : 0;
}

void HelpDeskSettings::Describe(engine::Fields& f) { f("DomainName", DomainName)("AndroidAppId", AndroidAppId)("IosAppId", IosAppId); }

void HelpDeskProvider::Install() {
    m_sdk.Install(m_appId, m_domain);
    // Set before the count is requested, so that the answer finds a listener.
    m_sdk.SetEventsListener(this);
    m_sdk.RequestUnreadMessageCount(true);
}

void HelpDeskProvider::Login() {
    if (m_isLoggedIn || UserID.empty()) return;
    Value user = Value::Object{{"userId", UserID}};
    if (!AuthToken.empty()) user.Set("userAuthToken", AuthToken);
    if (!Name.empty()) user.Set("userName", Name);
    m_sdk.Login(user);
    m_isLoggedIn = true;
}

void HelpDeskProvider::Logout() {
    if (std::exchange(m_isLoggedIn, false)) m_sdk.Logout();
}

// Built for each screen from the current Details, so a change to them shows in the next screen
// opened.
Value HelpDeskProvider::Configuration() const {
    Value metadata = Details.Metadata, fields = Value::Object{};
    metadata.Set("tags", Value::Array(Details.Tags.begin(), Details.Tags.end()));
    for (const auto& [name, texts] : Details.CustomIssueFields) fields.Set(name, Value::Array(texts.begin(), texts.end()));
    return Value::Object{{"enableContactUs", "ALWAYS"}, {"customMetadata", metadata}, {"customIssueFields", fields}};
}

void HelpDeskProvider::ShowConversation(const std::string& conversationPrefill) {
    Value configuration = Configuration();
    if (!conversationPrefill.empty()) configuration.Set("conversationPrefillText", conversationPrefill);
    m_sdk.ShowConversation(configuration);
}

void HelpDeskProvider::HandleEvent(std::string name, Value data) {
    const std::lock_guard lock(m_queueMutex);
    m_eventQueue.emplace_back(std::move(name), std::move(data));
}

void HelpDeskProvider::AuthenticationFailedForUser(const std::string& reason) {
    engine::WriteLog(engine::LogLevel::Info, "Authentication Failed for reason " + reason);
}

// The lock is released before the event is raised, so HandleEvent can be called from within a
// callback without a deadlock.
auto HelpDeskProvider::TakeEvent() -> std::optional<Event> {
    const std::lock_guard lock(m_queueMutex);
    if (m_eventQueue.empty()) return std::nullopt;
    Event event = std::move(m_eventQueue.front());
    m_eventQueue.pop_front();
    return event;
}

void HelpDeskProvider::Update() {
    while (const auto event = TakeEvent()) Raise(event->first, event->second);
}

void HelpDeskProvider::Raise(const std::string& name, const Value& data) const {
    if (name == k_sessionStarted) {
        OnSessionBegan();
    } else if (name == k_sessionEnded) {
        OnSessionEnded();
    } else if (name == k_conversationStart && data.Find("message")) {
        // A message that isn't a text still raises the callback, with an empty text; an event
        // without a message is dropped.
        OnConversationStarted(TextOfEvent(data, "message"));
    } else if (name == k_messageAdd && data.Find("body") && TextOfEvent(data, "type") == "text") {
        // Messages of a type other than "text" are dropped.
        OnUserRepliedToConversation(TextOfEvent(data, "body"));
    } else if (name == k_receivedUnreadMessageCount) {
        OnDidReceiveUnreadMessagesCount(CountOfEvent(data));
    }
}

}  // namespace support
