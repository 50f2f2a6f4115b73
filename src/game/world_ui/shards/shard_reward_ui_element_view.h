#pragma once

#include <memory>
#include <string>
#include <utility>

#include "engine/assets/asset.h"
#include "engine/base/list.h"
#include "game/rewards/elements/reward_ui_element_factory.h"
#include "rules/account/game_account_provider.h"

namespace account {

class ShardInventory;
class ShardSystemService;
}  // namespace account
namespace engine {
class Template;
}
namespace events {
class Shard;
}
namespace presentation {
class ProgressBarView;
}

namespace world_ui {

class ShardRewardUIElementMono;

// Shows shards that were won; their bar fills as soon as the icon can be seen.
class ShardRewardUIElementView : public rewards::RewardUIElementView {
public:
    struct Services {
        const account::ShardSystemService& shardSystemService;
        presentation::GameLocalisationService& gameLocalisationService;
        engine::Maybe<const account::ShardInventory> shardInventory;  // none without an account
    };

    ShardRewardUIElementView(std::shared_ptr<const events::Shard> shard, ShardRewardUIElementMono& shardMono,
                             rewards::RewardUIElementMono& mono, std::shared_ptr<engine::Sprite> sprite, const Services& services);
    // Call it once, after the view is made.
    void Start();

    const events::Shard& Shard() const { return *m_shard; }
    void ShowClaimableVFX();
    void OverrideIconImage(std::shared_ptr<engine::Sprite> sprite);

protected:
    virtual void OnEnabled();
    virtual std::unique_ptr<presentation::ProgressBarView> CreateProgressBarView() const;
    void Fill(int from, int to, int total);
    int Requirement() const;

    const std::shared_ptr<const events::Shard> m_shard;
    const engine::Ref<ShardRewardUIElementMono> m_shardRewardUIElementMono;
    const account::ShardSystemService& m_shardSystemService;
    presentation::GameLocalisationService& m_gameLocalisationService;

private:
    void ShowDuration(std::shared_ptr<engine::Sprite> sprite);
    void OnFirstEnabled();

    int m_cachedCurrentShardCount = 0;
};

// Shows shards that change hands between the player and another.
class TradeShardRewardUIElementView : public ShardRewardUIElementView {
public:
    TradeShardRewardUIElementView(std::shared_ptr<const events::Shard> shard, ShardRewardUIElementMono& shardMono,
                                  rewards::RewardUIElementMono& mono, std::shared_ptr<engine::Sprite> sprite, const Services& services,
                                  bool isOpponent)
        : ShardRewardUIElementView(std::move(shard), shardMono, mono, std::move(sprite), services), m_isOpponent(isOpponent) {}

    void AnimateProgressBar(int from, int to, int total) { Fill(from, to, total); }
    void DismissView();
    void ResetView();

protected:
    void OnEnabled() override;
    std::unique_ptr<presentation::ProgressBarView> CreateProgressBarView() const override;

private:
    const bool m_isOpponent;
};

// Another template for shards, which a style may ask for.
struct ShardRewardUIElementAlternativeDefinition {
    std::string Key;
    engine::Shared<engine::Template> ShardRewardUIElementMono;

    void Describe(engine::Fields& f);
};

// Makes the icons of shards, on every screen that shows rewards.
class ShardUIElementFactoryStrategy : public engine::Asset, public rewards::IRewardUIElementFactoryStrategy {
public:
    void Initialize(const account::ShardSystemService& shardSystemService, presentation::GameLocalisationService& gameLocalisationService,
                    account::GameAccountProvider& gameAccountService);
    void Release() override;

    std::unique_ptr<rewards::RewardUIElementView> TryCreateRewardUIElementView(
        std::shared_ptr<const inventory::ItemBase> reward, rewards::RewardUIElementMono& mono, std::shared_ptr<engine::Sprite> sprite,
        presentation::GameLocalisationService::GameTimeFormatType timeFormat, const rewards::RewardQuantityFormatter& formatter) override;

    void Describe(engine::Fields& f) override;

private:
    const engine::Template& TemplateFor(const events::Shard& shard, const rewards::RewardUIElementMono& mono) const;

    engine::Shared<engine::Template> m_defaultTemplate;
    engine::List<ShardRewardUIElementAlternativeDefinition> m_alternativeDefinitions;
    engine::Maybe<const account::ShardSystemService> m_shardSystemService;
    engine::Maybe<presentation::GameLocalisationService> m_gameLocalisationService;
    engine::Maybe<account::GameAccountProvider> m_gameAccountService;
};

}  // namespace world_ui
