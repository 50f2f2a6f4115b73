#pragma once

#include "game/rewards/ceremonies/reward_flow_state_builder.h"

namespace events {

class Event;
class Reward;

// Gives rewards on an event's own screen, which shows them in a way of its own.
struct RewardGranting {
    // Brings the event's goals up to date, and claims and gives all that is due. The answer is what came of the one reward that the screen
    // is about to show, if there is any; the counters show the rest at once.
    static rewards::RewardItems ClaimAndGrant(Event& event, const std::shared_ptr<Reward>& shown, rewards::IRewardServicesPackage& services,
                                              const account::RewardContextProvider& context);
    // Notes the items that a ceremony is to show. If the ceremony never comes, as the screen has been closed or the game has ended,
    // the board shows them.
    static void NoteUnseen(const rewards::RewardItems& items, rewards::IRewardServicesPackage& services,
                           const account::RewardContextProvider& context);
    // Makes the ceremonies with which the board shows all rewards that are noted as unseen; none when there are none.
    static engine::Maybe<framework::FlowState> TryCreateCeremoniesOfUnseen(world::WorldSceneServices& services);
    // Has the counters show what was held back of the items' types, since no icons will fly to them.
    static void ShowAtOnce(const rewards::RewardItems& items, rewards::IRewardServicesPackage& services,
                           const account::RewardContextProvider& context);
    // Has the counters show all that was held back in that context, also what pouches held.
    static void ShowAllAtOnce(rewards::IRewardServicesPackage& services, const account::RewardContextProvider& context);
    // Makes the ceremony that opens a pouch and shows the cards that were last drawn for it. None unless the items are a single
    // pouch whose cards the deck can still tell.
    static std::optional<rewards::RewardFlowStateBuilder> TryCreatePouchCeremony(const rewards::RewardItems& items,
                                                                                 rewards::IRewardServicesPackage& services,
                                                                                 const account::RewardContextProvider& context);

    // The sort order of a ceremony's canvas that is to lie above every popup.
    static constexpr int k_topmostSortOrder = 24999;
};

}  // namespace events
