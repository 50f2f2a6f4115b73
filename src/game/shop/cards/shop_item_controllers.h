#pragma once

#include "engine/base/date_time.h"
#include "game/shop/cards/shop_item_monos.h"

namespace framework {
struct CommonSceneServices;
}

namespace shop {

class SalesService;
class ShopService;
struct IShopSceneServices;

// Writes the time that a sale has left, or that this is its last chance.
void ShowSaleTimeLeft(foundation::LocalisedTextLabel& label, engine::TimeSpan remaining, const framework::CommonSceneServices& services);

// Keeps one card up to date, for the view that shows it.
class ShopItemController {
public:
    explicit ShopItemController(shop::ShopItemMono& view) : m_shopItemMono(view) {}
    virtual ~ShopItemController() = default;

    shop::ShopItemMono& ShopItemMono() const { return *m_shopItemMono; }
    engine::Maybe<shop::FIPurchaseButton> FIPurchaseButton() const;

    void SetPositionInScrollView(int index);
    // Puts a new card in the place of the old one, which is destroyed.
    void SwapView(shop::ShopItemMono& newView);

    // Writes the price when the store has told it, which may be after the card was made.
    void FillInMissingPrice(const ShopService& shop);

    // Called once a frame.
    virtual void Update() {}
    virtual bool IsPendingDestroy() const { return false; }
    virtual void DestroyView();

private:
    engine::Ref<shop::ShopItemMono> m_shopItemMono;
};

class BundleController : public ShopItemController {
public:
    using ShopItemController::ShopItemController;
};

// Writes a card's countdown once a second.
class CountdownController : public ShopItemController {
public:
    CountdownController(TimedBundleMono& view, engine::DateTime endTime, const framework::CommonSceneServices& services)
        : ShopItemController(view), m_mono(view), m_services(services), m_endTime(endTime) {}

    void Update() override;

protected:
    virtual void RefreshTimer(engine::TimeSpan remaining);

    const engine::Ref<TimedBundleMono> m_mono;

private:
    const framework::CommonSceneServices& m_services;
    const engine::DateTime m_endTime;
    engine::DateTime m_nextUpdateTime;
};

// Keeps a sale's card until the sale is over or sold out. A sale without an end shows no timer.
class SaleBundleController : public CountdownController {
public:
    SaleBundleController(SaleBundleMono& view, std::string saleId, engine::DateTime endTime, const IShopSceneServices& services);

    bool IsPendingDestroy() const override;

private:
    const shop::SalesService& m_sales;
    const std::string m_saleId;
};

// Keeps the card of a play-on offer. Its timer runs for a minute and goes; the offer stays.
class PlayOnBundleController : public CountdownController {
public:
    PlayOnBundleController(PlayOnBundleMono& view, const framework::CommonSceneServices& services);

protected:
    void RefreshTimer(engine::TimeSpan remaining) override;
};

}  // namespace shop
