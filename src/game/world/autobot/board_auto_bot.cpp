#include "game/world/autobot/board_auto_bot.h"

#include "engine/scene/scene_object.h"
#include "engine/scene/stage.h"
#include "game/account/game_account_service.h"
#include "game/account/progress/match_game_manager_service.h"
#include "game/account/rewards/reward_handler.h"
#include "game/account/rewards/reward_mutator_service.h"
#include "game/board/actions/board_action_service.h"
#include "game/config/game_feature_registry_service.h"
#include "game/match_scene/match_game_reward_listener.h"
#include "game/world/world_scene_mono.h"
#include "kit/framework/flow/flow_stack.h"
#include "kit/framework/roots/app_mono.h"

namespace world {

namespace {

template <class T>
T& ServiceForBot() {
    return *framework::AppMono::Instance()->GetServiceManager().GetService<T>();
}

}  // namespace

void BoardAutoBot::MockPlayLevel() {
    constexpr const auto& k_context = account::RewardHandlingContext::MatchCompleteContext;
    const match_scene::MatchRewardsProvider rewards(ServiceForBot<account::MatchGameManagerService>().CurrentLevelParameterProvider->GetLevelParameters(),
                                                    ServiceForBot<config::GameFeatureRegistryService>(), ServiceForBot<account::RewardMutatorService>());
    ServiceForBot<account::RewardHandler>().HandleRewards(rewards.ValidRewards(), k_context);

    account::GameAccount& account = ServiceForBot<account::GameAccountService>().Account();
    account.DeferredInventory().DeductAndRemoveAllDeferredTransactionsWithName(k_context.DeferredInventoryContext);  // no ceremony will
    account.MatchGameProgress().IncreaseLevelIndex();
}

}  // namespace world
