#pragma once

#include "inventory/items.h"

namespace account {

// A pouch: so many cards drawn from a deck.
class RewardCardsRewardItem : public inventory::ItemAmount {
public:
    explicit RewardCardsRewardItem(std::string deckName = {}, int amount = 0) : ItemAmount(amount), m_deckName(std::move(deckName)) {}
    std::string ItemName() const override { return m_deckName; }

private:
    std::string m_deckName;
};

}  // namespace account
