#pragma once

#include <typeindex>

#include "game/shop/cards/shop_item_controllers.h"
#include "game/shop/cards/shop_settings_so.h"

namespace rewards {
class InventoryItemSpriteAtlas;
}

namespace shop {

struct IShopSceneServices;

struct ShopItemFactoryContext {
    bool IsSpecialOfferShopPopup = false;
};

// Makes the card of an item; none for an item that isn't its kind.
class IShopItemFactory {
public:
    virtual ~IShopItemFactory() = default;

    virtual engine::Maybe<ShopItemMono> TryCreateView(const ShopItemPtr& item, engine::SceneObject& parent,
                                                      ShopItemFactoryContext context) = 0;
    virtual std::unique_ptr<ShopItemController> TryCreateController(const ShopItemPtr& item, engine::SceneObject& parent,
                                                                    ShopItemFactoryContext context) = 0;
};

// Hands an item to the factory of its exact class.
class ShopItemFactory : public IShopItemFactory {
public:
    // Sets the factory for a class, unless the class has one.
    template <class Item>
    void AddChildFactory(std::shared_ptr<IShopItemFactory> factory) {
        m_shopItemFactories.TryAdd(typeid(Item), std::move(factory));
    }

    engine::Maybe<ShopItemMono> TryCreateView(const ShopItemPtr& item, engine::SceneObject& parent,
                                              ShopItemFactoryContext context) override;
    std::unique_ptr<ShopItemController> TryCreateController(const ShopItemPtr& item, engine::SceneObject& parent,
                                                            ShopItemFactoryContext context) override;

private:
    engine::Maybe<IShopItemFactory> FactoryOf(const ShopItem& item) const;

    engine::OrderedMap<std::type_index, std::shared_ptr<IShopItemFactory>> m_shopItemFactories;
};

class BaseShopItemFactory : public IShopItemFactory {
public:
    BaseShopItemFactory(const IShopSceneServices& services, const ShopSettingsSO& settings)
        : m_services(services), m_shopSettingsSO(settings) {}

    std::unique_ptr<ShopItemController> TryCreateController(const ShopItemPtr& item, engine::SceneObject& parent,
                                                            ShopItemFactoryContext context) override;

protected:
    // Fills what every card has: the button with its price, and the main payout.
    void FillCard(ShopItemMono& card, const ShopItemPtr& item, const TemplatePtr& defaultPayout, ShopItemFactoryContext context) const;

    const IShopSceneServices& m_services;
    const ShopSettingsSO& m_shopSettingsSO;
};

class ShopCoinPackFactory : public BaseShopItemFactory {
public:
    using BaseShopItemFactory::BaseShopItemFactory;

    engine::Maybe<ShopItemMono> TryCreateView(const ShopItemPtr& item, engine::SceneObject& parent,
                                              ShopItemFactoryContext context) override;
};

// A bundle's payouts as its card sorts them.
struct PayoutGroups {
    engine::List<ShopItemPayout> inGameBoosts, discretePreGameBoosts, eventCurrencies, unlimitedPreGameBoosts, unlimitedLives;

    explicit PayoutGroups(const engine::List<ShopItemPayout>& payouts);

    // Whether one group holds all payouts. Event currencies don't count.
    bool IsInSinglePayoutGroup() const;
};

class ShopBundleFactory : public BaseShopItemFactory {
public:
    ShopBundleFactory(const IShopSceneServices& services, const ShopSettingsSO& settings, const rewards::InventoryItemSpriteAtlas& atlas)
        : BaseShopItemFactory(services, settings), m_factorySettings(settings.BundlePackFactorySettings), m_inventoryAtlas(atlas) {}

    engine::Maybe<ShopItemMono> TryCreateView(const ShopItemPtr& item, engine::SceneObject& parent,
                                              ShopItemFactoryContext context) override;
    std::unique_ptr<ShopItemController> TryCreateController(const ShopItemPtr& item, engine::SceneObject& parent,
                                                            ShopItemFactoryContext context) override;

    // Adds the icon of one payout.
    void PopulatePayout(const inventory::ItemPtr& payout, bool unlimited, engine::SceneObject& parent) const;

protected:
    // Makes a bundle's card with its texts and all its payouts.
    engine::Maybe<BundleMono> CreateCard(const TemplatePtr& original, const ShopItemPtr& bundle, engine::SceneObject& parent,
                                         ShopItemFactoryContext context) const;

    const ShopBundleFactorySettings& m_factorySettings;

private:
    void ShowSale(SaleBundleMono& card, const std::string& saleId) const;
    void ShowPlayOnDiscount(PlayOnBundleMono& card, const std::string& packID) const;
    void CreatePayouts(BundleMono& card, const ShopItem& item, ShopItemFactoryContext context) const;
    engine::Maybe<engine::SceneObject> CreateBundleInset(const TemplatePtr& defaultInset, const std::string& style,
                                                         engine::Maybe<engine::SceneObject> container,
                                                         ShopItemFactoryContext context) const;
    void LayOutGroup(const BundleMono& card, const engine::List<ShopItemPayout>& group, engine::Maybe<engine::SceneObject> parent) const;

    const rewards::InventoryItemSpriteAtlas& m_inventoryAtlas;
};

// Makes the cards of bundles that come with tickets.
class ShopBundleWithPromoPlayExtraFactory : public ShopBundleFactory {
public:
    using ShopBundleFactory::ShopBundleFactory;

    engine::Maybe<ShopItemMono> TryCreateView(const ShopItemPtr& item, engine::SceneObject& parent,
                                              ShopItemFactoryContext context) override;

    // Writes the price, the texts and what is said of the tickets; not the payouts.
    void BindBundleToView(BundleMono& card, const BundleShopItemWithPromoPlayExtra& bundle) const;
};

}  // namespace shop
