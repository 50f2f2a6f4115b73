#pragma once

#include "game/framework/reward_services_package.h"

namespace inventory {
class PlayOnService;
}

namespace sweepstakes {
class SweepStakeService;
}
namespace theming {
class ThemingService;
}

namespace shop {

class SalesService;
class ShopService;

// What a screen that sells needs of its scene. The bundles of the world and of a level both derive from it.
struct IShopSceneServices : rewards::IRewardServicesPackage {
    engine::Maybe<ShopService> shopService;
    engine::Maybe<shop::SalesService> salesService;
    engine::Maybe<inventory::PlayOnService> playOnService;
    engine::Maybe<theming::ThemingService> themingService;
    engine::Maybe<sweepstakes::SweepStakeService> sweepStakeService;
};

}  // namespace shop
