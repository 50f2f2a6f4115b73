#pragma once

#include <memory>
#include <string>

#include "engine/assets/asset.h"
#include "engine/base/list.h"
#include "services/inventory/items.h"

namespace engine {
class Random;
class Sprite;
}  // namespace engine

namespace social {

// A trick that the player can play on an opponent. What it does goes by its id.
class MischiefCardSO : public engine::Asset {
public:
    static constexpr const char* k_taxiCardId = "TaxiMischiefCard";

    std::string CardId;
    engine::Shared<engine::Sprite> BannerImageSprite, RewardImageSprite;
    std::string DescriptionLocaKey, RewardLocaKey;

    void Describe(engine::Fields& f) override;
};

using MischiefCards = engine::List<std::shared_ptr<MischiefCardSO>>;

class MischiefCardDeckSO : public engine::Asset {
public:
    social::MischiefCards MischiefCards;
    engine::List<inventory::ItemPtr> Tradables;

    void Describe(engine::Fields& f) override;
};

// Deals from a deck, which may be missing or empty.
class MischiefCardProvider {
public:
    MischiefCardProvider(std::shared_ptr<const MischiefCardDeckSO> deck, engine::Random& random)
        : m_mischiefCardDeckSO(std::move(deck)), m_random(random) {}

    std::shared_ptr<MischiefCardSO> TryGetRandomCard() const;
    // The cards that an encounter offers; it is only one.
    MischiefCards TryGetAvailableCards() const;
    engine::List<inventory::ItemPtr> GetTradables() const;

private:
    const std::shared_ptr<const MischiefCardDeckSO> m_mischiefCardDeckSO;
    engine::Random& m_random;
};

}  // namespace social
