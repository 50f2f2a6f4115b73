#include "game/world/mischief/land_on_opponent.h"

#include "engine/base/undo.h"
#include "game/world/mischief/land_on_opponent_view.h"
#include "game/world/mischief/mischief_board_service.h"
#include "game/world/mischief/taxi_mischief_card.h"
#include "kit/foundation/log_utils.h"
#include "kit/framework/flow/scene_view_providers.h"
#include "rules/analytics/signals/social_signals.h"
#include "rules/social/trades/matchmaking_trade_service.h"
#include "rules/social/trades/trade_service.h"

namespace world {

FSMischiefSocialFeatureLandOnOpponent::FSMischiefSocialFeatureLandOnOpponent(WorldSceneServices& services,
                                                                             board::OpponentAvatarPresenter& opponent)
    : Screen(services), m_opponentAvatarPresenter(opponent) {}

void FSMischiefSocialFeatureLandOnOpponent::StateEntry_Attaching() {
    View()->Init(m_opponentAvatarPresenter);
    View()->CardSelected.Add(this, &FSMischiefSocialFeatureLandOnOpponent::OnCardSelected);
    // A later search may have found fewer players than there are tokens. A token that has lost its player trades as a bot.
    const int index = m_opponentAvatarPresenter.Model().MatchmakingOpponentIndex;
    m_matchmakingOpponentIndex = index < m_services.matchmakingTradeService->GetOpponentsCount() ? index : social::TradeService::k_bot;
    m_matchmakingOpponentIndex == social::TradeService::k_bot ? SetupBotTrade() : SetupMatchmakingTrade();
    FSWorldBase::StateEntry_Attaching();
}

void FSMischiefSocialFeatureLandOnOpponent::SetupBotTrade() {
    const auto items = m_services.matchmakingTradeService->TryGetRandomGiveAndTakeItemBases();
    if (!items) return;
    m_services.tradeService->TryPrepareBotTrade(items->first, items->second);
    View()->TradePanel().SetupRewards(items->first, items->second);
}

void FSMischiefSocialFeatureLandOnOpponent::SetupMatchmakingTrade() {
    if (!m_services.tradeService->TryPrepareSharedStateForOpponent(m_matchmakingOpponentIndex)) return;
    social::BrisaProfile profile = m_services.matchmakingTradeService->PendingOpponent()->Profile.value_or(social::BrisaProfile());
    profile.IsUsingFirstName = false;  // an opponent is shown by the player name, never by the first name
    // An opponent who hasn't sent a name yet keeps the one that the board gives him.
    if (const std::string name = profile.GetDisplayName(); !name.empty()) View()->SetupSubtitle(name);
    const engine::List<events::Shard>& shards = m_services.tradeService->PendingItemBases();
    View()->TradePanel().SetupRewards(std::make_shared<events::Shard>(shards[0]), std::make_shared<events::Shard>(shards[1]));
}

FSWorldBase::ProcessResult FSMischiefSocialFeatureLandOnOpponent::ProcessMessage(const IFlowMessage& message) {
    if (m_hasChosen) return ProcessResult::OK_Ignored;
    if (message.AsString() == "Close") {
        m_hasChosen = true;
        ReportInteraction(k_didNotPlayMischiefCardContext, "");
        Stack()->Pop();
        return ProcessResult::OK_ActionedExclusive;
    }
    if (message.AsString() == "OK" && View()->TradePanel().HasTrade()) Trade();
    return FSWorldBase::ProcessMessage(message);
}

engine::Task<> FSMischiefSocialFeatureLandOnOpponent::Trade() {
    m_hasChosen = true;
    const engine::Undo leave([this] { OnCompleted(); });
    co_await View()->PlayTradeCeremony();
    m_services.tradeService->AcceptSharedStateForOpponent(m_matchmakingOpponentIndex);
}

void FSMischiefSocialFeatureLandOnOpponent::OnCardSelected(const std::string& mischiefCardID,
                                                           MischiefSocialFeatureCardPickerEntryMono& cardPickerEntryMono) {
    if (std::exchange(m_hasChosen, true)) return;
    ReportInteraction(k_playMischiefCardContext, mischiefCardID);
    m_mischiefCardID = mischiefCardID;
    m_cardPickerEntryMono = cardPickerEntryMono;
}

void FSMischiefSocialFeatureLandOnOpponent::ReportInteraction(const char* outcome, const std::string& mischiefCardID) {
    m_services.signalProvider->Fire(analytics::SocialInteractionSignal{k_playMischiefContext, outcome, mischiefCardID});
    m_services.mischiefBoardService->OnOpponentInteractedEvent.Raise(m_opponentAvatarPresenter, mischiefCardID);
}

void FSMischiefSocialFeatureLandOnOpponent::StateUpdate_Active() {
    FSWorldBase::StateUpdate_Active();
    if (const auto picked = std::exchange(m_cardPickerEntryMono, nullptr)) PlayCard(*picked);
    if (std::exchange(m_requestExit, false)) Stack()->Pop();
}

void FSMischiefSocialFeatureLandOnOpponent::PlayCard(MischiefSocialFeatureCardPickerEntryMono& cardPickerEntryMono) {
    if (m_mischiefCardID != social::MischiefCardSO::k_taxiCardId) {
        OnCompleted();  // lets the player leave, as the buttons no longer answer
        foundation::LogUtils::ErrorLog("Behaviour not implemented for mischief card with ID `" + m_mischiefCardID + "`");
    }
    Stack()->Push(NewState<FSTaxiMischiefCard>(cardPickerEntryMono, m_opponentAvatarPresenter,
                                               engine::Listener<>(this, &FSMischiefSocialFeatureLandOnOpponent::OnCompleted)));
}

void FSMischiefSocialFeatureLandOnOpponent::StateEntry_Detaching() {
    View()->CardSelected.Remove(this, &FSMischiefSocialFeatureLandOnOpponent::OnCardSelected);
    m_services.tradeService->DeclineSharedStateForOpponent();
    FSWorldBase::StateEntry_Detaching();
}

}  // namespace world
