#pragma once

#include "game/framework/world_flow_bases.h"

namespace rewards {
class InventoryItemSpriteAtlas;
class RewardUIElementView;
class RewardCollectedMono;
class RewardUIElementMono;
}  // namespace rewards

namespace account {
class InventoryItem;
}

namespace foundation {
class LocalisedTextLabel;
}

namespace world {

struct FVDoubleRollConfig {
    std::string TitleLocaKey;  // empty leaves the title as it is
};

// Shows that a double gives a die back. When that has been seen the token walks or, without `automove`, the popup just goes.
class FSDoubleRoll : public framework::Screen<FSWorldBase, class FMDoubleRoll, class FVDoubleRoll> {
public:
    FSDoubleRoll(WorldSceneServices& services, bool automove) : FSDoubleRoll(services, {}, automove) {}
    FSDoubleRoll(WorldSceneServices& services, FVDoubleRollConfig flowViewConfig, bool automove);

protected:
    void OnViewProvided() override;
    void StateEntry_Active() override;
    void StateUpdate_Active() override;

private:
    void AwardReward() const;

    const std::shared_ptr<const account::InventoryItem> m_reward;
    const FVDoubleRollConfig m_flowViewConfig;
    const bool m_automove;
};

class FMDoubleRoll : public FMWorldBase {
public:
    engine::Ref<rewards::RewardUIElementMono> RewardUIElementMono;
    engine::Shared<rewards::InventoryItemSpriteAtlas> InventoryAtlas;
    engine::Ref<rewards::RewardCollectedMono> RewardCollectedMono;
    engine::Ref<engine::SceneObject> RegularDiceRewardObject;
    engine::Ref<engine::SceneObject> GoldDiceRewardObject;

    void SetTitleLabel(const std::string& key);

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;

private:
    engine::List<engine::Ref<foundation::LocalisedTextLabel>> m_titleLabels;
};

class FVDoubleRoll : public FVWorldBase {
public:
    explicit FVDoubleRoll(FMDoubleRoll& mono);
    ~FVDoubleRoll() override;

    void Init(std::shared_ptr<const account::InventoryItem> reward);
    void ApplyConfig(const std::string& titleLocaKey);

protected:
    PreferencesList SharedUIPrefs() const override { return HideWorldHUD(2); }
    engine::Routine PresentSequence() override;

private:
    FMDoubleRoll& m_derivedMono;
    std::shared_ptr<const account::InventoryItem> m_reward;
    std::unique_ptr<rewards::RewardUIElementView> m_rewardView;
};

}  // namespace world
