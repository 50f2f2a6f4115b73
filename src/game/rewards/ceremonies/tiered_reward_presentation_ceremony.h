#pragma once

#include <memory>

#include "engine/assets/asset.h"
#include "engine/base/ref.h"
#include "engine/base/routine.h"
#include "game/rewards/ceremonies/reward_ceremony_options.h"

namespace engine {
class SceneObject;
class Template;
}  // namespace engine

namespace rewards {

class InventoryItemSpriteAtlas;

// How the rewards of a tier come out.
class ChainOfferRewardCeremonyConfig : public engine::Asset {
public:
    float MultiRewardCellSize = 0;
    float ScaleMultiplier = 1;
    // Times in seconds: between the items of a chest, between a tier's rewards, and after the last has come.
    float TimeBetweenMultiRewards = 0, TimeBetweenTierRewards = 0, MinimumCeremonyTime = 0;

    void Describe(engine::Fields& f) override;
};

// Shows the rewards of one tier one after the other, two to a row; each plays "Claim", and then all are gone.
struct TieredRewardPresentationCeremony {
    engine::Shared<const engine::Template> Element;  // a template with a RewardUIElementMono
    engine::Ref<engine::SceneObject> Parent;
    engine::Shared<const ChainOfferRewardCeremonyConfig> Config;
    engine::Shared<const InventoryItemSpriteAtlas> InventoryAtlas;

    // Shows the rewards. The caller steps the routine once a frame, and keeps this object until the routine has ended.
    engine::Routine Play(RewardItems items) const;

    // The place of one reward, measured from the parent's middle, where the last row lies.
    static glm::vec2 GetOffset(int index, int count, float cellSize);
};

}  // namespace rewards
