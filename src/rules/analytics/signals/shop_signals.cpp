#include "rules/analytics/signals/shop_signals.h"

#include <cmath>

#include "engine/app/engine.h"
#include "kit/framework/signals/signal_service.h"

namespace analytics {

ShopAnalyticsSignalBuilder::ShopAnalyticsSignalBuilder(framework::SignalService& signals, std::string name, std::string context,
                                                       const engine::IDeviceClock& clock)
    : FlowStateAnalyticsSignalBuilder(signals, std::move(name), std::move(context)), m_signalBus(signals), m_clock(clock) {
    SetOutcome("NoPurchase");
}

void ShopAnalyticsSignalBuilder::OnPurchaseResult(shop::PurchaseResultTypeEnum result) {
    using enum shop::PurchaseResultTypeEnum;
    if (result >= m_bestPurchaseResultSeen) return;
    m_bestPurchaseResultSeen = result;
    if (result != None)
        SetOutcome(result == Succeeded ? "SuccessfulPurchase" : result == Failed ? "FailedPurchase" : "FailedPurchase_Deferred");
}

void ShopAnalyticsSignalBuilder::OnEntered() { m_enteredTime = m_clock.UtcNow(); }

void ShopAnalyticsSignalBuilder::OnExited() {
    FlowStateAnalyticsSignalBuilder::OnExited();
    const auto entered = std::exchange(m_enteredTime, std::nullopt);
    if (!entered) return;
    const double seconds = std::ceil(std::max(0.0, (m_clock.UtcNow() - *entered).TotalSeconds()));
    m_signalBus.Fire(StoreInteractionSignal{Context(), Outcome(), static_cast<int>(seconds)});
}

}  // namespace analytics
