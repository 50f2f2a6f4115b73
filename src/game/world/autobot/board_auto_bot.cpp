/*
 * Plays the board without a player by answering whichever flow state is on top of the stack. Each
 * update passes an active state to Answer, which tries the screen answers first, then a turn on
 * the idle board, then the choice of a token. A turn either rolls or, when dice are short or the
 * target is reached, grants the rewards of a match level without playing it. Enabling the bot ends
 * the tutorial courses and starts the count of rolls at zero.
 */
#include "game/world/autobot/board_auto_bot.h"

#include <cxxabi.h>

#include "engine/base/type_name.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/stage.h"
#include "game/match_scene/match_game_reward_listener.h"
#include "game/tutorial/game_ftue_service.h"
#include "game/world/flow/world_idle.h"
#include "game/world/introductions/board_token_select.h"
#include "game/world/introductions/board_token_selection_view.h"
#include "game/world/world_scene_mono.h"
#include "kit/framework/flow/flow_stack.h"
#include "kit/framework/roots/app_mono.h"
#include "rules/account/game_account_service.h"
#include "rules/account/progress/match_game_manager_service.h"
#include "rules/account/rewards/reward_handler.h"
#include "rules/account/rewards/reward_mutator_service.h"
#include "rules/board/actions/board_action_service.h"
#include "rules/board/runtime/board_service.h"
#include "rules/config/game_feature_registry_service.h"

namespace world {

namespace {

// The bot's answers, by the name of a state's class or of one of its bases, so that the bot needn't know the features. The first
// entry that fits counts.
constexpr std::pair<std::string_view, const char*> k_botAnswers[] = {
    {"FSConceptIntroductionRewardPopup", "Claim"},
    {"FSGo", "Spin"},
    {"FSGoPopup", "Spin"},
    {"FSGoToJailTilePopup", "Won"},
    {"FSBoardCollectionEventStartPopup", "Close"},
    {"FSBoardCollectionEventRewardPopup", "Close"},
    {"FSBoardComplete", "Close"},
    {"FSBuilding", "Close"},
    {"FSBoardIntroduction", "Close"},
    {"FSPropertyIntroduction", "Close"},
    {"FSWorldTileBase", "Close"},
    {"FSRewardTrackIntroPopup", "Close"},
    {"FSRewardTrackTierPopup", "Close"},
    {"FSMultiplierLeaderboardStartPopup", "Close"},
    {"FSMultiplierLeaderboardEndPopup", "Close"},
    {"FSMultiplierLeaderboardMainPopup", "Close"},
    {"FSMultiplierLeaderboardProgressTierPopup", "Close"},
    {"FSMultiplierLeaderboardHowToPlayPopup", "Close"},
    {"FSCompetitiveBurstEventStartPopup", "Close"},
    {"FSCompetitiveBurstEventRaceEndedPopup", "Close"},
    {"FSChainOfferMainPopup", "Close"},
    {"FSSalesPopup", "Close"},
    {"FSRewardBase", "Close"},
    {"FSPictureRevealStartPopup", "Close"},
    {"FSEndOfContentEventPopup", "Close"},
    {"FSContentCompleted", "Close"},
    {"FSSweepStakesBase", "Close"},  // also closes the studio's notices, whose state derives from this one
    {"FSMischiefSocialFeatureLandOnOpponent", "Close"},
    {"FSAwaitTapInput", "Close"},
    {"FSRateUsPopup", "CloseButtonPressed"},  // a yes would open the store, and nobody would come back from there
    {"FSNotificationPermissionPopup", "Close"},
    {"FSConflictResolutionBase", "Option0"},
    {"FSConflictResolutionConfirmationBase", "OK"},
    {"Closable", "Close"},
};

// Collects the names of a class and its bases by walking the type information of the Itanium C++
// ABI, which GCC and Clang use on most platforms. The answers hang on these names: a renamed state
// class silently loses its entry in the table.
void GatherKinds(const std::type_info& type, engine::List<std::string>& kinds) {
    kinds.Add(engine::SimpleTypeName(type));
    // This kind of type information stands for a single, public, non-virtual base; other
    // inheritance has the kind below. A class without bases is neither, which ends the recursion.
    // A base reached by two paths is added twice, which does no harm to a search by name.
    if (const auto* const one = dynamic_cast<const abi::__si_class_type_info*>(&type)) GatherKinds(*one->__base_type, kinds);
    if (const auto* const several = dynamic_cast<const abi::__vmi_class_type_info*>(&type)) {
        for (const auto& base : std::span(several->__base_info, several->__base_count)) GatherKinds(*base.__base_type, kinds);
    }
}

void TellAsBot(framework::FlowState& state, const char* message) {
    state.ReceiveMessage(std::make_shared<framework::StringFlowMessage>(message));
}

}  // namespace

BoardAutoBot& BoardAutoBot::Create(engine::Stage& stage) {
    engine::SceneObject& object = stage.Create("BoardAutoBot");
    stage.KeepAcrossLoads(object);
    object.SetActive(false);  // otherwise the bot would be enabled for a moment when it is added, and end the tutorial
    auto& bot = object.Add<BoardAutoBot>();
    // Must come before the object is active again, or OnEnabled would run at that point. The
    // caller gets a bot that is off and has to enable it.
    bot.SetEnabled(false);
    object.SetActive(true);
    return bot;
}

bool BoardAutoBot::GetExclusivePropertyMode() { return framework::AppMono::Service<board::BoardActionService>()->ExclusivePropertyMode; }

void BoardAutoBot::SetExclusivePropertyMode(bool isOn) {
    framework::AppMono::Service<board::BoardActionService>()->ExclusivePropertyMode = isOn;
}

void BoardAutoBot::OnEnabled() {
    m_numberRolls = 0;
    DisableGameFTUEService();
    // Told last, so that listeners find the count reset and the courses unloaded.
    OnEnabledChanged(true);
}

void BoardAutoBot::DisableGameFTUEService() {
    auto& courses = *framework::AppMono::Service<tutorial::GameFTUEService>();
    // Completion covers loaded courses, so it has to come before they are unloaded.
    courses.TryCompleteLoadedCourses();
    courses.UnloadAllFTUECourses();
}

void BoardAutoBot::OnUpdate() {
    const auto scene = WorldSceneMono::Instance();
    const auto top = scene ? scene->GetFlowStack().Top() : nullptr;
    // States that are not active get no answer. One that is still active in the next update is
    // answered again.
    if (top && top->CurrentState() == framework::FlowState::State::Active) Answer(*top);
}

void BoardAutoBot::Answer(framework::FlowState& state) {
    // A state with an answer of its own or in the table never reaches the checks below, even if it
    // is also one of their kinds.
    if (TryAnswerScreen(state)) return;
    if (dynamic_cast<const FSWaitForWorldSceneInput*>(&state)) return TakeTurn(state);
    if (dynamic_cast<const FSBoardTokenSelect*>(&state)) {
        WorldSceneMono::Instance()->Services().boardTokenSelectionService->View().TryDebugSelectAToken();
    }
}

bool BoardAutoBot::TryAnswerScreen(framework::FlowState& state) {
    // A state's own answer goes before the table, so a feature can differ from what its base class
    // would get.
    if (const auto* const own = dynamic_cast<const IAnswersAutoBot*>(&state)) {
        state.ReceiveMessage(own->AutoBotAnswer());
        return true;
    }
    engine::List<std::string> kinds;
    // As the state is a polymorphic reference, typeid gives the class of the actual object rather
    // than FlowState.
    GatherKinds(typeid(state), kinds);
    // The order of the table decides, not the distance of the base. A state that is both
    // FSRateUsPopup and Closable gets \"CloseButtonPressed\", because Closable stands last.
    for (const auto& [kind, answer] : k_botAnswers) {
        if (!kinds.Contains(std::string(kind))) continue;
        TellAsBot(state, answer);
        return true;
    }
    return false;
}

void BoardAutoBot::TakeTurn(framework::FlowState& idleState) {
    const WorldSceneServices& services = WorldSceneMono::Instance()->Services();
    const int dice = services.accountService->Account().Inventory().GetQuantity(services.boardService->ActiveDiceContext().Currency);
    const bool canRoll = dice >= services.boardService->CurrentBoardInfo()->RollCost();
    // A target of 0 means no limit. With a target of 3 the bot rolls at counts 0, 1 and 2 and
    // plays levels from then on. With 4 dice at a cost of 5 it plays a level as well, whatever the
    // count.
    if (!canRoll || (TargetRolls != 0 && m_numberRolls >= TargetRolls)) return MockPlayLevel();
    TellAsBot(idleState, "Roll");
    // Counts the rolls asked for, without waiting for their outcome.
    ++m_numberRolls;
}

void BoardAutoBot::MockPlayLevel() {
    constexpr const auto& k_context = account::RewardHandlingContext::MatchCompleteContext;
    // Built from the current level's parameters, so it has to come before the level index goes up
    // at the end.
    const match_scene::MatchRewardsProvider rewards(
        framework::AppMono::Service<account::MatchGameManagerService>()->CurrentLevelParameterProvider()->GetLevelParameters(),
        *framework::AppMono::Service<config::GameFeatureRegistryService>(), *framework::AppMono::Service<account::RewardMutatorService>());
    // The same context is used for the release below, which finds the deferred amounts by the
    // context's name.
    framework::AppMono::Service<account::RewardHandler>()->HandleRewards(rewards.ValidRewards(), k_context);

    account::GameAccount& account = framework::AppMono::Service<account::GameAccountService>()->Account();
    // Releases the amounts that were held back for a ceremony, since none follows.
    account.DeferredInventory().DeductAndRemoveAllDeferredTransactionsWithName(k_context.DeferredInventoryContext);
    account.MatchGameProgress().IncreaseLevelIndex();
}

}  // namespace world
