#include "game/sweepstakes/medallion/medallion_creator.h"

#include "engine/base/text.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "game/framework/world_scene_services.h"
#include "game/hud/medallions/medallion_holders.h"
#include "game/sweepstakes/event/sweep_stake_gmc_event.h"
#include "game/sweepstakes/medallion/medallion_view.h"
#include "game/sweepstakes/sweep_stake_service.h"
#include "kit/content/tree/content_abstraction_system.h"
#include "kit/framework/time/time_provider.h"
#include "rules/account/game_account.h"
#include "rules/sweepstakes/sweep_stakes_account_data.h"
#include "services/content/game_content_service.h"

namespace sweepstakes {

SweepStakeMedallionAvailabilityProvider::SweepStakeMedallionAvailabilityProvider(std::string identifier,
                                                                                 account::GameAccountProvider& accounts,
                                                                                 const framework::ITimeProvider& timeProvider,
                                                                                 SweepStakeAvailabilityController& availability,
                                                                                 SweepStakesEventProvider& eventProvider)
    : m_identifier(std::move(identifier)),
      m_accounts(accounts),
      m_timeProvider(timeProvider),
      m_availability(availability),
      m_event(eventProvider.CachedCompositeEvent()) {
    availability.SweepStakeAvailabilityChanged.Add(this, &SweepStakeMedallionAvailabilityProvider::OnAvailabilityChanged);
    eventProvider.EventChanged.Add(this, &SweepStakeMedallionAvailabilityProvider::OnEventChanged);
}

bool SweepStakeMedallionAvailabilityProvider::ClientSidePrerequisitesMet() const {
    if (!m_availability.Available() || !m_accounts.ActiveAccount()) return false;
    const SweepStakesAccountData& data = m_accounts.Account().Facet<sweepstakes::SweepStakesAccountData>();
    // From the cut-off on there is no introduction, so having joined the event is enough: on a journey the account forgets that the
    // player has seen the introduction.
    const std::optional<engine::DateTime> cutOff = m_event.TryGetAmoeCutOffTime();
    return data.EventSeenFlag() || (cutOff && *cutOff <= m_timeProvider.UtcNow() && data.HasJoinedEvent());
}

bool SweepStakeMedallionAvailabilityProvider::CanShowMedallion() const {
    const std::optional<engine::DateTime> start = m_event.TryGetStartTime();
    return ClientSidePrerequisitesMet() && start && m_timeProvider.UtcNow() >= *start;
}

hud::MedallionViewList SweepStakeEventMedallionCreator::TryCreateMedallionViews(const std::string& identifier,
                                                                                hud::MedallionViewHolderMono& holders,
                                                                                world::WorldSceneServices& services,
                                                                                const hud::MedallionViews&) {
    if (identifier != m_availability.Identifier() || !m_availability.CanShowMedallion()) return {};
    if (services.sweepStakeService->IsClosedForPlayer()) return {};
    if (m_promotionalPlay.IsCurrentEventIDRejected() || !m_eventProvider.CachedCompositeEvent().TryGetGMCEvent()) return {};
    const std::string path = BuildMedallionTemplatePath(SweepStakeGMCEvent::k_eventName);
    const auto original = services.gameContentService->CAS().LoadAsset<engine::Template>(path);
    if (!original) return {};

    hud::MedallionHolder& holder = holders.GetHolder(hud::MedallionHudAlignmentEnum::Right);
    auto& mono = *services.stage->Create(*original, &holder.Object()).Find<SweepStakeTimedMedallionMono>();
    const auto view = std::make_shared<SweepStakeEventMedallionView>(mono, services);
    holder.AddMedallionToHolder(*view);
    const hud::MedallionViewList views{view};
    TryTriggerInteractiveMedallionCreatedEvent(views);
    return views;
}

std::string SweepStakeEventMedallionCreator::BuildMedallionTemplatePath(const std::string& eventName) {
    return "EVENTS/" + engine::ToUpper(eventName) + "/" + eventName + "Medallion.prefab";
}

}  // namespace sweepstakes
