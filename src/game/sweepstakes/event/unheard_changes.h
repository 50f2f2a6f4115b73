#pragma once

#include <memory>
#include <optional>

#include "engine/base/list.h"
#include "services/promo_play/promotional_play_event.h"

namespace sweepstakes {

// What the player has done to his tickets and stickers since the partner told of them last. The part of the partner that tells hears of it
// some seconds after the one where it was done. So an answer may be new and yet say what was true before, and this knows it by that.
class UnheardChanges {
public:
    using Event = promo_play::PromotionalPlayEvent;

    // Notes a change, and how the event is after it; none when the player takes no part.
    void Add(const std::shared_ptr<const Event>& after);
    // Another one after each change.
    int Count() const { return m_count; }

    // Whether an answer tells what was true before one of the changes.
    bool IsFromBefore(const Event& told) const;
    // He keeps what he has, whatever an answer tells of it.
    static void KeepPlayersPart(Event& told, const Event& his);

    // Whether the partner has told of all changes. At first, and once what he told is forgotten, he hasn't, even if there were none.
    bool IsAllTold() const { return m_countTold == m_count; }
    void SetAllTold(const std::optional<Event>& present);  // how it is now
    void SetNothingToTell() { m_countTold = m_count; }     // of a guest, for instance
    void ForgetWhatWasTold() { m_countTold = k_nothingTold; }

private:
    static constexpr int k_nothingTold = -1;

    int m_count = 0, m_countTold = k_nothingTold;
    engine::List<Event> m_states;  // the one that was told last, then one after each change
};

}  // namespace sweepstakes
