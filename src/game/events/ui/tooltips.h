#pragma once

#include <glm/vec2.hpp>

#include "engine/scene/component.h"
#include "services/inventory/items.h"

namespace rewards {
class InventoryItemSpriteAtlas;
}

namespace engine {
class Template;
}

namespace foundation {
class LocalisedTextLabel;
}

namespace presentation {
class AnimationFSMMono;
}  // namespace presentation

namespace events {

class Reward;

// A tip that comes when it is asked for, and goes when the player next lets go or drags.
class BaseTooltipView : public engine::Component, public engine::IUpdated {
public:
    bool AllowHide = true;  // otherwise it stays, also when its popup is covered for a while

    void ShowTooltip();
    void HideTooltip();
    void SetLabel(const std::string& key, int amount);

    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

protected:
    void OnCreated() override;
    void OnDisabled() override;

private:
    engine::Ref<presentation::AnimationFSMMono> m_animationMono;
    engine::Ref<foundation::LocalisedTextLabel> m_label;
    glm::vec2 m_lastPointerPosition{0};
    std::int64_t m_shownInFrame = -1;  // the tap that shows it must not hide it
    bool m_blockAwake = false;
    bool m_hidePending = false;
};

// Tells what a chest holds, in rows of about equal length.
class RewardTooltipPreview : public BaseTooltipView {
public:
    void Setup(const Reward& reward, const rewards::InventoryItemSpriteAtlas& atlas);
    void DisplayRewards(const engine::List<inventory::ItemPtr>& items, const rewards::InventoryItemSpriteAtlas& atlas);
    void DestroyCurrentRows();

    // How many rewards stand in each row.
    static engine::List<int> DetermineRewardsPerRow(int count, int maxPerRow);

    void Describe(engine::Fields& f) override;

private:
    void CreateRewardElement(engine::SceneObject& row, const inventory::ItemPtr& item, const rewards::InventoryItemSpriteAtlas& atlas);

    engine::Shared<engine::Template> m_rewardElementTemplate;
    engine::Shared<engine::Template> m_extraMovesElementTemplate;
    engine::Shared<engine::Template> m_rewardRowObject;
    engine::Ref<engine::SceneObject> m_rewardContentRoot;
    int m_maxRewardsPerRow = 3;
    int m_maxSupportedRewards = 12;
    glm::vec2 m_rewardDimensions{100, 135};
    engine::List<engine::Ref<engine::SceneObject>> m_rewardRows;
};

}  // namespace events
