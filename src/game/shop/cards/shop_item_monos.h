#pragma once

#include "engine/base/list.h"
#include "kit/framework/flow/flow_input.h"
#include "rules/events/sales_contracts.h"
#include "rules/shop/shop_items.h"

namespace engine {
class Image;
class Label;
class Template;
}  // namespace engine

namespace foundation {
class LocalisedTextLabel;
}

// The cards of the shop as they stand in their templates. Any part may be missing; what concerns it then does nothing.
namespace shop {

using TemplatePtr = engine::Shared<engine::Template>;

void SetActiveIfPresent(const engine::Ref<engine::SceneObject>& object, bool isActive);
// Shows another picture. A frame that is stretched stays so. False when image or picture is missing.
bool TryReskin(const engine::Ref<engine::Image>& image, std::shared_ptr<engine::Sprite> sprite);
// Shows a picture in a place that stays empty without one.
void ShowPicture(const engine::Ref<engine::Image>& image, std::shared_ptr<engine::Sprite> sprite);
// Writes another text in place of the label's own.
void TryReskin(const engine::Ref<foundation::LocalisedTextLabel>& label, const std::optional<std::string>& text);

// The button with the price.
class FIPurchaseButton : public framework::FIButton {
public:
    ShopItemPtr ShopItem;

    void OnPressed() override;
};

class FIPurchaseButtonMessage : public framework::InputFlowMessage {
public:
    explicit FIPurchaseButtonMessage(FIPurchaseButton& button) : InputFlowMessage(button), ShopItem(button.ShopItem) {}

    const ShopItemPtr ShopItem;
};

class ShopItemMono : public engine::Component {
public:
    engine::Ref<engine::SceneObject> MoneyPayoutContainer;
    engine::Ref<shop::FIPurchaseButton> FIPurchaseButton;

    void SetPriceString(const std::string& text);
    bool HasPrice() const;
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Label> m_priceLabel;
};

class CoinPackMono : public ShopItemMono {};

class BundleMono : public ShopItemMono {
public:
    // Where payouts stand: one place for all groups, or else one for each in turn; the last takes the rest.
    engine::Ref<engine::SceneObject> PayoutsContainer;
    engine::List<engine::Ref<engine::SceneObject>> PayoutsContainers;
    // The templates by the size of the group, from one payout on.
    engine::List<TemplatePtr> BundlePayoutTemplateOverrides, BundlePayoutUnlimitedTemplateOverrides;

    void SetTitleTextKey(const std::string& key);
    void SetMarqueeVisible(bool isVisible) { SetActiveIfPresent(m_bundleMarquee, isVisible); }
    void SetMarqueeTextKey(const std::string& key);
    void SetMarqueeText(const std::string& text) { TryReskin(m_marqueeLabel, text); }
    void SetShopBackgroundTilePatternImage(std::shared_ptr<engine::Sprite> sprite);
    virtual void ConfigureVisualsFromGMCEvent(const events::IDynamicOfferEvent& event);

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Image> m_frameImage, m_titlePanelImage, m_titleImage, m_marqueeImage, m_purchaseButtonPanelImage;
    engine::Ref<engine::Image> m_shopBackgroundImage, m_shopBackgroundTilePatternImage;
    engine::Ref<foundation::LocalisedTextLabel> m_bundleTitleLabel, m_marqueeLabel;
    engine::Ref<engine::SceneObject> m_bundleMarquee;
};

// The card of a bundle with a countdown.
class TimedBundleMono : public BundleMono {
public:
    engine::Ref<foundation::LocalisedTextLabel> TimerLabel;
    engine::Ref<engine::SceneObject> TimerParent;

    void Describe(engine::Fields& f) override;
};

class PlayOnBundleMono : public TimedBundleMono {};

class SaleBundleMono : public TimedBundleMono {
public:
    engine::Ref<engine::SceneObject> LivesContainer;

    // Writes the discount on its badge; 0 hides the badge.
    void SetDiscountPercentage(int percentage);
    void ConfigureVisualsFromGMCEvent(const events::IDynamicOfferEvent& event) override;
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::SceneObject> m_discountPercentageContainer;
    engine::Ref<foundation::LocalisedTextLabel> m_discountPercentageLabel;
    engine::Ref<engine::Image> m_timerPanelImage, m_shopMrParcelloImage;
};

class StarterBundleMono : public SaleBundleMono {};

class EventCurrencyTokensBundleMono : public SaleBundleMono {
public:
    engine::Ref<engine::SceneObject> TokensContainer;

    void Describe(engine::Fields& f) override;
};

class MinigameDigTokensBundleMono : public EventCurrencyTokensBundleMono {};

// The card of a bundle that tells of the tickets that come with it.
class BundleSweepStakesVariantMono : public BundleMono {
public:
    void SetSweepStakeTicketExtensionLabels(const std::array<std::string, 3>& texts);
    // Puts the ticket's picture between the first two texts; without one the template's stays.
    void SetGlyphs(std::shared_ptr<engine::Sprite> sprite) { TryReskin(m_glyphImage, std::move(sprite)); }
    void Describe(engine::Fields& f) override;

private:
    std::array<engine::Ref<foundation::LocalisedTextLabel>, 3> m_sweepStakesExtraItemLabels;
    engine::Ref<engine::Image> m_glyphImage;
};

// The well that holds one group of payouts.
class BundleInsetMono : public engine::Component {
public:
    engine::Ref<engine::SceneObject> PayoutsParent;

    void Describe(engine::Fields& f) override;
};

// A place for each payout of a group. The places that are taken are switched on.
class PayoutMono : public engine::Component {
public:
    engine::List<engine::Ref<engine::SceneObject>> PayoutContainers;

    void Describe(engine::Fields& f) override;
};

class PayoutUnlimitedMono : public PayoutMono {
public:
    void SetUnlimitedTimeText(const std::string& text);
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Label> m_unlimitedTimeLabel;
};

// The picture of an item's coins, with their number.
class ShopItemPayoutMono : public engine::Component {
public:
    void SetCurrencyQuantity(int quantity);
    void SetCurrencyImage(std::shared_ptr<engine::Sprite> sprite) { TryReskin(m_moneyImage, std::move(sprite)); }
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Image> m_moneyImage;
    engine::Ref<engine::Label> m_quantityLabel;
};

}  // namespace shop
