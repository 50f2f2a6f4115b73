/*
 * Bundles references to services for the tutorial; each FTUEMachine copies the bundle but owns
 * none of the services, so they must outlive it.
 */
#pragma once

namespace account {
class GameAccountService;
}
namespace conditions {
class PrerequisitePackageProviderService;
}
namespace config {
class GameConfigurationService;
}
namespace content {
class ContentAbstractionSystem;
}
namespace engine {
class IDeviceClock;
}
namespace framework {
class PrerequisiteCallbackServiceBase;
}

namespace tutorial {

class FTUEAugmentationFactory;
class FTUEAugmentationService;
class ScreenMaskingService;

// What courses, blocks and steps work with.
struct GameFTUEServices {
    content::ContentAbstractionSystem& CAS;
    FTUEAugmentationService& AugmentationService;
    // Used when a block is loaded, before its steps start.
    const FTUEAugmentationFactory& AugmentationFactory;
    // Its OnNothingFound event can make the active step give up.
    ScreenMaskingService& Masking;
    framework::PrerequisiteCallbackServiceBase& PrerequisiteCallbackService;
    conditions::PrerequisitePackageProviderService& PrerequisitePackageProviderService;
    const config::GameConfigurationService& GameConfigurationService;
    account::GameAccountService& GameAccountService;
    const engine::IDeviceClock& Clock;
};

}  // namespace tutorial
