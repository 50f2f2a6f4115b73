#include "rules/account/reward_cards/event_reward_card_provider.h"

#include "rules/events/end_of_content_event.h"

namespace account {

static RewardCardPackPtr PackOfEvent(const events::IEvent* event, const std::string& name) {
    const auto* const packs = dynamic_cast<const IRewardCardPackEvent*>(event);
    return packs ? packs->TryGetPack(name) : nullptr;
}

RewardCardPackPtr EventRewardCardProvider::TryGetPack(const std::string& name) {
    if (const auto* const cached = m_cachedEventPacks.Find(name)) return *cached;
    for (const events::IEvent* event : m_eventService.GetAllEvents()) {
        if (auto pack = PackOfEvent(event, name)) return m_cachedEventPacks[name] = pack;
    }
    return nullptr;
}

RewardCardDeckPtr EventRewardCardProvider::TryGetDeck(const std::string& name) {
    if (const auto* const cached = m_cachedEventDecks.Find(name)) return *cached;
    const RewardCardPackPtr pack = TryGetPack(name);
    if (!pack) return nullptr;
    return m_cachedEventDecks[name] = m_deckFactory.CreateRewardCardDeck(*pack, /*canReset=*/true);
}

void EventRewardCardProvider::PurgeInvalidDecks() {
    const auto isOver = [events = m_eventService.GetAllEvents()](const auto& cached) {
        return std::ranges::none_of(events, [&](const events::IEvent* event) {
            return event->StateCategory() == events::EventStateCategory::Active && PackOfEvent(event, cached.first);
        });
    };
    m_cachedEventDecks.RemoveIf(isOver);
    m_cachedEventPacks.RemoveIf(isOver);
}

}  // namespace account
