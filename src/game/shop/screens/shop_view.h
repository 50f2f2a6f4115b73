#pragma once

#include "game/presentation/counters/currency_views.h"
#include "game/shop/buying/purchase_popups.h"
#include "game/shop/cards/shop_item_factories.h"
#include "game/shop/screens/shop_pages.h"

namespace engine {
class ScrollView;
class VerticalLayout;
}  // namespace engine

namespace promo_play {
struct AMOEState;
struct PromotionalBundle;
struct RestrictionsResponse;
}  // namespace promo_play
namespace sweepstakes {
class SweepStakeShopCoordinator;
}
namespace presentation {
class ScaleToFitVerticallyInParent;
class UnreadMessageBadgeMono;
}  // namespace presentation

namespace shop {

// The button that ends the curated page, and leads to the full one.
class MoreOffersButtonMono : public engine::Component {
public:
    engine::Ref<framework::FIButton> FIButton;
    engine::Ref<foundation::LocalisedTextLabel> Label;
    engine::Ref<presentation::UnreadMessageBadgeMono> NotificationBadgeMono;
    std::string StandardLabelLocaKey, SweepStakesLabelLocaKey;

    void SetLabelLocaKey(const std::string& key);
    void SetLabelValue(const std::string& text) { TryReskin(Label, text); }
    void Describe(engine::Fields& f) override;
};

// The template of a screen that sells. One without a ContentParent has no page and shows its cards by itself.
class FMShopBase : public FMShopScreen {
public:
    engine::Shared<shop::ShopSettingsSO> ShopSettingsSO;
    engine::Shared<rewards::InventoryItemSpriteAtlas> InventoryAtlas;
    engine::List<engine::Ref<presentation::InventoryObserverViewMono>> CurrencyViewMonos;

    engine::Ref<engine::SceneObject> ContentParent, CloseButton;
    TemplatePtr MoreOffersButtonTemplate;
    engine::Ref<presentation::ScaleToFitVerticallyInParent> Scaler;
    engine::Ref<engine::ScrollView> ScrollRect;
    engine::Ref<engine::VerticalLayout> ScrollRectVerticalLayoutGroup;
    float TabbedBottom = 0, NonTabbedBottom = 0;  // room below the last card

    engine::Ref<engine::Image> BackgroundThemedDecal, TitleBannerThemedDecal;
    engine::List<engine::Ref<engine::Image>> TitleThemedDecals;

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

// A list of cards, the curated page or the full one. It is built for each presentation; afterwards only the sweepstakes' offers
// come and go.
class FVShopBase : public FVShopScreen {
public:
    struct Options {
        std::string launchContext;
        ShopItemViewMaskEnum mask = ShopItemViewMaskEnum::All;
        bool isTabbed = false;
        bool isCurated = true;
    };

    explicit FVShopBase(FMShopBase& mono);

    virtual void Init(Options options);
    void OnMoreOffersButtonPressed();

    // Lets the view stay on the screen when its state leaves next, behind the one that follows, until the view is hidden or used
    // again.
    void LeaveStanding();
    bool IsLeftStanding() const { return m_isLeftStanding; }
    void HideSharedUI() { RemoveSharedUIContestants(); }
    void HideImmediately() override;

protected:
    virtual bool IsSpecialOfferShopPopup() const { return false; }

    // Puts a card on the page: at its end, or at that place. There is one card for each pack, and only of the screen's kinds.
    void AddShopItem(const ShopItemPtr& item, std::optional<int> targetScrollViewIndex = {});
    // Makes the item's card below any object; none when no factory can make it.
    engine::Maybe<ShopItemController> AddCard(const ShopItemPtr& item, engine::SceneObject& parent);
    void ClearView();

    void OnServicesAvailable() override;
    engine::Routine PresentSequence() override;
    void StateEntry_Presenting() override;
    void StateUpdate_Presenting() override;
    void StateUpdate_Interactive() override;
    void StateUpdate_Backgrounded() override { UpdateShopItemControllers(); }
    void StateExit_Dismissing() override;

    Options m_options;
    ShopItemFactory m_shopItemFactory;

private:
    void BuildPage();
    void AddMoreOffersButton();
    void ArrangePage();
    void ApplyTheming();
    void UpdateShopItemControllers();
    void DestroyCard(ShopItemController& controller);

    sweepstakes::SweepStakeShopCoordinator& SweepStakeOffers() const;
    void FollowSweepStakeOffers();
    void StopFollowingSweepStakeOffers();
    void SweepStakeIAPAvailabilityRefreshed(bool isAvailable, const engine::List<promo_play::PromotionalBundle>& bundles,
                                            const promo_play::RestrictionsResponse&);
    void SwapCard(ShopItemController& controller, const ShopItemPtr& item);
    void SweepStakeShopAmoeAvailabilityChanged(bool isAvailable, bool, const std::optional<promo_play::AMOEState>& state);
    void RefreshAMOEShopItemEntry();

    struct PageEntry {
        ShopItemPtr item;                              // as the page was built, without tickets
        engine::Maybe<ShopItemController> controller;  // none when its card has gone
    };

    FMShopBase& m_shopMono;
    std::vector<std::unique_ptr<ShopItemController>> m_shopItems;
    engine::OrderedMap<std::string, PageEntry> m_shopItemMap;  // by the items' packID
    bool m_pendingSweepStakeAMOERefresh = false;
    bool m_isLeftStanding = false;
    bool m_isStillSeen = false;  // whether the player still sees the page when it is presented again
    engine::Ref<MoreOffersButtonMono> m_moreOffersButtonMono;
    std::vector<std::unique_ptr<presentation::InventoryViewController>> m_currencyViews;
};

}  // namespace shop
