#include "game/social/debug/social_debug_pages.h"

#include <fmt/ranges.h>

#include "engine/app/engine.h"
#include "engine/base/enum_names.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "engine/scene/stage.h"
#include "game/framework/game_transition_service.h"
#include "kit/debug/filtered_list_view.h"
#include "kit/debug/menu_note.h"
#include "kit/foundation/codecs/guid.h"
#include "kit/framework/roots/app_mono.h"
#include "rules/account/game_account_service.h"
#include "rules/social/bots/bot_service.h"
#include "rules/social/game_social_service.h"
#include "rules/social/pos_or_neg/pos_or_neg_social_feature_service.h"
#include "rules/social/trades/matchmaking_trade_service.h"
#include "rules/social/trades/trade_service.h"
#include "services/debug/debug_menu_service.h"

namespace social {

namespace {

const engine::Registered<MatchmakingDebugPage> s_matchmakingDebugPage;
const engine::Registered<SocialTileDebugItem> s_socialTileDebugItem;
const engine::Registered<SocialTileDebugPage> s_socialTileDebugPage;
const engine::Registered<PosOrNegSocialFeatureDebugPage> s_posOrNegSocialFeatureDebugPage;
const engine::Registered<SocialNetworkDebugPage> s_socialNetworkDebugPage;

void CloseMenu() { foundation::ServiceManager::Get<debug::DebugMenuService>()->CloseDebugMenu(); }

// Describes the trade that waits for the tester's answer: the two players' ids, and what each of them gives.
std::string DescribePendingTrade(const MatchmakingTradeService& trades) {
    engine::List<std::string> items, amounts;
    for (const auto& [item, transaction] : trades.PendingTransactions()) {
        items.Add(item);
        amounts.Add(std::to_string(transaction.Quantity));
    }
    return fmt::format("Trade\n{} <-> {}\n{}\n{}", trades.PlayerId(), trades.PendingOpponent()->PlayerId, fmt::join(items, " <-> "),
                       fmt::join(amounts, " <-> "));
}

}  // namespace

void MatchmakingDebugPage::Describe(engine::Fields& f) {
    using Self = MatchmakingDebugPage;
    DebugMenuPage::Describe(f);
    f("TradeButtonTemplate", m_tradeButtonTemplate)("TradeButtonParent", m_tradeButtonParent);
    f("ConfirmationParent", m_confirmationParent)("ConfirmationText", m_confirmationText);
    f("AcceptSharedStateForOpponent", &Self::AcceptSharedStateForOpponent);
    f("DeclineSharedStateForOpponent", &Self::DeclineSharedStateForOpponent)("RefreshCurrentPlayer", &Self::RefreshCurrentPlayer);
}

void MatchmakingDebugPage::OnPageOpened() {
    DebugMenuPage::OnPageOpened();
    RefreshTradeButtons();
}

void MatchmakingDebugPage::RefreshTradeButtons() {
    m_tradeButtons.Clear();
    for (int index = 0; index < framework::AppMono::Service<MatchmakingTradeService>()->GetOpponentsCount(); ++index) {
        const engine::SceneObject& button = m_tradeButtons.Create(*m_tradeButtonTemplate, *m_tradeButtonParent);
        button.Find<debug::ClickableListMenuItem>()->Setup(fmt::format("Trade Opponent {}", index + 1),
                                                           [this, index](const std::string&) { SetSharedStateForOpponent(index); });
    }
}

void MatchmakingDebugPage::SetSharedStateForOpponent(int opponentIndex) {
    if (!framework::AppMono::Service<TradeService>()->TryPrepareSharedStateForOpponent(opponentIndex)) return;
    m_confirmationText->SetText(DescribePendingTrade(*framework::AppMono::Service<MatchmakingTradeService>()));
    m_confirmationParent->SetActive(true);
}

void MatchmakingDebugPage::AcceptSharedStateForOpponent() {
    framework::AppMono::Service<MatchmakingTradeService>()->AcceptSharedStateForOpponent();
    m_confirmationParent->SetActive(false);
    CloseMenu();
}

void MatchmakingDebugPage::DeclineSharedStateForOpponent() {
    framework::AppMono::Service<TradeService>()->DeclineSharedStateForOpponent();
    m_confirmationParent->SetActive(false);
}

void MatchmakingDebugPage::RefreshCurrentPlayer() {
    framework::AppMono::Service<MatchmakingTradeService>()->RefreshCurrentPlayer();
    CloseMenu();
}

void SocialTileDebugItem::Describe(engine::Fields& f) {
    using Self = SocialTileDebugItem;
    f("NameLabel", NameLabel)("StatusLabel", StatusLabel)("OnNegativePressed", &Self::OnNegativePressed);
    f("OnUnaffectedPressed", &Self::OnUnaffectedPressed)("OnPositivePressed", &Self::OnPositivePressed);
}

void SocialTileDebugItem::Init(int tileIndex, const std::string& tileName) {
    m_tileIndex = tileIndex;
    NameLabel->SetText(tileName);
    UpdateStatusLabel();
}

void SocialTileDebugItem::SetStatus(PosOrNegSocialFeatureActions action) {
    auto& statuses = framework::AppMono::Service<PosOrNegSocialFeatureService>()->TileStatusProvider();
    // Removes the tile's earlier statuses, or the new one would wait its turn.
    while (!statuses.ConsumeStatus(m_tileIndex).playerGUID.empty()) continue;
    statuses.SetTileStatus(m_tileIndex, action, foundation::NewGuid());
    UpdateStatusLabel();
}

void SocialTileDebugItem::UpdateStatusLabel() {
    StatusLabel->SetText(engine::EnumName(
        framework::AppMono::Service<PosOrNegSocialFeatureService>()->TileStatusProvider().GetTileStatus(m_tileIndex).action));
}

void SocialTileDebugPage::Describe(engine::Fields& f) {
    DebugMenuPage::Describe(f);
    f("SocialTileDictionary", SocialTileDictionary)("ItemTemplate", m_itemTemplate);
    f("GridLayout", GridLayout)("UnavailableMessageLabel", m_unavailableMessageLabel);
}

void SocialTileDebugPage::OnPageOpened() {
    DebugMenuPage::OnPageOpened();
    m_activeItems.Clear();
    const bool isOnBoard = Object().GetStage().SceneName() == framework::SceneNames::k_world;
    const bool isAvailable = isOnBoard && framework::AppMono::Service<PosOrNegSocialFeatureService>();
    m_unavailableMessageLabel->SetActive(!isAvailable);
    if (!isAvailable) return;
    for (const auto& [tileIndex, tileName] : SocialTileDictionary)
        m_activeItems.Create(*m_itemTemplate, *GridLayout).Find<SocialTileDebugItem>()->Init(tileIndex, tileName);
}

void PosOrNegSocialFeatureDebugPage::Describe(engine::Fields& f) {
    DebugMenuPage::Describe(f);
    f("RefreshBotAttacks", &PosOrNegSocialFeatureDebugPage::RefreshBotAttacks);
}

void PosOrNegSocialFeatureDebugPage::RefreshBotAttacks() {
    const auto feature = framework::AppMono::Service<PosOrNegSocialFeatureService>();
    SocialFeatureAttackMonitor::RefreshBotAttackers(*framework::AppMono::Service<BotService>(), feature,
                                                    *framework::AppMono::Service<account::GameAccountService>(), GetEngine().Random());
    debug::MenuNote::Show(Object().GetStage(), feature ? "A bot has looked whether it is time." : "The game has no such bots now.");
}

void SocialNetworkDebugPage::Describe(engine::Fields& f) {
    DebugMenuPage::Describe(f);
    f("ClearAuthTokens", &SocialNetworkDebugPage::ClearAuthTokens);
}

void SocialNetworkDebugPage::ClearAuthTokens() {
    framework::AppMono::Service<GameSocialService>()->ClearAuthTokens();
    debug::MenuNote::Show(Object().GetStage(), "The tokens are forgotten.");
}

}  // namespace social
