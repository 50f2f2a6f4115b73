#include "game/world/debug/card_debug_pages.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "engine/draw/text/label.h"
#include "game/rewards/elements/inventory_item_sprite_atlas.h"
#include "game/rewards/elements/reward_ui_element_factory.h"
#include "game/rewards/elements/reward_ui_element_mono.h"
#include "game/world/flow/card_flows.h"
#include "game/world/world_scene_mono.h"
#include "rules/board/cards/card_services.h"

namespace world {

using TimeFormatType = presentation::GameLocalisationService::GameTimeFormatType;

namespace {

const engine::Registered<ChanceDebugItem> s_chanceDebugItem;
const engine::Registered<TreasureCrateDebugItem> s_treasureCrateDebugItem;
const engine::Registered<ChanceDebugPage> s_chanceDebugPage;
const engine::Registered<TreasureCrateDebugPage> s_treasureCrateDebugPage;

// Writes a card's text, and hides the line of a card that has none.
void ShowCardText(engine::Label& label, const std::string& key) {
    label.Object().SetActive(!key.empty());
    if (key.empty()) return;
    auto& texts = WorldSceneMono::Instance()->Services().localisationService->LocalisationManager().TextLocalisationManager();
    label.SetText(texts.LookupString(key));
}

}  // namespace

void CardDebugItem::Describe(engine::Fields& f) {
    f("ActionTextLabel", ActionTextLabel)("DescriptionTextLabel", DescriptionTextLabel)("SecondaryImage", SecondaryImage);
    f("RewardsContainer", RewardsContainer)("RewardUIElementMono", RewardUIElementMono)("InventoryAtlas", InventoryAtlas);
    f("OnPressed", &CardDebugItem::OnPressed);
}

void CardDebugItem::Init(const board::CardSO& card) {
    m_card = card;
    ShowCardText(*ActionTextLabel, card.ActionLocaKey());
    ShowCardText(*DescriptionTextLabel, card.DescriptionLocaKey());
    SecondaryImage->SetSprite(card.SecondaryImageSprite());
    SecondaryImage->Object().SetActive(card.SecondaryImageSprite() != nullptr);

    const auto gift = card.As<board::IRewardCard>();
    const bool hasRewards = gift && !gift->Rewards().empty();
    RewardsContainer->SetActive(hasRewards);
    if (!hasRewards) return;
    const inventory::ItemPtr& reward = gift->Rewards().back();
    rewards::RewardUIElementFactory::CreateView(reward, RewardUIElementMono.Get(), InventoryAtlas->GetSpriteForItem(reward.get()),
                                                TimeFormat());
}

void CardDebugItem::OnPressed() {
    if (const auto services = IdleBoard()) ShowOnBoard(TryHandleCard(*services, Handler(*services), m_card.Get()));
}

const board::CardHandler& ChanceDebugItem::Handler(const WorldSceneServices& services) const {
    return services.chanceCardService->ChanceCardHandler();
}

TimeFormatType ChanceDebugItem::TimeFormat() const { return TimeFormatType::Default; }

const board::CardHandler& TreasureCrateDebugItem::Handler(const WorldSceneServices& services) const {
    return services.treasureCrateCardService->TreasureCrateCardHandler();
}

TimeFormatType TreasureCrateDebugItem::TimeFormat() const { return TimeFormatType::Custom; }

template <class Deck>
void CardDebugPage<Deck>::Describe(engine::Fields& f) {
    BoardOnlyPage::Describe(f);
    f("Decks", m_decks)("ItemTemplate", ItemTemplate);
}

template <class Deck>
void CardDebugPage<Deck>::ShowBoard(WorldSceneServices&) {
    m_activeItems.Clear();
    for (const board::CardSO* card : GetCards())
        m_activeItems.Create(*ItemTemplate, *m_content).template Find<CardDebugItem>()->Init(*card);
}

template <class Deck>
engine::OrderedSet<const board::CardSO*> CardDebugPage<Deck>::GetCards() const {
    engine::OrderedSet<const board::CardSO*> cards;
    for (const auto& deck : m_decks) {
        for (const board::CardSO* card : deck->Cards()) cards.Add(card);
    }
    return cards;
}

}  // namespace world
