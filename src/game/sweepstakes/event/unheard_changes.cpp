/*
 * Keeps the states that the player's changes went through, to tell an old answer from a new one.
 */
#include "game/sweepstakes/event/unheard_changes.h"

#include <algorithm>
#include <tuple>

namespace sweepstakes {

// The tie holds references, so it serves both to compare and to assign.
static auto PlayersPartOf(auto& event) { return std::tie(event.EntryTokenBalance, event.RedeemableSets); }

void UnheardChanges::Add(const std::shared_ptr<const Event>& after) {
    ++m_count;
    if (after) m_states.Add(*after);
}

bool UnheardChanges::IsFromBefore(const Event& told) const {
    if (m_states.empty()) return false;
    // The last state is left out, being the present one: after 5 tickets became 4, an answer of 5
    // is old and 4 isn't.
    return std::any_of(m_states.begin(), m_states.end() - 1,
                       [&](const Event& earlier) { return PlayersPartOf(earlier) == PlayersPartOf(told); });
}

void UnheardChanges::KeepPlayersPart(Event& told, const Event& his) { PlayersPartOf(told) = PlayersPartOf(his); }

void UnheardChanges::SetAllTold(const std::optional<Event>& present) {
    m_states.clear();
    if (present) m_states.Add(*present);
    m_countTold = m_count;
}

}  // namespace sweepstakes
