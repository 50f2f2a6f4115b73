#pragma once

#include "engine/base/listeners.h"
#include "rules/account/game_account_provider.h"
#include "rules/conditions/game_prerequisite_package.h"

namespace compliance {
class GameGeoLocationInfoService;
}

namespace config {
class GameConfigurationService;
}

namespace foundation {
class ICustomLogger;
}

namespace sweepstakes {

class SweepStakeGeoRestrictionController;
struct SweepStakesPrerequisites;

// What the sweepstakes' prerequisites can ask about: the player's level and the game's configuration.
class SweepStakePrerequisitePackageCreator {
public:
    SweepStakePrerequisitePackageCreator(account::GameAccountProvider& accounts, config::GameConfigurationService& configuration);

    const conditions::GamePrerequisitePackage& BuildPrerequisitePackage();

private:
    account::GameAccountProvider& m_accounts;
    conditions::GamePrerequisitePackage m_package;
};

// Whether this player, here and now, may see the sweepstakes at all.
class SweepStakeAvailabilityController {
public:
    SweepStakeAvailabilityController(bool enabled, const SweepStakesPrerequisites& prerequisites,
                                     SweepStakePrerequisitePackageCreator& packageCreator,
                                     const SweepStakeGeoRestrictionController& geoRestriction,
                                     const compliance::GameGeoLocationInfoService& geoInformation, foundation::ICustomLogger& logger);

    // The feature's switch. While it is off the partner isn't asked about the event.
    bool Enabled() const { return m_enabled; }
    void SetEnabled(bool enabled);
    bool Available() const;
    // The same as Available, but true also while nobody can say where the player is, as without a network.
    bool MayBeAvailable() const;

    // Finds out anew whether the sweepstakes are available, and announces the answer, changed or not.
    void Refresh();
    // Announces the availability when it has changed, as it may with the player's progress or with new remote settings.
    void Update();
    engine::Listeners<bool> SweepStakeAvailabilityChanged;

private:
    bool m_enabled;
    bool m_wasAvailable = false;  // the availability that was last announced
    const SweepStakesPrerequisites& m_prerequisites;
    SweepStakePrerequisitePackageCreator& m_packageCreator;
    const SweepStakeGeoRestrictionController& m_geoRestriction;
    const compliance::GameGeoLocationInfoService& m_geoInformation;
    foundation::ICustomLogger& m_logger;
};

}  // namespace sweepstakes
