/*
 * Reports a flow state when it is left, sending its name, context and outcome as they stand at
 * that moment.
 */
#include "kit/analytics/flow_state_analytics_signal_builder.h"

#include "kit/framework/signals/signal_service.h"

namespace analytics {

FlowStateAnalyticsSignalBuilder::FlowStateAnalyticsSignalBuilder(framework::SignalService& signals, std::string name, std::string context)
    : m_signals(signals), m_name(std::move(name)), m_context(context.empty() ? "default" : std::move(context)) {}

void FlowStateAnalyticsSignalBuilder::OnExited() {
    // The flag is set before the signal goes out, so a listener that calls back in here sends no
    // second one.
    if (std::exchange(m_isFired, true)) return;
    m_signals.Fire(PopupShownSignal{m_name, m_context, m_outcome});
}

}  // namespace analytics
