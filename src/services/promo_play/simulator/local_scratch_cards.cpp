/*
 * Sells, plays and settles scratch cards. TryStartPlay fixes the reward through RewardChoice,
 * deals a pool of symbols to fit it, takes the price in tokens and stores the card. TryScratch
 * draws from the pool until a symbol wins or none is left; EndPlay then pays the stored reward and
 * removes the card. The symbols only show the outcome: what is paid comes from the store, never
 * from what was revealed. Changes to the store are followed by Commit, so that a card can go on in
 * a later run.
 */
#include "services/promo_play/simulator/local_scratch_cards.h"

#include "engine/base/random.h"
#include "engine/data/fields.h"
#include "kit/foundation/records/data_store_manager.h"

namespace promo_play {

// The cards are kept by event id; the other fields belong to the card dealt last. TryStartPlay
// sets them along with the card, and EndPlay and ResetPlayState clear them with it, so they must
// change together.
class PlayStatesDataStore : public foundation::DataStoreBase {
public:
    static constexpr const char* k_typeName = "Quorvel.PromotionalPlay.PlayStatesDataStore";

    engine::OrderedMap<std::string, EventCardState> eventCardStates;
    engine::List<PlayReward> slotsToReveal;  // the symbols that the card in play still hides
    int eventCardMatches = 0;                // how many equal symbols win the card in play
    std::optional<PlayReward> reward;

    void Describe(engine::Fields& f) override {
        f("eventCardStates", eventCardStates)("slotsToReveal", slotsToReveal)("eventCardMatches", eventCardMatches)("reward", reward);
    }
};

namespace {

constexpr const char* nothing = "nothing";  // the symbol of a blank, which wins nothing

PlayReward Hidden(const std::string& symbol) { return {symbol, symbol, 1}; }

// Counts the symbols as it goes and stops at the first that has enough. A single symbol is never a
// win, so a card with requiredMatches 1 doesn't end by this test on its first scratch.
bool HasWon(const EventCardState& state, int requiredMatches) {
    engine::OrderedMap<std::string, int> seen;
    return std::ranges::any_of(state.RevealedSlots, [&](const auto& slot) {
        const std::string& symbol = slot.second.id;
        if (symbol == nothing) return false;
        const int count = ++seen[symbol];
        return count > 1 && count >= requiredMatches;
    });
}

}  // namespace

LocalScratchCards::LocalScratchCards(LocalEvents& events, LocalCollections& collections, foundation::IDataStoreManager& dataStoreManager,
                                     engine::Random& random)
    : m_events(events),
      m_collections(collections),
      m_dataStoreManager(dataStoreManager),
      m_random(random),
      m_choice(events, collections, random),
      m_store(dataStoreManager.RegisterDeviceStorage<PlayStatesDataStore>()) {}

RecordAnswer<EventCardState> LocalScratchCards::TryGetEventCardState() {
    const auto event = m_events.TryGetActiveEvent();
    if (!event) return {RequestResult::FailedNoEventActive};
    const EventCardState* const card = m_store->eventCardStates.Find(event->EventId);
    if (!card) return {RequestResult::FailedNoGameInProgress};
    return {RequestResult::Success, *card};
}

RecordAnswer<EventCardState> LocalScratchCards::TryStartPlay() {
    const auto event = m_events.TryGetActiveEvent();
    if (!event) return {RequestResult::FailedNoEventActive};
    // A card in play is answered before the grace period and the balance are looked at, so it can
    // be finished when no new one could be bought.
    if (const EventCardState* const card = m_store->eventCardStates.Find(event->EventId)) {
        return {RequestResult::SuccessGameAlreadyInProgress, *card};
    }
    if (event->IsInGracePeriod(m_events.Now())) return {RequestResult::FailedInGracePeriod};
    if (event->EntryTokenBalance < event->EntryTokenCost) return {RequestResult::FailedInsufficientBalance};

    const RevealablesConfig* const layout = m_events.configuration.eventCardConfig.Find(event->EventId);
    if (!layout) return {RequestResult::Failed};
    // Chosen before the deal, so the turn of a cyclic mode moves on even when the deal fails.
    const PlayReward reward = m_choice.BuildReward(m_choice.GetNextRewardType());
    const std::optional<Pool> pool = Deal(*layout, reward);
    if (!pool) return {RequestResult::Failed};

    // Charged only once the deal has succeeded, so a failed start costs nothing.
    m_events.AddEntryTokens(-event->EntryTokenCost);
    Pool possible;
    // The card lists each symbol once, while slotsToReveal keeps the repeats: a pool of A, A, B is
    // listed as A, B.
    for (const PlayReward& symbol : *pool) {
        if (!possible.Contains(symbol)) possible.Add(symbol);
    }
    const EventCardState card(EventCardConfig{event->EventId, layout->slots, layout->maxReveals, layout->requiredMatches, possible});
    m_store->eventCardStates.Set(event->EventId, card);
    m_store->slotsToReveal = *pool;
    m_store->eventCardMatches = layout->requiredMatches;
    m_store->reward = reward;
    Commit();
    return {RequestResult::Success, card};
}

std::optional<LocalScratchCards::Pool> LocalScratchCards::Deal(const RevealablesConfig& layout, const PlayReward& reward) {
    // BuildWinSlots makes an unsigned count of requiredMatches - 1, which 0 would turn into a huge
    // number.
    if (layout.requiredMatches < 1) return std::nullopt;
    std::optional<Pool> pool = reward.rewardType.empty() ? BuildNoWinSlots(layout) : BuildWinSlots(reward, layout);
    // A card must have at least as many slots as symbols; with fewer, the round could never be completed.
    if (pool && std::max(pool->Count(), 1) > layout.slots) return std::nullopt;
    return pool;
}

// Makes the symbols of a card that wins. Each other symbol comes at least once less often than the winning one needs, so that none
// of them can win.
std::optional<LocalScratchCards::Pool> LocalScratchCards::BuildWinSlots(const PlayReward& reward, const RevealablesConfig& layout) {
    std::string winner = nothing;
    // The map leads from symbol to reward, so the symbol is sought by the reward's id; of several
    // that pay it, the last is used.
    for (const auto& [symbol, paid] : m_events.configuration.revealableToReward) {
        if (paid.id == reward.id) winner = symbol;
    }
    engine::List<std::string> others = layout.revealables;
    std::erase(others, winner);
    if (others.Count() < layout.numCardRevealables - 1) return std::nullopt;

    // With requiredMatches 3 and numCardRevealables 4 this makes 3 winners and 2 each of 3 other
    // symbols. These are 9 in all, so Deal accepts them only for a layout of 9 slots or more.
    Pool pool(static_cast<std::size_t>(layout.requiredMatches), Hidden(winner));
    for (int i = 1; i < layout.numCardRevealables; ++i) {
        const PlayReward other = Hidden(m_random.Take(others));
        pool.insert(pool.end(), static_cast<std::size_t>(layout.requiredMatches - 1), other);
    }
    return pool;
}

// The symbols come in turn; blanks make them so many that none comes often enough to win.
std::optional<LocalScratchCards::Pool> LocalScratchCards::BuildNoWinSlots(const RevealablesConfig& layout) {
    engine::List<std::string> symbols = layout.revealables;
    const int each = layout.requiredMatches - 1;
    // Rounds up: 6 reveals with requiredMatches 3 allow 2 of each symbol, so (6 + 2 - 1) / 2 = 3
    // symbols are needed. With requiredMatches 1, each is 0 and the division must be skipped.
    const int needed = each > 0 ? (layout.maxReveals + each - 1) / each : 0;
    while (symbols.Count() < needed) symbols.Add(nothing);
    if (symbols.empty() && layout.maxReveals > 0) return std::nullopt;

    Pool pool;
    const int start = m_random.Int(symbols.Count());
    for (int i = 0; i < layout.maxReveals; ++i) pool.Add(Hidden(symbols[static_cast<std::size_t>((start + i) % symbols.Count())]));
    return pool;
}

RecordAnswer<ScratchResult> LocalScratchCards::TryScratch(int selectedSlot) {
    const auto event = m_events.TryGetActiveEvent();
    if (!event) return {RequestResult::FailedNoEventActive, ScratchResult{ScratchResultType::NoActiveEvent}};
    // Points into the store, so the scratch below changes the stored card. EndPlay removes that
    // card, after which the pointer must not be used.
    EventCardState* const card = m_store->eventCardStates.Find(event->EventId);
    if (!card) return {RequestResult::FailedNoGameInProgress, ScratchResult{ScratchResultType::NoPlayActive}};
    if (selectedSlot < 1 || selectedSlot > card->EventCardConfig.Slots || card->RevealedSlots.Contains(selectedSlot)) {
        return {RequestResult::Failed, ScratchResult{ScratchResultType::Invalid}};
    }

    card->TryAddRevealedSlot(selectedSlot, {"", GetNextReveal(), 1});
    Commit();
    // The symbol just drawn has already left the pool, so the last one ends the play even without
    // a win.
    const bool isOver = m_store->slotsToReveal.empty() || HasWon(*card, m_store->eventCardMatches);
    return {RequestResult::Success, isOver ? EndPlay(event->EventId) : ScratchResult{ScratchResultType::Success, *card}};
}

std::string LocalScratchCards::GetNextReveal() { return m_store->slotsToReveal.empty() ? "" : m_random.Take(m_store->slotsToReveal).id; }

ScratchResult LocalScratchCards::EndPlay(const std::string& eventId) {
    const PlayReward reward = m_store->reward.value_or(PlayReward());
    // Takes the card before it is removed below, as the answer still shows it.
    const ScratchResult result{reward.rewardType.empty() ? ScratchResultType::NoReward : ScratchResultType::Reward,
                               m_store->eventCardStates.At(eventId), reward};
    CreditReward(reward);
    m_store->eventCardStates.Remove(eventId);
    m_store->slotsToReveal.clear();
    m_store->reward.reset();
    m_store->eventCardMatches = 0;
    Commit();
    return result;
}

void LocalScratchCards::CreditReward(const PlayReward& reward) {
    const RewardType* const type = m_events.configuration.typeStringToRewardType.Find(reward.rewardType);
    if (!type) return;
    // An in-game item matches neither line and is credited to no balance here; the ScratchResult
    // still carries it.
    if (*type == RewardType::EntryTokens) m_events.AddEntryTokens(reward.quantity);
    if (*type == RewardType::CollectableItem) m_collections.AddCollectableItems(reward.id, reward.quantity);
}

// The tokens paid for the cards are not given back.
void LocalScratchCards::ResetPlayState() {
    m_store->eventCardStates.Clear();
    m_store->slotsToReveal.clear();
    m_store->reward.reset();
    m_store->eventCardMatches = 0;
    Commit();
}

void LocalScratchCards::Commit() { m_dataStoreManager.Commit(*m_store); }

}  // namespace promo_play
