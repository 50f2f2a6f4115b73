#pragma once

#include <memory>

#include "engine/base/ordered.h"
#include "game/rewards/elements/reward_ui_element_view.h"
#include "game/world/debug/board_only_page.h"
#include "kit/debug/created_rows.h"
#include "rules/board/cards/card_decks.h"

namespace board {
class CardHandler;
}

namespace world {

// A card with what it says and gives. Pressed while the board is idle, it is played as if the player had drawn it.
class CardDebugItem : public engine::Component {
public:
    void Init(const board::CardSO& card);
    void OnPressed();

    void Describe(engine::Fields& f) override;

protected:
    virtual const board::CardHandler& Handler(const WorldSceneServices& services) const = 0;
    // How the duration of a reward is written that lasts a while.
    virtual presentation::GameLocalisationService::GameTimeFormatType TimeFormat() const = 0;

private:
    engine::Ref<engine::Label> ActionTextLabel, DescriptionTextLabel;
    engine::Ref<engine::Image> SecondaryImage;
    engine::Ref<engine::SceneObject> RewardsContainer;
    engine::Ref<rewards::RewardUIElementMono> RewardUIElementMono;  // shows the last of the card's rewards
    engine::Shared<rewards::InventoryItemSpriteAtlas> InventoryAtlas;
    engine::Maybe<const board::CardSO> m_card;
};

class ChanceDebugItem : public CardDebugItem {
protected:
    const board::CardHandler& Handler(const WorldSceneServices& services) const override;
    presentation::GameLocalisationService::GameTimeFormatType TimeFormat() const override;
};

class TreasureCrateDebugItem : public CardDebugItem {
protected:
    const board::CardHandler& Handler(const WorldSceneServices& services) const override;
    presentation::GameLocalisationService::GameTimeFormatType TimeFormat() const override;
};

// Lists the cards of some decks, each once.
template <class Deck>
class CardDebugPage : public BoardOnlyPage {
public:
    void OnPageClosed() override { m_activeItems.Clear(); }
    void Describe(engine::Fields& f) override;

protected:
    void ShowBoard(WorldSceneServices&) override;

private:
    engine::OrderedSet<const board::CardSO*> GetCards() const;

    engine::List<std::shared_ptr<Deck>> m_decks;
    engine::Shared<engine::Template> ItemTemplate;
    debug::CreatedRows m_activeItems;
};

class ChanceDebugPage : public CardDebugPage<board::ChanceCardDeck> {};
class TreasureCrateDebugPage : public CardDebugPage<board::TreasureCrateCardDeck> {};

}  // namespace world
