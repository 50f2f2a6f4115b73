#pragma once

#include "engine/base/ref.h"
#include "kit/framework/conditions/prerequisite_package.h"

namespace account {
class GameAccount;
class IEndOfContentStateProvider;
}  // namespace account

namespace conditions {

// The names under which the game's conditions find their values in a package.
struct GamePrerequisiteParamTypes {
    static constexpr const char* k_gameAccount = "GameAccount";                    // an account::GameAccount*
    static constexpr const char* k_eventService = "EventService";                  // an events::IGameBrisaEventService*
    static constexpr const char* k_configurationService = "ConfigurationService";  // a config::GameConfigurationService*
    static constexpr const char* k_overrideLevelIndex = "OverrideLevelIndex";
    static constexpr const char* k_matchGameLevelPackageKey = "MatchGameLevel";
    static constexpr const char* k_utcNowPackageKey = "UtcNow";
    static constexpr const char* k_spender = "Spender";
    static constexpr const char* k_timeOfInstall = "TimeOfInstall";
    static constexpr const char* k_timeOfLastAdWatch = "TimeOfLastAdWatch";
};

// The account that a condition may ask; none when the package holds none.
inline engine::Maybe<account::GameAccount> AccountIn(const framework::PrerequisitePackage& package) {
    return package.Get<account::GameAccount*>(GamePrerequisiteParamTypes::k_gameAccount).value_or(nullptr);
}

// The game's package of all that conditions may ask for. The end-of-content service isn't one of the package's entries, so it stays
// when these are gathered anew.
class GamePrerequisitePackage : public framework::PrerequisitePackage {
public:
    engine::Maybe<const account::IEndOfContentStateProvider> EndOfContentService() const { return m_endOfContentService; }
    void SetEndOfContentService(const account::IEndOfContentStateProvider& service) { m_endOfContentService = service; }

private:
    engine::Maybe<const account::IEndOfContentStateProvider> m_endOfContentService;
};

}  // namespace conditions
