#pragma once

#include <glm/vec2.hpp>
#include <memory>
#include <optional>
#include <string>

#include "engine/base/list.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace account {
class IInventoryItem;
enum class InventoryTypeEnum;
}  // namespace account

namespace engine {
class Graphic;
class Image;
class Label;
class Sprite;
class SpriteRenderer;
class Template;
}  // namespace engine

namespace events {
class BaseTooltipView;
}

namespace framework {
class NamedEventAnimationTrigger;
}

namespace presentation {
class AnimationFSMMono;
}

namespace rewards {

class RewardStyle;
class RewardStyleMap;

// How an icon shows its quantity. None: as the icon's style map says.
enum class RewardUIElementStyle { Regular, RegularCentredText, RedRibbon, GreenRibbon, Infinite, None };

// The icon of a reward wherever one is shown: its picture with all that may stand on it, a number, ribbons, a timer, a multiplier.
// Each part may be missing from the template; what concerns it then does nothing.
class RewardUIElementMono : public engine::Component {
public:
    void SetVisibility(bool isVisible);

    // Shows the picture: on the screen, within a mask, or in the world.
    void SetImageSprite(std::shared_ptr<engine::Sprite> sprite);
    void SetImageVisibility(bool isVisible);
    void SetMaskedImageVisibility(bool isVisible);
    void SetImageIconOffset(glm::vec2 offset);
    engine::Maybe<engine::SceneObject> IconTransform() const;
    std::shared_ptr<engine::Sprite> ImageSprite() const;

    // Writes the number into whichever labels are shown.
    void SetQuantityLabel(const std::string& text);
    void SetQuantityLabelVisibility(bool isVisible);
    void SetRegularStyleVisibility(bool isVisible);
    void SetRegularCentredStyleVisibility(bool isVisible);
    void SetRedRibbonVisibility(bool isVisible);
    void SetGreenRibbonVisibility(bool isVisible);
    bool RibbonActive() const;
    // Whether the number of such items has a text before it: "x3".
    bool HasQuantityPrefix(account::InventoryTypeEnum type) const;
    const std::string& PrefixString() const { return m_prefixString; }
    bool HidesQuantityLabelForQuantityOne() const { return m_hideQuantityLabelForQuantityOne; }

    // The next functions are for rewards that last a while.
    void SetIsInfinite(bool isInfinite);
    void SetInfiniteStyleVisibility(bool isVisible, bool isCentred);
    void SetInfiniteIconInRibbonVisible(bool isVisible);
    void SetTimerLabel(const std::string& time);

    // Shows the multiplier, unless it is 1.
    void SetMultiplierLabel(int multiplier);
    bool MultiplierActive() const;

    void SetPouchQuantity(int quantity);
    void SetPouchQuantityVisibility(bool isVisible);
    void SetToolTipLabel(int amount);
    void SetTooltipContainerVisibility(bool isVisible);

    // Adds something of a feature's own to the icon.
    engine::SceneObject& InstantiateAttachment(const engine::Template& original);
    void DestroyAllAttachments();

    engine::Maybe<presentation::AnimationFSMMono> Animation() const;
    // Passes on the events that the icon's clips raise by name, such as "RefreshQuantityLabel".
    engine::Maybe<framework::NamedEventAnimationTrigger> AnimationEventRelay() const;

    RewardUIElementStyle Style() const { return m_styleOverride.value_or(m_style); }
    RewardUIElementStyle DefaultStyle() const { return m_style; }
    void SetStyleOverride(std::optional<RewardUIElementStyle> style) { m_styleOverride = style; }
    // The style for an item by the icon's map, if it has one.
    std::shared_ptr<RewardStyle> TryGetRewardStyle(const account::IInventoryItem& item) const;
    // Puts on the style that the icon's map has for the item; only on an icon whose own style is None.
    bool TryApplyStyle(const account::IInventoryItem& item);

    void Destroy();

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Label> m_quantity, m_quantityCentred, m_quantityRedRibbon, m_quantityGreenRibbon, m_pouchQuantity;
    engine::Ref<engine::Label> m_infiniteTimerText, m_infiniteTimerTextCentred, m_infiniteTimerText3D;
    engine::Ref<events::BaseTooltipView> m_toolTipView;
    engine::Ref<engine::Label> m_multiplierLabel;
    bool m_hideQuantityLabelForQuantityOne = false;
    engine::List<account::InventoryTypeEnum> m_prefixedInventoryTypes;
    std::string m_prefixString;  // comes before the number, and before the multiplier

    engine::Ref<engine::Image> m_image, m_maskedImage, m_infiniteImage, m_infiniteImageCentred;
    engine::Ref<engine::SpriteRenderer> m_spriteRenderer;
    engine::Ref<engine::Graphic> m_infiniteRibbon;

    engine::Ref<engine::SceneObject> m_root;  // the own object when the template names none
    engine::Ref<engine::SceneObject> m_redRibbon, m_greenRibbon, m_attachmentContainer, m_pouchQuantityContainer, m_tooltipContainer;
    engine::Ref<engine::SceneObject> m_infiniteContentContainer, m_infiniteIconInContainer, m_finiteContentContainer, m_multiplierContainer;

    engine::Ref<presentation::AnimationFSMMono> m_animator;
    engine::Ref<framework::NamedEventAnimationTrigger> m_animationEventRelay;
    RewardUIElementStyle m_style = RewardUIElementStyle::Regular;
    engine::Shared<RewardStyleMap> m_rewardStyleMap;

    engine::List<engine::Ref<engine::SceneObject>> m_attachments;
    std::optional<RewardUIElementStyle> m_styleOverride;
};

}  // namespace rewards
