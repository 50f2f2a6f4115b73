#include "rules/social/mischief/mischief_cards.h"

#include "engine/base/random.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/pictures/sprite.h"

namespace social {

static const engine::Registered<MischiefCardSO> s_mischiefCard;
static const engine::Registered<MischiefCardDeckSO> s_mischiefCardDeck;

void MischiefCardSO::Describe(engine::Fields& f) {
    f("CardId", CardId)("BannerImageSprite", BannerImageSprite)("DescriptionLocaKey", DescriptionLocaKey);
    f("RewardImageSprite", RewardImageSprite)("RewardLocaKey", RewardLocaKey);
}

void MischiefCardDeckSO::Describe(engine::Fields& f) { f("MischiefCards", MischiefCards)("Tradables", Tradables); }

std::shared_ptr<MischiefCardSO> MischiefCardProvider::TryGetRandomCard() const {
    if (!m_mischiefCardDeckSO || m_mischiefCardDeckSO->MischiefCards.empty()) return {};
    return m_random.Choose(m_mischiefCardDeckSO->MischiefCards);
}

MischiefCards MischiefCardProvider::TryGetAvailableCards() const {
    const auto card = TryGetRandomCard();
    return card ? MischiefCards{card} : MischiefCards();
}

engine::List<inventory::ItemPtr> MischiefCardProvider::GetTradables() const {
    return m_mischiefCardDeckSO ? m_mischiefCardDeckSO->Tradables : engine::List<inventory::ItemPtr>();
}

}  // namespace social
