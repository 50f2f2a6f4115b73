#include "game/shop/shop.h"

#include "engine/data/type_registry.h"

namespace shop {

static const engine::Registered<FMMatchGameShop> s_matchGameShop;
static const engine::Registered<FMWorldShop> s_worldShop;

namespace {

class FVMatchGameShop : public match_scene::FVMatchBase {
public:
    using FVMatchBase::FVMatchBase;

protected:
    PreferencesList SharedUIPrefs() const override {
        return {{framework::MatchHUDTypes::BackgroundFade, 3, true}, {framework::MatchHUDTypes::Currency, 3, true}};
    }
};

class FVWorldShop : public world::FVWorldBase {
public:
    using FVWorldBase::FVWorldBase;

protected:
    PreferencesList SharedUIPrefs() const override {
        using enum framework::WorldHUDTypes;
        return {{BackgroundFade, 6, true}, {Currency, 6, true}, {DiceAndRollButtons, 6, false}, {EventMedallions, 6, false}};
    }
};

}  // namespace

std::unique_ptr<framework::FlowView> FMMatchGameShop::CreateFlowView() { return std::make_unique<FVMatchGameShop>(*this); }
std::unique_ptr<framework::FlowView> FMWorldShop::CreateFlowView() { return std::make_unique<FVWorldShop>(*this); }

}  // namespace shop
