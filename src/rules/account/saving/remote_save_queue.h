#pragma once

#include <cstdint>
#include <optional>

#include "engine/base/task.h"

namespace account {

// Lets remote saves go out one after the other, in the order in which they were asked for. A conflict stops the queue: what
// waits is given up, and nothing new is taken in until the conflict is resolved.
class RemoteSaveQueue : public engine::Living {
public:
    static constexpr int k_maxQueuedRemoteSaves = 5;

    // Gives a place in the queue; none while it is stopped or full.
    std::optional<std::int64_t> TryTakeNextRemoteSaveTicket();
    // Waits for the ticket's turn; false when it will never come.
    engine::Task<bool> AwaitRemoteSaveTicketCall(std::int64_t ticket);
    void OnRemoteSaveTicketCompleted(std::int64_t ticket);

    void CancelRemoteSaveQueue();
    void RestartRemoteSaveQueue();
    bool RemoteSaveQueueCancelled() const { return m_isCancelled; }
    int PendingRemoteSaveTicketCount() const {
        return m_isCancelled ? 0 : static_cast<int>(m_remoteSaveNextTicket - m_remoteSaveNowServingTicket);
    }

    // Called when the backend's inventory is there. Until then all remote saves wait.
    void OnGMInventoryReadyForRemoteSave() { m_isReady = true; }
    bool ReadyForRemoteSave() const { return m_isReady; }

private:
    std::int64_t m_remoteSaveNowServingTicket = 0;
    std::int64_t m_remoteSaveNextTicket = 0;
    bool m_isCancelled = false;
    bool m_isReady = false;
};

}  // namespace account
