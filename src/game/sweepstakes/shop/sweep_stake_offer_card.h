#pragma once

#include "game/shop/cards/shop_item_factories.h"
#include "game/sweepstakes/shop/sweep_stake_amoe_data_manager.h"
#include "game/sweepstakes/theme/sweep_stake_view_theme_painter.h"

namespace sweepstakes {

// The shop's card of the free entries.
class SweepStakeOfferMono : public shop::ShopItemMono {
public:
    engine::List<SpritePtr> ButtonImages;  // the button's picture while it is active, then the grey one
    engine::Ref<engine::Image> TokenImage, FlavourImage, ButtonImage;
    engine::Ref<foundation::LocalisedTextLabel> TitleLabel, PayoutLabel, ButtonLabel, TimeLabel;
    engine::Ref<engine::SceneObject> TimeContainer;

    void SetButtonActive(bool isActive);
    void Describe(engine::Fields& f) override;
};

// Lets the card say whether a claim is left, or when the next one comes.
class SweepStakeShopAmoeController : public engine::Living, public shop::ShopItemController {
public:
    SweepStakeShopAmoeController(const SweepStakeOfferBundle& item, SweepStakeOfferMono& card, const shop::IShopSceneServices& services);

    void Update() override;
    bool IsPendingDestroy() const override;

private:
    void OnAmoeInfoRefreshed(bool isVisible, bool isPurchasable, const SweepStakeAmoeDataManager::AmoeStatus& status);
    void ApplyTheme(SweepStakeCompositeEvent& event);

    const shop::IShopSceneServices& m_services;
    SweepStakeAmoeDataManager& m_dataManager;
    const engine::Ref<SweepStakeOfferMono> m_card;
    std::optional<engine::DateTime> m_endTime;  // when the next claim comes; none while the card shows no countdown
};

class ShopSweepStakeOfferFactory : public shop::BaseShopItemFactory {
public:
    using BaseShopItemFactory::BaseShopItemFactory;

    engine::Maybe<shop::ShopItemMono> TryCreateView(const shop::ShopItemPtr& item, engine::SceneObject& parent,
                                                    shop::ShopItemFactoryContext context) override;
    std::unique_ptr<shop::ShopItemController> TryCreateController(const shop::ShopItemPtr& item, engine::SceneObject& parent,
                                                                  shop::ShopItemFactoryContext context) override;
};

}  // namespace sweepstakes
