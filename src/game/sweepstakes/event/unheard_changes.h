#pragma once

#include <memory>
#include <optional>

#include "engine/base/list.h"
#include "services/promo_play/promotional_play_event.h"

namespace sweepstakes {

// What the player has done to his tickets and stickers since the partner told of them last. The part of the partner's system that
// answers hears of a change some seconds after the part where it was made. So a new answer may say what was true before, and this
// class recognises such an answer.
class UnheardChanges {
public:
    using Event = promo_play::PromotionalPlayEvent;

    // Notes a change. `after` is the event as the change has left it, or none when the player takes no part.
    void Add(const std::shared_ptr<const Event>& after);
    // The number of changes so far, by which a caller sees that there was another one.
    int Count() const { return m_count; }

    // Whether an answer tells what was true before one of the changes.
    bool IsFromBefore(const Event& told) const;
    // Puts the tickets and stickers that the player has into an answer from before his changes.
    static void KeepPlayersPart(Event& told, const Event& his);

    // Whether the partner has told of all changes. At first, and once what he told is forgotten, he hasn't, even if there were none.
    bool IsAllTold() const { return m_countTold == m_count; }
    void SetAllTold(const std::optional<Event>& present);  // `present` is the event as the partner has just told it
    void SetNothingToTell() { m_countTold = m_count; }     // no answer about changes is to be expected, as for a guest
    void ForgetWhatWasTold() { m_countTold = k_nothingTold; }

private:
    static constexpr int k_nothingTold = -1;

    int m_count = 0, m_countTold = k_nothingTold;
    engine::List<Event> m_states;  // the event as it was told last, then as each change has left it
};

}  // namespace sweepstakes
