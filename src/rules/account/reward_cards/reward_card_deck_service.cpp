#include "rules/account/reward_cards/reward_card_deck_service.h"

#include "kit/foundation/log_utils.h"

namespace account {

static RewardCardDeckService::Rewards RewardsFromTheEnd(const RewardCards& cards, int count) {
    engine::List<inventory::ItemPtr> rewards;
    for (auto card = cards.rbegin(); card != cards.rend() && rewards.Count() < count; ++card) rewards.Add((*card)->Item());
    return rewards.empty() ? std::nullopt : std::optional(rewards);
}

RewardCardDeckService::RewardCardDeckService(RewardHandler& rewardHandler, GameAccountProvider& gameAccountProvider,
                                             const ShardSystemService& shardSystemService, engine::List<IRewardCardDeckProvider*> providers)
    : m_rewardHandler(rewardHandler),
      m_collectionState(gameAccountProvider),
      m_deckBuilder(shardSystemService, m_collectionState),
      m_rewardCardDeckProviders(std::move(providers)) {
    gameAccountProvider.ActiveGameAccountChanged.Add(this, &RewardCardDeckService::OnActiveAccountChanged);
}

// Clears the decks: another player has drawn other cards, and needs other figures.
void RewardCardDeckService::OnActiveAccountChanged(GameAccount&) {
    for (const auto& [name, populated] : m_populatedDecks) {
        if (const auto deck = populated.lock()) deck->Clear();
    }
    m_populatedDecks.Clear();
    m_lastDraws.Clear();
}

void RewardCardDeckService::PurgeInvalidDecks() {
    for (IRewardCardDeckProvider* provider : m_rewardCardDeckProviders) provider->PurgeInvalidDecks();
}

RewardCardPackPtr RewardCardDeckService::TryGetPack(const std::string& name) const {
    for (IRewardCardDeckProvider* provider : m_rewardCardDeckProviders) {
        if (auto pack = provider->TryGetPack(name)) return pack;
    }
    const auto found = std::ranges::find(RegisteredRewardCardPacks, name, &IRewardCardPack::Name);
    return found == RegisteredRewardCardPacks.end() ? nullptr : *found;
}

RewardCardDeckPtr RewardCardDeckService::TryGetDeck(const std::string& name) const {
    for (IRewardCardDeckProvider* provider : m_rewardCardDeckProviders) {
        if (auto deck = provider->TryGetDeck(name)) return deck;
    }
    const auto found = std::ranges::find(m_activeDecks, name, &RewardCardDeck::Name);
    return found == m_activeDecks.end() ? nullptr : *found;
}

RewardCardDeckPtr RewardCardDeckService::TryGetDeckInfo(const std::string& name) {
    const RewardCardDeckPtr deck = TryGetDeck(name);
    if (deck && deck->Unpopulated() && Populate(deck)) deck->Discard(m_collectionState.GetDeckProgressIndex(name));
    return deck;
}

bool RewardCardDeckService::Populate(const RewardCardDeckPtr& deck) {
    const RewardCardPackPtr pack = TryGetPack(deck->Name());
    if (!pack) return false;
    deck->Populate(*pack, m_deckBuilder);
    m_populatedDecks.Set(deck->Name(), deck);
    return true;
}

void RewardCardDeckService::ResetDeck(const std::string& name) {
    const RewardCardDeckPtr deck = TryGetDeck(name);
    if (deck && Populate(deck)) m_collectionState.SetDeckProgressIndex(name, 0);
}

std::optional<RewardCards> RewardCardDeckService::TryDrawCards(const std::string& name, int count) {
    const RewardCardDeckPtr deck = TryGetDeckInfo(name);
    if (!deck) {
        foundation::LogUtils::WarningLog("Unable to Draw Cards because deck: " + name + " not found");
        return std::nullopt;
    }
    constexpr int k_mostAtOnce = 100;
    Cards drawn;
    while (drawn.Count() < std::min(count, k_mostAtOnce)) {
        if (deck->Empty() && deck->CanReset()) ResetDeck(name);
        if (deck->Empty()) {
            foundation::LogUtils::ErrorLog("Deck " + name + " is still empty after being reset", true);
            return std::nullopt;
        }
        drawn.Add(deck->TryDraw());
    }
    m_collectionState.ChangeDeckProgressIndex(name, drawn.Count());
    m_lastDraws.Set(name, drawn);
    return drawn;
}

RewardCardDeckService::Rewards RewardCardDeckService::TryGetNextNRewardsFromDeck(const std::string& name, int count) {
    RewardCardDeckPtr deck = TryGetDeckInfo(name);
    return deck ? RewardsFromTheEnd(deck->Remaining(), count) : std::nullopt;
}

RewardCardDeckService::Rewards RewardCardDeckService::TryGetLastNRewardsFromDeck(const std::string& name, int count) const {
    const RewardCardDeckPtr deck = TryGetDeck(name);
    if (!deck) return std::nullopt;
    const Cards* const lastDraw = m_lastDraws.Find(name);
    return RewardsFromTheEnd(lastDraw && lastDraw->size() > deck->Discarded().size() ? *lastDraw : deck->Discarded(), count);
}

}  // namespace account
