#include "game/rewards/streams/single_inventory_reward_ceremony_sequence.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/base/numbers.h"
#include "game/events/core/medallion_contracts.h"
#include "game/hud/world_hud.h"
#include "game/hud/world_hud_utils.h"
#include "game/rewards/streams/currency_stream_settings.h"

namespace rewards {

namespace {

hud::WorldHUDService::PreferencesList BidToShow(framework::WorldHUDTypes element) {
    return {{element, BaseCurrencyStreamSettings::RewardHudPreferenceBid, true, "RewardStream"}};
}

}  // namespace

void SingleInventoryRewardCeremonySequence::Init(hud::WorldHUDService& hud, const account::IInventoryItem& reward, int count,
                                                 presentation::ICeremonyStreamDestination& destination) {
    m_worldHudService = hud;
    if (hud.View().TryGetInventoryStreamDestination(reward))
        m_shownElement = hud::WorldHUDUtils::InventoryTypeToWorldHudType(reward.InventoryType());
    if (m_shownElement) hud.AddContestants(BidToShow(*m_shownElement));

    m_destination = destination;
    m_type = reward.InventoryType();
    m_outstanding = reward.Amount();
    m_increment = static_cast<float>(m_outstanding) / static_cast<float>(count);
    m_increments = 0;
    m_hasArrivalBegun = false;
    ChildStreamReachedDestination.Add(this, &SingleInventoryRewardCeremonySequence::OnIconLanded);
}

void SingleInventoryRewardCeremonySequence::ConsumeProgressOf(events::IEventCurrencyProgressChangeMessageHandler& handler) {
    m_progressHandler = handler;
}

void SingleInventoryRewardCeremonySequence::OnIconLanded() {
    const bool isLast = TravellingStreamsCount() <= 0;
    if (m_destination && !std::exchange(m_hasArrivalBegun, true)) m_destination->PlayArrivalAnimation();
    if (m_destination && isLast) m_destination->StopArrivalAnimation();

    // The last icon also hands out what was lost by rounding.
    m_increments += m_increment;
    const int installment = isLast ? m_outstanding : std::min(m_outstanding, engine::ToInt(m_increments));
    m_increments -= std::trunc(m_increments);
    HandOut(installment);
}

void SingleInventoryRewardCeremonySequence::HandOut(int installment) {
    m_outstanding -= installment;
    ReachedDestination.Raise(m_type, installment);
    if (m_progressHandler) m_progressHandler->TryConsumeProgressChangeMessage();
}

void SingleInventoryRewardCeremonySequence::DerivedOnPooledItemReset() {
    if (m_outstanding > 0) HandOut(m_outstanding);  // the flight was stopped, and a listener may wait for the rest
    ReachedDestination.Clear();
    if (m_shownElement && m_worldHudService) m_worldHudService->RemoveContestants(BidToShow(*m_shownElement));
    m_shownElement.reset();
    if (m_destination) m_destination->StopArrivalAnimation();
    m_destination = nullptr;
    m_progressHandler = nullptr;
    CurrencyStreamSequence::DerivedOnPooledItemReset();
}

}  // namespace rewards
