#include "game/sweepstakes/end_point_monitor.h"

namespace sweepstakes {

void PromoPlayEndPointMonitor::RemoveInteraction(const std::shared_ptr<IPromoPlayEndPointInteraction>& interaction) {
    if (!m_endpointInteractions.Remove(interaction)) return;
    interaction->InvokeCancelCallback();
    interaction->Release();
}

void PromoPlayEndPointMonitor::Clear() {
    for (const auto& interaction : std::exchange(m_endpointInteractions, {})) interaction->Release();
}

// Listeners may add and remove interactions, so a copy is walked. One that was removed is released, and thus not completed.
void PromoPlayEndPointMonitor::Update() {
    const auto interactions = m_endpointInteractions;
    for (const auto& interaction : interactions) {
        if (!interaction->IsCompleted() || interaction->InvokeCompletionCallback()) continue;
        interaction->Release();
        m_endpointInteractions.Remove(interaction);
    }
}

}  // namespace sweepstakes
