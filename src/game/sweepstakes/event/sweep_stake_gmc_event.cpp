/*
 * Reads the country map out of the live event's custom data and finds its component proxy by type.
 */
#include "game/sweepstakes/event/sweep_stake_gmc_event.h"

#include "engine/data/fields.h"
#include "game/sweepstakes/theme/sweep_stake_event_component_proxy.h"

namespace sweepstakes {

void SweepStakeGMCEventCustomPayload::Describe(engine::Fields& f) { f("ZENDRYEventIDMap", ZENDRYEventIDMap); }

engine::Maybe<SweepStakeEventComponentProxy> SweepStakeGMCEvent::TryGetComponentProxy() const {
    return GetComponentProxyByType<SweepStakeEventComponentProxy>();
}

// The whole payload is replaced, so no country from older data outlasts an update.
void SweepStakeGMCEvent::OnDataUpdated() { m_payload = CustomPayloadTo<std::optional<SweepStakeGMCEventCustomPayload>>(); }

}  // namespace sweepstakes
