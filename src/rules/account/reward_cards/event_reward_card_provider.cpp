#include "rules/account/reward_cards/event_reward_card_provider.h"

#include "rules/events/end_of_content_event.h"

namespace account {

static RewardCardPackPtr PackOfEvent(const events::IEvent* event, const std::string& name) {
    const auto* const packs = dynamic_cast<const IRewardCardPackEvent*>(event);
    return packs ? packs->TryGetPack(name) : nullptr;
}

// Finds the pack in the live events. The next run of an event may be listed already and have other cards in a pack of that name, so
// an event that is on comes first.
RewardCardPackPtr EventRewardCardProvider::TryGetPack(const std::string& name) {
    if (const auto* const cached = m_cachedEventPacks.Find(name)) return *cached;
    RewardCardPackPtr found;
    for (const events::IEvent* event : m_eventService.GetAllEvents()) {
        if (auto pack = event->IsOn() || !found ? PackOfEvent(event, name) : nullptr) found = std::move(pack);
    }
    if (found) m_cachedEventPacks.Set(name, found);
    return found;
}

RewardCardDeckPtr EventRewardCardProvider::TryGetDeck(const std::string& name) {
    if (const auto* const cached = m_cachedEventDecks.Find(name)) return *cached;
    const RewardCardPackPtr pack = TryGetPack(name);
    if (!pack) return nullptr;
    return m_cachedEventDecks[name] = m_deckFactory.CreateRewardCardDeck(*pack, /*canReset=*/true);
}

void EventRewardCardProvider::PurgeInvalidDecks() {
    m_cachedEventPacks.RemoveIf([events = m_eventService.GetAllEvents()](const auto& cached) {
        return std::ranges::none_of(events, [&](const events::IEvent* event) {
            return event->StateCategory() == events::EventStateCategory::Active && PackOfEvent(event, cached.first) == cached.second;
        });
    });
    m_cachedEventDecks.RemoveIf([this](const auto& cached) { return !m_cachedEventPacks.Contains(cached.first); });
}

}  // namespace account
