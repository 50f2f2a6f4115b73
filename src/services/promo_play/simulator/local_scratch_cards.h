#pragma once

#include "services/promo_play/simulator/reward_choice.h"

namespace promo_play {

class PlayStatesDataStore;

// The scratch cards. What a card pays is decided when it is bought; each scratch takes one of its hidden symbols, whichever slot
// the player picks. A card outlasts the run.
class LocalScratchCards {
public:
    LocalScratchCards(LocalEvents& events, LocalCollections& collections, foundation::IDataStoreManager& dataStoreManager,
                      engine::Random& random);

    RecordAnswer<EventCardState> TryGetEventCardState();
    // Buys the active event's next card, or answers the one in play. Failed for an event whose cards can't be dealt.
    RecordAnswer<EventCardState> TryStartPlay();
    RecordAnswer<ScratchResult> TryScratch(int selectedSlot);
    // Ends every card and pays for none.
    void ResetPlayState();

private:
    using Pool = engine::List<PlayReward>;

    // Deals a card; none where the layout has too few symbols, or too few slots for them.
    std::optional<Pool> Deal(const RevealablesConfig& layout, const PlayReward& reward);
    std::optional<Pool> BuildWinSlots(const PlayReward& reward, const RevealablesConfig& layout);
    std::optional<Pool> BuildNoWinSlots(const RevealablesConfig& layout);
    std::string GetNextReveal();
    ScratchResult EndPlay(const std::string& eventId);
    void CreditReward(const PlayReward& reward);
    void Commit();

    LocalEvents& m_events;
    LocalCollections& m_collections;
    foundation::IDataStoreManager& m_dataStoreManager;
    engine::Random& m_random;
    RewardChoice m_choice;
    const std::shared_ptr<PlayStatesDataStore> m_store;
};

}  // namespace promo_play
