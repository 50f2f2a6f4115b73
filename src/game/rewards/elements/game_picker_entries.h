#pragma once

#include <memory>
#include <string>

#include "engine/base/colour.h"
#include "engine/base/list.h"
#include "kit/presentation/card_picker/card_picker_mono.h"

namespace presentation {
class SpriteAtlas;
}

namespace engine {
class Material;
}

namespace foundation {
class LocalisedTextLabel;
}

namespace social {
enum class PosOrNegSocialFeatureActions;
}

namespace rewards {

class RewardUIElementMono;

class InventoryItemSpriteAtlas;

// A card that helps or robs another player.
class SocialFeaturePickerEntryMono : public presentation::CardPickerEntryMono {
public:
    rewards::RewardUIElementMono& RewardUIElementMono() const { return *m_rewardUIElementMono; }
    const std::shared_ptr<InventoryItemSpriteAtlas>& InventoryAtlas() const { return m_inventoryAtlas; }
    const std::shared_ptr<presentation::SpriteAtlas>& UtilityIconAtlas() const { return m_utilityIconAtlas; }

    // Shows the panel of a boost, or else that of a theft.
    void SetBoostPanelActiveState(bool state);
    void SetRewardLabelsActiveState(social::PosOrNegSocialFeatureActions action);
    void SetImageIcon(std::shared_ptr<engine::Sprite> sprite);
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::SceneObject> m_stealPanel;
    engine::Ref<engine::SceneObject> m_boostPanel;
    engine::Ref<rewards::RewardUIElementMono> m_rewardUIElementMono;
    engine::Ref<engine::Image> m_iconImage;
    engine::List<engine::Ref<engine::Component>> m_positiveRewardLabel;
    engine::List<engine::Ref<engine::Component>> m_negativeRewardLabel;
    engine::Shared<InventoryItemSpriteAtlas> m_inventoryAtlas;
    engine::Shared<presentation::SpriteAtlas> m_utilityIconAtlas;
};

// A ticket of the railway: a reward, or a ride to another tile.
class RailwayPickerEntryMono : public presentation::CardPickerEntryMono {
public:
    void SetRewardPanelActive(bool active);
    void SetIconSprite(std::shared_ptr<engine::Sprite> sprite);
    void SetAmountLabel(std::string text);

    void SetTeleportPanelActive(bool active);
    void SetTeleportDestinationLabel(std::string text);
    void SetDestinationLabelFont(std::shared_ptr<engine::Material> material);
    void SetTeleportBannerColour(const engine::Colour& colour);

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::SceneObject> m_rewardPanel;
    engine::Ref<engine::Image> m_iconImg;
    engine::Ref<foundation::LocalisedTextLabel> m_amountLabel;
    engine::Ref<engine::SceneObject> m_teleportPanel;
    engine::Ref<engine::Image> m_destinationColourImg;
    engine::Ref<foundation::LocalisedTextLabel> m_destinationLabel;
};

}  // namespace rewards
