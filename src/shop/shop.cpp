/*
 * Registers the shop's flow and gives it a view that differs from the common match view only in
 * the shared HUD parts it asks for, the background fade and the currency.
 */
#include "shop/shop.h"

#include "engine/data/type_registry.h"

namespace shop {

static const engine::Registered<FMMatchGameShop> s_matchGameShop;

namespace {

class FVMatchGameShop : public match_scene::FVMatchBase {
public:
    using FVMatchBase::FVMatchBase;

protected:
    PreferencesList SharedUIPrefs() const override {
        return {{framework::MatchHUDTypes::BackgroundFade, 3, true}, {framework::MatchHUDTypes::Currency, 3, true}};
    }
};

}  // namespace

std::unique_ptr<framework::FlowView> FMMatchGameShop::CreateFlowView() { return std::make_unique<FVMatchGameShop>(*this); }

}  // namespace shop
