#include "rules/account/reward_cards/reward_card_deck.h"

#include "rules/account/game_account.h"
#include "rules/account/shards/shard_system_service.h"

namespace account {

static std::string DeckProgressKey(const std::string& deck) { return "Deck_" + deck; }

int RewardCardCollectionState::GetDeckProgressIndex(const std::string& deck) const {
    const auto& account = m_gameAccountService.ActiveAccount();
    return account ? account->Ints().GetValueOrDefault(DeckProgressKey(deck)) : 0;
}

void RewardCardCollectionState::SetDeckProgressIndex(const std::string& deck, int value) {
    const auto& account = m_gameAccountService.ActiveAccount();
    if (!account) return;
    if (value == 0) {
        account->Ints().TryRemove(DeckProgressKey(deck));
    } else {
        account->Ints().Set(DeckProgressKey(deck), value);
    }
}

bool RewardCardCollectionState::IsConsumableClaimed(const std::string& tokenIdentifier) const {
    const auto& account = m_gameAccountService.ActiveAccount();
    return account && account->Tags().Contains(tokenIdentifier);
}

RewardCards RewardCardDeckBuilder::BuildDeck(const IRewardCardPack& pack) const {
    RewardCards deck;
    for (const RewardCards& cards : {pack.ConstantCards(), SelectTokenCards(pack)}) {
        for (const auto& card : cards) {
            if (card) deck.Add(std::make_shared<RewardCard>(card->Name(), CopyShards({card->Item()})[0]));
        }
    }
    return deck;
}

// Selects the cards of the first few figures. Only if the player needs nothing of these, those of the next few are looked at.
RewardCards RewardCardDeckBuilder::SelectTokenCards(const IRewardCardPack& pack) const {
    RewardCards selection;
    const auto tokenPacks = pack.TokenPacks();
    const int window = pack.UniqueTokenCount();
    for (int i = 0; window > 0 && i < tokenPacks.Count() && (selection.empty() || i % window != 0); ++i) {
        for (const auto& card : tokenPacks[i]->ConstantCards()) {
            if (card && IsValidConsumableCard(*card, selection)) selection.Add(card);
        }
    }
    return selection;
}

bool RewardCardDeckBuilder::IsValidConsumableCard(const IRewardCard& card, const RewardCards& selection) const {
    const auto shard = std::dynamic_pointer_cast<events::Shard>(card.Item());
    if (!shard || shard->ShardType() != events::ShardTypeEnum::Consumable || m_cardChecker.IsConsumableClaimed(shard->ItemName()))
        return false;
    int held = m_shardSystemService.GetShardsCount(shard->Key());
    for (const auto& taken : selection) {
        if (RewardCardPackQueries::ContainsShard(*taken, shard->Key()))
            held += std::static_pointer_cast<events::Shard>(taken->Item())->Count();
    }
    return held < m_shardSystemService.GetCountRequirement(shard->Key());
}

void RewardCardDeck::Populate(const IRewardCardPack& pack, const RewardCardDeckBuilder& builder) {
    m_discarded.clear();
    m_remaining = builder.BuildDeck(pack);
    m_shuffler.Shuffle(m_remaining);
}

std::shared_ptr<const IRewardCard> RewardCardDeck::TryDraw() {
    if (Empty()) return nullptr;
    Discard(1);
    return m_discarded.back();
}

void RewardCardDeck::Discard(int count) {
    const auto first = m_remaining.end() - std::clamp(count, 0, m_remaining.Count());
    m_discarded.insert(m_discarded.end(), first, m_remaining.end());
    m_remaining.erase(first, m_remaining.end());
}

void RewardCardDeck::Clear() {
    m_remaining.clear();
    m_discarded.clear();
}

std::string RewardCardDeck::ToString() const {
    const auto list = [](const RewardCards& cards) {
        std::string text = "{\n";
        for (const auto& card : cards) text += "- " + card->Name() + ",\n";
        return text + "}\n";
    };
    return "Name: " + m_name + "\nRemaining Cards:\n" + list(m_remaining) + "Discarded Cards:\n" + list(m_discarded);
}

}  // namespace account
