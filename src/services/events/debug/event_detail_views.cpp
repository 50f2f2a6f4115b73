/*
 * Fills the debug panels that each show one side of an event. UpdateUI looks the event up by the
 * id from Initialise and hands it to Show; text views then build one string in TextOn, and list
 * views make their rows anew in AddRows. A button in a list acts on the event and then runs
 * UpdateUI again. The timer and the giveaway form work otherwise: their Show keeps a reference,
 * which later updates or clicks use.
 */
#include "services/events/debug/event_detail_views.h"

#include <charconv>
#include <fmt/core.h>

#include "engine/base/enum_names.h"
#include "engine/base/text.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/template.h"
#include "engine/ui/text_field.h"
#include "engine/ui/toggle.h"
#include "kit/debug/filtered_list_view.h"
#include "services/events/content/built_in_proxies.h"
#include "services/events/event_service.h"
#include "services/events/giveaway/giveaway_module.h"

namespace events {

namespace {

// These make the concrete views known by type. EventTextView and EventListView are abstract, so
// they have no entry.
const engine::Registered<EventTimerView> s_timerView;
const engine::Registered<EventCriteriaView> s_criteriaView;
const engine::Registered<EventLevelGroupsView> s_levelGroupsView;
const engine::Registered<EventCustomPayloadView> s_customPayloadView;
const engine::Registered<EventGoalsView> s_goalsView;
const engine::Registered<EventRewardsView> s_rewardsView;
const engine::Registered<EventNotificationsView> s_notificationsView;
const engine::Registered<EventCollectableItemsView> s_collectableItemsView;
const engine::Registered<EventCollectableItemView> s_collectableItemView;
const engine::Registered<EventGiveawayView> s_giveawayView;

// The unit follows the number directly and must bring its own space: 90 with " secs" gives "90
// secs". Without a number the unit is left out too.
std::string NumberOr(const std::optional<int>& number, std::string_view unit = "") {
    return number ? fmt::format("{}{}", *number, unit) : "N/A";
}

std::string RuleText(const GoalRule& rule) {
    return fmt::format("Rule: '{}' - CollectableItem: '{}' - Comparer: '{}' - Value: '{}' - IsSatisfied: '{}'", rule.FormulaType, rule.Type,
                       rule.Comparator, NumberOr(rule.TryGetRuleValue()), rule.IsSatisfied() ? "True" : "False");
}

// Five coins with two gems as fallback give "coins : 5 [ gems : 2 ]"; without a fallback the text
// is "coins : 5 ", and its last space parts it from the next credit in RewardText.
std::string CreditText(const CreditsModel& credit) {
    std::string text = fmt::format("{} : {} ", credit.currency, credit.quantity);
    if (credit.fallbackItems.empty()) return text;
    text += "[ ";
    for (const CreditableItem& item : credit.fallbackItems) text += fmt::format("{} : {} ", item.currency, item.quantity);
    return text + "]";
}

std::string RewardText(const Reward& reward) {
    std::string credits;
    for (const CreditsModel& credit : reward.Credits) credits += CreditText(credit);
    return fmt::format("Id: {}\nType: {}\nCredits: {}\nRewardViewRel: {}\nIAP ID: {}\nAdditional Unlock Criteria: {}", reward.Id,
                       reward.Type, credits, reward.RewardViewRel, reward.IapId, reward.AdditionalUnlockCriteria);
}

}  // namespace

// Callers subtract the present time without looking at the order, so a moment five minutes ago
// arrives as minus five minutes and is raised to zero here.
std::string RemainingTime(engine::TimeSpan span) { return std::max(span, engine::TimeSpan()).ToText(); }

// Only the id is stored, so each call works on the event that the service has under it at that
// moment.
void EventDetailView::UpdateUI() {
    if (const EventPtr event = foundation::ServiceManager::Get<EventService>()->GetEventById(m_eventId)) Show(*event);
}

void EventTimerView::Describe(engine::Fields& f) { f("TimerLabel", m_timerLabel); }

void EventTimerView::OnUpdate() {
    using enum EventStateCategory;
    // Holds until the first Show has set the event, which UpdateUI does only when the service
    // knows the id.
    if (!m_eventInstance) return m_timerLabel->SetText("Timer not set");
    const Event& event = *m_eventInstance;
    switch (event.StateCategory()) {
        case Loading: return m_timerLabel->SetText("Loading...");
        case Announcement: return m_timerLabel->SetText("Starts In: " + RemainingTime(event.StartTime() - event.UtcNow()));
        case Active: return m_timerLabel->SetText("Ends In: " + RemainingTime(event.EndTime() - event.UtcNow()));
        // Ending and Terminated both come here.
        default: return m_timerLabel->SetText("Ended");
    }
}

void EventTextView::Describe(engine::Fields& f) { f("Text", m_text); }

void EventTextView::Show(Event& event) { m_text->SetText(TextOn(event)); }

std::string EventCriteriaView::TextOn(Event& event) const {
    const auto criteria = event.GetComponentProxyByType<ComponentProxyCriteria>();
    // Without a criteria component each lookup gives no number, so the four lines stay and read
    // "N/A".
    const auto number = [&](CriterionType type) { return criteria ? criteria->TryGetIntegerValue(type) : std::nullopt; };
    using enum CriterionType;
    return fmt::format("Visibility Level: {}\nRequired Level: {}\nRandom Seed: {}\nEvent Duration: {}", NumberOr(number(VisibilityLevel)),
                       NumberOr(number(RequiredLevel)), NumberOr(number(RandomSeed)), NumberOr(number(EventDuration), " secs"));
}

std::string EventLevelGroupsView::TextOn(Event& event) const {
    const auto groups = event.GetComponentProxyByType<ComponentProxyLevelGroups>();
    if (!groups) return "N/A";
    std::string text;
    // Each group starts with its own line break, so the text opens with an empty line. An id
    // without levels reads "Error!" and the loop goes on; a component without ids gives an empty
    // text, not "N/A".
    for (const std::string& id : groups->LevelGroupIds()) {
        const auto levels = groups->TryGetLevelGroupById(id);
        text += "\nGroup Id: " + id + "\nLevels: " + (levels ? foundation::Json::Serialize(*levels) : "Error!");
    }
    return text;
}

std::string EventCustomPayloadView::TextOn(Event& event) const {
    // A null payload gives an empty label instead of JSON.
    return event.CustomPayload().IsNull() ? std::string() : engine::WriteJson(event.CustomPayload(), /*indented*/ true);
}

void EventListView::Describe(engine::Fields& f) { f("RowTemplate", m_rowTemplate)("ButtonTemplate", m_buttonTemplate); }

void EventListView::Show(Event& event) {
    // Without this, each UpdateUI would add the whole list again below the old one.
    m_rows.Clear();
    AddRows(event);
}

// Returns the row, so that a caller can colour its label or find a view inside it. A template
// without a label is accepted, and the text is then dropped.
engine::SceneObject& EventListView::AddRow(const std::string& text) {
    engine::SceneObject& row = m_rows.Create(*m_rowTemplate, Object());
    if (const auto label = row.Find<engine::Label>()) label->SetText(text);
    return row;
}

void EventListView::AddButton(const std::string& text, std::function<void()> onPressed) {
    const engine::SceneObject& button = m_rows.Create(*m_buttonTemplate, Object());
    // The action runs first, so that the new rows show its result. UpdateUI comes last because it
    // clears the rows, this button among them.
    button.Find<debug::ClickableListMenuItem>()->Setup(text, [this, onPressed = std::move(onPressed)](const std::string&) {
        onPressed();
        UpdateUI();
    });
}

void EventGoalsView::AddRows(Event& event) {
    for (const GoalPtr& goal : event.Goals()) {
        // Asked once, so that the word in the text and the colour of the row agree.
        const bool isCompleted = goal->IsCompleted();
        std::string text = fmt::format("Goal: '{}' - {}\n", goal->Id, isCompleted ? "(Complete)" : "(Incomplete)");
        for (const GoalRule& rule : goal->Rules) text += RuleText(rule);
        AddRow(text).Find<engine::Label>()->SetColour(isCompleted ? engine::Colour{0, 0, 1, 1} : engine::Colour{1, 0, 0, 1});
    }
}

// Goes through the rewards once for each heading, which keeps the groups together whatever the
// order of the list.
void EventRewardsView::AddRows(Event& event) {
    AddRow("Not ready:");
    for (const RewardPtr& reward : event.Rewards()) {
        // Not being claimable isn't enough: a claimed reward may not be claimable either, and
        // belongs under the last heading.
        if (!reward->IsClaimable() && !reward->IsClaimed()) AddRow(RewardText(*reward));
    }
    AddRow("Claimable:");
    for (const RewardPtr& reward : event.Rewards()) {
        if (!reward->IsClaimable()) continue;
        AddRow(RewardText(*reward));
        // The pointer is captured by copy, as the loop's reference is gone by the time the button
        // is pressed.
        AddButton("Claim", [reward] { reward->Claim(); });
    }
    AddRow("Claimed:");
    for (const RewardPtr& reward : event.Rewards()) {
        if (reward->IsClaimed()) AddRow(RewardText(*reward));
    }
}

void EventNotificationsView::AddRows(Event& event) {
    AddRow("Pending:");
    for (const Notification& notification : event.Inbox().GetPendingNotifications()) {
        AddRow("Id: " + notification.Id + "\nType: " + notification.Type);
        // Keeps a copy of the id, not the notification, which belongs to a list that may have
        // changed by the time of the press. The rebuild after it reads the inbox again.
        AddButton("Consume", [inbox = engine::Ref(event.Inbox()), id = notification.Id] { inbox->ConsumeNotification(id); });
    }
    AddRow("Consumed:");
    for (const Notification& notification : event.Inbox().GetConsumedNotifications())
        AddRow("Id: " + notification.Id + "\nType: " + notification.Type);
}

void EventCollectableItemsView::AddRows(Event& event) {
    const auto items = event.GetComponentProxyByType<ComponentProxyCollectableItems>();
    if (!items) return;
    // The row gets no text of its own: the item view inside it fills itself. Adding items there
    // refreshes that row alone, not the list.
    for (const std::string& id : items->CollectableItemsIds()) AddRow("").Find<EventCollectableItemView>()->Initialise(event, id);
}

void EventCollectableItemView::Describe(engine::Fields& f) {
    f("Text", m_text)("InputField", m_inputField)("OnAddItems", &EventCollectableItemView::OnAddItems);
}

void EventCollectableItemView::Initialise(Event& event, std::string itemId) {
    m_event = event;
    m_itemId = std::move(itemId);
    m_inputField->SetText("0");
    // Must come after the event and the id are set, as it reads both.
    UpdateAmount();
}

void EventCollectableItemView::UpdateAmount() {
    const auto items = m_event->GetComponentProxyByType<ComponentProxyCollectableItems>();
    m_text->SetText("Id: " + m_itemId + "\nAmount: " + NumberOr(items->TryGetCollectedItemValue(m_itemId)));
}

// Adds the typed number to the item, then resets the field and reads the amount back from the
// event, so the label shows what was really stored.
void EventCollectableItemView::OnAddItems() {
    const std::string_view typed = engine::Trim(m_inputField->Text());
    std::uint32_t amount = 0;
    const auto [end, error] = std::from_chars(typed.data(), typed.data() + typed.size(), amount);
    // The whole text must be one unsigned 32-bit number. "12" gives 12; "12a" stops before its
    // end, "-3" and an empty field don't parse, and 4294967296 is out of range, so these all count
    // as 0.
    if (error != std::errc() || end != typed.data() + typed.size()) amount = 0;
    m_event->GetComponentProxyByType<ComponentProxyCollectableItems>()->CollectItemById(m_itemId, amount);
    m_inputField->SetText("0");
    UpdateAmount();
}

void EventGiveawayView::Describe(engine::Fields& f) {
    f("FullNameField", m_fullNameField)("EmailField", m_emailField)("AddTicketsField", m_addTicketsField);
    f("ConsentToggle", m_consentToggle)("Output", m_output)("TicketsOutput", m_ticketsOutput);
    f("OnIsRegisteredClicked", &EventGiveawayView::OnIsRegisteredClicked)("OnRegisterClicked", &EventGiveawayView::OnRegisterClicked);
    f("OnSetTicketsClicked", &EventGiveawayView::OnSetTicketsClicked);
}

void EventGiveawayView::Show(Event& event) {
    // An event without this module leaves m_module as it was; HasModule answers for the buttons
    // while none is set.
    if (const auto module = event.GetModule<GiveawayModule>()) Initialise(*module);
}

void EventGiveawayView::Initialise(GiveawayModule& module) { m_module = module; }

// Every click handler asks this before it uses the module. The hint goes to the label that the
// caller names.
bool EventGiveawayView::HasModule(engine::Label& output) const {
    if (!m_module) output.SetText("Update UI to initialise the module.");
    return static_cast<bool>(m_module);
}

void EventGiveawayView::OnIsRegisteredClicked() {
    if (HasModule(*m_output)) ShowRegistrationState();
}

// The bare dash and the dots stand while the answer is awaited, and both labels are then replaced
// together.
engine::Task<> EventGiveawayView::ShowRegistrationState() {
    m_output->SetText("Registration State -");
    m_ticketsOutput->SetText("...");
    UpdateStateForIsRegistered(co_await m_module->GetRegistrationState());
}

void EventGiveawayView::UpdateStateForIsRegistered(const inventory::GiveawayState& state) {
    m_output->SetText("Registration State - " + engine::EnumName(state.Status));
    m_ticketsOutput->SetText(std::to_string(state.Tickets));
}

void EventGiveawayView::OnRegisterClicked() {
    if (HasModule(*m_output)) Register();
}

engine::Task<> EventGiveawayView::Register() {
    m_output->SetText("Register -");
    // The line begun above is completed with the status, whichever it is, so a refusal shows in
    // the same place as a success.
    const auto status = co_await m_module->Register(m_fullNameField->Text(), m_emailField->Text(), m_consentToggle->IsOn());
    m_output->SetText("Register - " + engine::EnumName(status));
}

void EventGiveawayView::OnSetTicketsClicked() {
    if (!HasModule(*m_ticketsOutput)) return;
    // Text that isn't a number ends here with nothing sent and the labels untouched, unlike in
    // OnAddItems, which goes on with 0.
    if (const auto tickets = engine::ParseInt(engine::Trim(m_addTicketsField->Text()))) SetTickets(*tickets);
}

engine::Task<> EventGiveawayView::SetTickets(int tickets) {
    m_output->SetText("Set Tickets -");
    // A count from an earlier query may no longer hold once tickets are set. The answer brings
    // only a status, so the label stays empty until the registration state is asked for again.
    m_ticketsOutput->SetText("");
    const auto status = co_await m_module->SetTickets(tickets);
    m_output->SetText("Set Tickets - " + engine::EnumName(status));
}

}  // namespace events
