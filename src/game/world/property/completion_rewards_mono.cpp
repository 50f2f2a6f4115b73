#include "game/world/property/completion_rewards_mono.h"

#include "engine/data/type_registry.h"
#include "game/rewards/ceremonies/reward_collection_ceremony.h"
#include "game/rewards/elements/inventory_item_sprite_atlas.h"
#include "game/rewards/elements/reward_ui_element_factory.h"
#include "game/rewards/elements/reward_ui_element_mono.h"
#include "game/rewards/streams/currency_stream_settings.h"
#include "game/rewards/streams/inventory_stream_service.h"
#include "game/world/prizes/tile_rewards.h"
#include "rules/account/game_account_service.h"

namespace world {

static const engine::Registered<CompletionRewardsMono> s_completionRewards;

CompletionRewardsMono::CompletionRewardsMono() = default;
CompletionRewardsMono::~CompletionRewardsMono() = default;

void CompletionRewardsMono::Describe(engine::Fields& f) {
    f("InventoryAtlas", m_inventoryAtlas)("RewardElement", m_rewardElement)("RewardElementAnimation", m_rewardElementAnimation);
    f("RewardStreamSettings", m_rewardStreamSettings)("ChestTypes", m_chestTypes)("ChestRoot", m_chestRoot);
}

void CompletionRewardsMono::Show(const rewards::RewardItems& rewards, const std::string& chestType) {
    m_rewardElementAnimation->SkipToStateEnd("Idle");
    m_rewardElement->SetVisibility(rewards.size() == 1);
    m_chestRoot->SetActive(rewards.size() > 1);
    if (rewards.size() > 1) m_rewardChest = rewards::RewardChest::Create(m_chestTypes, chestType, *m_chestRoot).Get();
    if (rewards.size() != 1) return;
    m_rewardView =
        rewards::RewardUIElementFactory::CreateView(rewards[0], *m_rewardElement, m_inventoryAtlas->GetSpriteForItem(*rewards[0]));
}

void CompletionRewardsMono::DestroyChest() {
    if (m_rewardChest) m_rewardChest->Object().DestroyNow();
}

engine::Routine CompletionRewardsMono::Collect(WorldSceneServices& services, rewards::RewardItems rewards,
                                               std::string deferredInventoryContext) {
    if (rewards.size() != 1) co_return;
    const auto counters = services.sharedUIService->AddBids(ShowCountersOf(rewards));
    do {
        co_yield engine::k_nextFrame;
    } while (services.sharedUI->View().IsPlaying());

    m_rewardElementAnimation->GoToState("FadeOut");
    rewards::RewardCollectionCeremony ceremony(*services.accountService, *services.inventoryStreamService, deferredInventoryContext);
    engine::Routine flying = ceremony.Play({m_rewardElement->IconTransform().Get()}, rewards, m_rewardStreamSettings.get());
    while (flying.Step() || m_rewardElementAnimation->IsPlayingToEnd()) co_yield engine::k_nextFrame;

    services.accountService->Account().DeferredInventory().DeductAndRemoveAllDeferredTransactionsWithName(deferredInventoryContext);
    services.sharedUIService->RemoveBids(counters);
}

}  // namespace world
