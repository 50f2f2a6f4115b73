#include "game/sweepstakes/gates/availability_controller.h"

#include "game/compliance/game_geo_location_info_service.h"
#include "game/sweepstakes/gates/geo_restriction_controller.h"
#include "game/sweepstakes/promo_play_log.h"
#include "game/sweepstakes/sweep_stake_settings.h"
#include "rules/account/game_account.h"

namespace sweepstakes {

SweepStakePrerequisitePackageCreator::SweepStakePrerequisitePackageCreator(account::GameAccountProvider& accounts,
                                                                           config::GameConfigurationService& configuration)
    : m_accounts(accounts) {
    m_package.Set(conditions::GamePrerequisiteParamTypes::k_configurationService, &configuration);
}

const conditions::GamePrerequisitePackage& SweepStakePrerequisitePackageCreator::BuildPrerequisitePackage() {
    const auto& account = m_accounts.ActiveAccount();
    m_package.Set(conditions::GamePrerequisiteParamTypes::k_matchGameLevelPackageKey,
                  account ? account->MatchGameProgress().GetLevelIndex() : -1);
    return m_package;
}

SweepStakeAvailabilityController::SweepStakeAvailabilityController(bool enabled, const SweepStakesPrerequisites& prerequisites,
                                                                   SweepStakePrerequisitePackageCreator& packageCreator,
                                                                   const SweepStakeGeoRestrictionController& geoRestriction,
                                                                   const compliance::GameGeoLocationInfoService& geoInformation,
                                                                   foundation::ICustomLogger& logger)
    : m_enabled(enabled),
      m_prerequisites(prerequisites),
      m_packageCreator(packageCreator),
      m_geoRestriction(geoRestriction),
      m_geoInformation(geoInformation),
      m_logger(logger) {}

void SweepStakeAvailabilityController::SetEnabled(bool enabled) {
    if (std::exchange(m_enabled, enabled) != enabled) SweepStakeAvailabilityChanged.Raise(Available());
}

bool SweepStakeAvailabilityController::Available() const {
    return m_geoInformation.PromotionalPlayPermissionStatus() == compliance::PermissionStatus::Allow && MayBeAvailable();
}

bool SweepStakeAvailabilityController::MayBeAvailable() const {
    return m_enabled && m_geoInformation.GameEntryPermissionStatus() != compliance::PermissionStatus::Deny && m_geoRestriction.Allowed() &&
           m_prerequisites.IsMet(m_packageCreator.BuildPrerequisitePackage());
}

void SweepStakeAvailabilityController::Update() {
    if (Available() != m_wasAvailable) Refresh();
}

void SweepStakeAvailabilityController::Refresh() {
    const bool available = m_wasAvailable = Available();
    Log(m_logger, "Refreshing Sweep Stake availability! availability: {}!", available);
    SweepStakeAvailabilityChanged.Raise(available);
}

}  // namespace sweepstakes
