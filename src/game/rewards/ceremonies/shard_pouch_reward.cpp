#include "game/rewards/ceremonies/shard_pouch_reward.h"

#include <memory>
#include <optional>
#include <utility>

#include "game/hud/world_hud_utils.h"
#include "game/rewards/ceremonies/reward_popup_provider.h"
#include "game/world_ui/shards/shard_introduction_view.h"

namespace rewards {

namespace {

class ShardRewardIntroductionViewProvider : public FindRewardPopupInSceneViewProvider<> {
public:
    using FindRewardPopupInSceneViewProvider::FindRewardPopupInSceneViewProvider;

protected:
    framework::FlowView& CreateFlowView(FMReward& mono) override { return m_view.emplace(mono); }

private:
    std::optional<world_ui::FVShardInventoryIntroduction> m_view;
};

}  // namespace

RewardFlowStateBuilder ShardPouchRewardPreset::CreatePouchPreset(IRewardServicesPackage& services, account::RewardContextProvider context,
                                                                 RewardItems items, std::string pouchSkin) {
    return RewardFlowStateBuilder::Create(services, std::move(context), std::move(items))
        .UsesChestOfType(RewardChestNames::RewardCardPouch)
        .UsingChestSkin(std::move(pouchSkin))
        .WithRewardPresentAnimation(RewardFlowViewAnimationEnum::Pouch)
        .RequireTapToOpen(true)
        .RequireTapToClaim(true)
        // shows the bottom bar, as what the player has won flies to its tab there
        .WithSharedUIContestant(hud::WorldUIArbitrationManager::ShowBottomBarMaxPriority);
}

FSRewardBase& ShardPouchRewardFactory::CreateTutorialPouch(IRewardServicesPackage& services, RewardItems rewards) {
    const account::RewardContextProvider context{"ShardsIntroduction", "ShardTutorialPouch", {}, account::CurrencyChangeReason::Tutorial};
    return ShardPouchRewardPreset::CreatePouchPreset(services, context, std::move(rewards), "Pouch")
        .WithViewProvider(
            [&services] { return std::make_unique<ShardRewardIntroductionViewProvider>(*services.stage, RewardPopupType::ShardTutorial); })
        .HandlesInventoryRewarding(true)
        .WithoutDarkeningLayer()
        .WillSkipInventoryStreamCeremony(true)
        .WithCustomClaimAnimationForEachReward()
        .Build();
}

}  // namespace rewards
