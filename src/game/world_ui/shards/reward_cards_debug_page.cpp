/*
 * Offers a debug page that draws reward cards through the same strategy type that handles card
 * rewards, and shows the deck's state as text. Opening the page fetches the services, registers
 * the page's card pack and adds a deck if none has the chosen name. The deck service reference
 * doubles as the sign that this setup succeeded, so the other methods check it first. The pack is
 * registered only while the page is open, but the deck stays until the page is destroyed.
 */
#include <memory>
#include <optional>
#include <string>

#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "kit/debug/debug_menu_page.h"
#include "kit/framework/roots/app_mono.h"
#include "kit/framework/services/service_manager.h"
#include "kit/framework/signals/signal_service.h"
#include "rules/account/game_account_service.h"
#include "rules/account/reward_cards/reward_card_deck_service.h"
#include "rules/account/rewards/reward_handler.h"
#include "rules/account/shards/shard_system_service.h"
#include "rules/board/board_info_service.h"

namespace world_ui {

namespace {

// Lets testers draw from a deck of reward cards, one by one.
class RewardCardsDebugPage : public debug::DebugMenuPage {
public:
    void OnPageOpened() override {
        const auto app = framework::AppMono::Instance();
        if (!app) return;
        framework::ServiceManager& services = app->GetServiceManager();
        const auto shards = services.GetService<account::ShardSystemService>();
        const auto decks = services.GetService<account::RewardCardDeckService>();
        const auto signals = services.GetService<framework::SignalService>();
        const auto accounts = services.GetService<account::GameAccountService>();
        const auto boardInfo = services.GetService<board::BoardInfoService>();
        const auto rewards = services.GetService<account::RewardHandler>();
        // All services are needed; if one is missing, the page stays without a deck service and
        // its buttons do nothing.
        if (!shards || !decks || !signals || !accounts || !boardInfo || !rewards) return;

        m_decks = *decks;
        m_decks->RegisteredRewardCardPacks.Add(m_rewardCardPack);
        m_strategy.emplace(*accounts, *decks, *rewards, *boardInfo, *signals);
        // An existing deck of this name is used as it is. When the page is opened again, its own
        // deck is normally still there, so the shuffler that the deck uses is not replaced under
        // it.
        if (!m_decks->HasDeck(m_deckName)) {
            m_ownDeck = std::make_shared<account::RewardCardDeck>(m_deckName, m_shuffler.emplace(shards->RandomSeed()), true);
            m_decks->AddDeck(m_ownDeck);
            // Resetting goes by name, so the deck has to be added to the service first.
            m_decks->ResetDeck(m_deckName);
        }
        ShowDeck();
    }

    void OnPageClosed() override {
        if (m_decks) m_decks->RegisteredRewardCardPacks.Remove(m_rewardCardPack);
    }

    void Describe(engine::Fields& f) override {
        DebugMenuPage::Describe(f);
        f("DeckName", m_deckName)("RewardCardPack", m_rewardCardPack)("DeckLabel", m_deckLabel);
        f("DrawCard", &RewardCardsDebugPage::DrawCard)("RefillDeck", &RewardCardsDebugPage::RefillDeck);
    }

protected:
    // Takes the page's own deck out of the service, because the deck's shuffler is destroyed with the page.
    void OnDestroyed() override {
        // The service is unset if the page was never opened successfully.
        if (m_decks) m_decks->RemoveDeck(m_ownDeck);
    }

private:
    void DrawCard() {
        if (!m_decks) return;
        // Dereferencing is valid because opening the page creates the strategy right after setting
        // the deck service, which was checked above.
        account::IRewardHandlerStrategy& strategy = *m_strategy;
        const auto card = std::make_shared<account::RewardCardsRewardItem>(m_deckName, 1);
        // The text is refreshed only if the strategy has handled the card.
        if (strategy.TryHandle(card, {"Debug", "Debug", {}, account::CurrencyChangeReason::Debug})) ShowDeck();
    }

    void RefillDeck() {
        if (!m_decks) return;
        m_decks->ResetDeck(m_deckName);
        ShowDeck();
    }

    // Callers must have checked the deck service. The text is empty when no deck has this name.
    std::string DeckDebugDisplay() const {
        const auto deck = m_decks->TryGetDeckInfo(m_deckName);
        return deck ? deck->ToString() : "";
    }

    void ShowDeck() { m_deckLabel->SetText(DeckDebugDisplay()); }

    std::string m_deckName = "ExampleRewardCardsPack";
    engine::Shared<account::RewardCardPack> m_rewardCardPack;
    engine::Ref<engine::Label> m_deckLabel;
    engine::Ref<account::RewardCardDeckService> m_decks;
    std::optional<account::RewardCardsRewardItemStrategy> m_strategy;
    // Filled only when the page adds its own deck.
    std::optional<account::RewardCardDeckShuffler> m_shuffler;
    // Declared after the shuffler, so that the page's hold on the deck is released before the
    // shuffler is destroyed.
    account::RewardCardDeckPtr m_ownDeck;
};

const engine::Registered<RewardCardsDebugPage> s_rewardCardsDebugPage;

}  // namespace

}  // namespace world_ui
