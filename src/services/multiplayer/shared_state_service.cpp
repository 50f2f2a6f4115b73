/*
 * Deletes states and gathers the pages of a channel's listing, on top of a backend service and two
 * caches, one for live and one for deleted states. The backend is asked first, and the caches
 * change only after it has answered without an error. Both caches are emptied together through the
 * callback that is bound to the player's life.
 */
#include "services/multiplayer/shared_state_service.h"

#include "services/backend/core/player_life.h"

namespace multiplayer {

SharedStateService::SharedStateService(IGMSharedStateService& service, const framework::ITimeProvider& timeProvider,
                                       backend::PlayerLife& player, int gmPageLimit)
    : m_service(service), m_liveCache(timeProvider), m_deletedCache(timeProvider), m_getListPageLimit(gmPageLimit) {
    player.Bind(this, &SharedStateService::ForgetPlayer);
}

void SharedStateService::ForgetPlayer() {
    m_liveCache.Clear();
    m_deletedCache.Clear();
}

engine::Task<bool> SharedStateService::TryDelete(std::string stateId) {
    const auto response = co_await m_service.DeleteSharedState(stateId);
    if (!response || response->WasError) co_return false;
    // The deleted state now belongs in its channel's deleted listing, so that has to be read
    // again. The channel must be looked up before DeleteData removes the id from the map.
    if (const auto channel = m_liveCache.TryGetChannelForStateId(stateId)) m_deletedCache.ExpireChannel(*channel);
    m_liveCache.DeleteData(stateId);
    co_return true;
}

engine::Task<std::optional<SharedStateListResponse>> SharedStateService::GetAndBuildSharedStateList(std::string channel,
                                                                                                    bool getDeletedStates) {
    auto listing = co_await m_service.GetSharedStateList(channel, 0, m_getListPageLimit, getDeletedStates);
    if (!listing || listing->WasError) co_return listing;
    engine::List<SharedStateResponseData>& states = listing->data;
    // With a limit of 25 and 60 items, the first call brings 25, and the loop asks at offsets 25
    // and 50.
    for (int offset = m_getListPageLimit; states.Count() < listing->meta.totalItems; offset += m_getListPageLimit) {
        const auto page = co_await m_service.GetSharedStateList(channel, offset, m_getListPageLimit, getDeletedStates);
        if (!page || page->WasError) co_return page;
        // The listing may shift between two pages, so a state can come twice. Only new ones are added: the game would act twice on
        // a repeated one.
        const int known = states.Count();
        for (const SharedStateResponseData& state : page->data) {
            if (std::ranges::find(states, state.id, &SharedStateResponseData::id) == states.end()) states.Add(state);
        }
        // A page without new states ends the loop, which otherwise might never reach the total.
        if (states.Count() == known) break;
    }
    co_return listing;
}

}  // namespace multiplayer
