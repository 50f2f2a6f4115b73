#include "rules/account/saving/remote_save_queue.h"

#include <fmt/core.h>

#include "engine/base/main_loop.h"
#include "kit/foundation/log_utils.h"

namespace account {

using foundation::LogUtils;

std::optional<std::int64_t> RemoteSaveQueue::TryTakeNextRemoteSaveTicket() {
    if (m_isCancelled) {
        LogUtils::WarningLog("Cannot issue a remote save ticket while queue is cancelled");
        return std::nullopt;
    }
    if (PendingRemoteSaveTicketCount() >= k_maxQueuedRemoteSaves) {
        LogUtils::WarningLog(fmt::format("Cannot issue a remote save ticket because too many tickets are pending ({} pending, {} max)",
                                         PendingRemoteSaveTicketCount(), k_maxQueuedRemoteSaves));
        return std::nullopt;
    }
    return m_remoteSaveNextTicket++;
}

engine::Task<bool> RemoteSaveQueue::AwaitRemoteSaveTicketCall(std::int64_t ticket) {
    while (!m_isReady || (!m_isCancelled && m_remoteSaveNowServingTicket < ticket)) co_await engine::NextFrame();

    if (ticket < m_remoteSaveNowServingTicket) {
        LogUtils::WarningLog(fmt::format("Remote save ticket skipped (awaiting {}, now serving {}", ticket, m_remoteSaveNowServingTicket));
        co_return false;
    }
    if (m_isCancelled) {
        LogUtils::WarningLog(fmt::format("Remote save ticket invalidated because queue cancelled (awaiting {}, now serving ({})", ticket,
                                         m_remoteSaveNowServingTicket));
        co_return false;
    }
    co_return true;
}

void RemoteSaveQueue::OnRemoteSaveTicketCompleted(std::int64_t ticket) {
    if (!m_isCancelled && ticket == m_remoteSaveNowServingTicket) ++m_remoteSaveNowServingTicket;
}

void RemoteSaveQueue::CancelRemoteSaveQueue() {
    if (m_isCancelled) return;
    if (PendingRemoteSaveTicketCount() > 0) {
        LogUtils::WarningLog(fmt::format("Remote save queue cancelled while serving {}. (Next ticket = {})", m_remoteSaveNowServingTicket,
                                         m_remoteSaveNextTicket));
    }
    m_isCancelled = true;
}

void RemoteSaveQueue::RestartRemoteSaveQueue() {
    m_remoteSaveNowServingTicket = m_remoteSaveNextTicket;
    m_isCancelled = false;
}

}  // namespace account
