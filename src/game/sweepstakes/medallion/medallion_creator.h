#pragma once

#include "game/events/core/medallion_contracts.h"
#include "game/hud/medallions/medallion_factory.h"
#include "rules/account/game_account_provider.h"

namespace framework {
class ITimeProvider;
}

namespace sweepstakes {

class GamePromotionalPlayService;
class SweepStakeAvailabilityController;
class SweepStakeCompositeEvent;
class SweepStakesEventProvider;

// The medallion shows from the event's start, to a player who has seen the introduction, and after the cut-off to whoever has taken part.
// Listeners hear whenever that may have changed.
class SweepStakeMedallionAvailabilityProvider : public engine::Living, public events::IMedallionAvailabilityNotifier {
public:
    SweepStakeMedallionAvailabilityProvider(std::string identifier, account::GameAccountProvider& accounts,
                                            const framework::ITimeProvider& timeProvider, SweepStakeAvailabilityController& availability,
                                            SweepStakesEventProvider& eventProvider);

    const std::string& Identifier() const { return m_identifier; }
    bool ClientSidePrerequisitesMet() const;
    bool CanShowMedallion() const override;

private:
    void OnAvailabilityChanged(bool) { OnMedallionBecameAvailableEvent.Raise(m_identifier); }
    void OnEventChanged(SweepStakeCompositeEvent&) { OnMedallionBecameAvailableEvent.Raise(m_identifier); }

    const std::string m_identifier;
    account::GameAccountProvider& m_accounts;
    const framework::ITimeProvider& m_timeProvider;
    const SweepStakeAvailabilityController& m_availability;
    const SweepStakeCompositeEvent& m_event;
};

// Puts the medallion into the right-hand column, unless the partner knows no event for this player.
class SweepStakeEventMedallionCreator : public hud::MedallionFactory {
public:
    SweepStakeEventMedallionCreator(const SweepStakeMedallionAvailabilityProvider& availability, SweepStakesEventProvider& eventProvider,
                                    const GamePromotionalPlayService& promotionalPlay)
        : m_availability(availability), m_eventProvider(eventProvider), m_promotionalPlay(promotionalPlay) {}

    hud::MedallionViewList TryCreateMedallionViews(const std::string& identifier, hud::MedallionViewHolderMono& holders,
                                                   world::WorldSceneServices& services, const hud::MedallionViews&) override;
    static std::string BuildMedallionTemplatePath(const std::string& eventName);

private:
    const SweepStakeMedallionAvailabilityProvider& m_availability;
    SweepStakesEventProvider& m_eventProvider;
    const GamePromotionalPlayService& m_promotionalPlay;
};

}  // namespace sweepstakes
