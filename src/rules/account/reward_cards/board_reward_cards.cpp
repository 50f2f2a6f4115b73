#include "rules/account/reward_cards/board_reward_cards.h"

namespace account {

RewardCardPackPtr BoardRewardCardDeckProvider::TryGetPack(const std::string& name) {
    const RewardCardPackPtr pack = m_packCollection->TryGetPack(name);
    return pack ? pack : m_tutorialPackCollection->TryGetPack(name);
}

RewardCardDeckPtr BoardRewardCardDeckProvider::TryGetDeck(const std::string& name) {
    if (const auto* const cached = m_cachedDecks.Find(name)) return *cached;
    const RewardCardPackPtr pack = TryGetPack(name);
    if (!pack) return nullptr;
    return m_cachedDecks[name] = m_deckFactory.CreateRewardCardDeck(*pack, /*canReset=*/pack != m_tutorialPackCollection->TryGetPack(name));
}

std::optional<BoardRewardCardDeckService::Choice> BoardRewardCardDeckService::TryGetRewardCardPack() {
    const WeightedRewardCardPackCollection& tutorial = m_provider.TutorialPackCollection();
    engine::List<int> tried;
    while (const auto place = tutorial.TryGetItemWithIgnoredIndices(tried, m_random)) {
        tried.Add(*place);
        const RewardCardPack& pack = *tutorial.WeightedPacks.Items()[*place].Item();
        const RewardCardDeckPtr deck = m_deckService.TryGetDeckInfo(pack.Name());
        if (deck && !deck->Empty() && deck->Remaining().Count() >= pack.DrawCount) return Choice{pack, true};
    }
    const WeightedRewardCardPackCollection& main = m_provider.PackCollection();
    const auto place = main.TryGetItemWithIgnoredIndices({}, m_random);
    if (!place) return std::nullopt;
    return Choice{*main.WeightedPacks.Items()[*place].Item(), false};
}

}  // namespace account
