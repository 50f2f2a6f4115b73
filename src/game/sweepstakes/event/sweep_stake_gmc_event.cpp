#include "game/sweepstakes/event/sweep_stake_gmc_event.h"

#include "engine/data/fields.h"
#include "game/sweepstakes/theme/sweep_stake_event_component_proxy.h"

namespace sweepstakes {

void SweepStakeGMCEventCustomPayload::Describe(engine::Fields& f) { f("ZENDRYEventIDMap", ZENDRYEventIDMap); }

engine::Maybe<SweepStakeEventComponentProxy> SweepStakeGMCEvent::TryGetComponentProxy() const {
    return GetComponentProxyByType<SweepStakeEventComponentProxy>();
}

void SweepStakeGMCEvent::OnDataUpdated() { m_payload = CustomPayloadTo<std::optional<SweepStakeGMCEventCustomPayload>>(); }

void SweepStakeGMCEvent::RegisterStates() {
    using enum events::EventStateCategory;
    using Ids = events::DefaultEventStates;
    AddInitialState(Ids::LoadingStateId, Loading, {{Ids::ActiveStateId, [this] { return IsDefaultEventStarted(); }}});
    AddState(Ids::ActiveStateId, Active, {{Ids::EndingStateId, [this] { return IsDefaultEventEnded(); }}});
    AddState(Ids::EndingStateId, Ending, {{Ids::TerminatedStateId, [this] { return IsDefaultEventEnded(); }}});
    AddState(Ids::TerminatedStateId, Terminated, {});
}

}  // namespace sweepstakes
