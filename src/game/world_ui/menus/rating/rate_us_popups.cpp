#include "game/world_ui/menus/rating/rate_us_popups.h"

#include "engine/data/type_registry.h"
#include "kit/framework/signals/signal_service.h"
#include "rules/account/game_account_service.h"
#include "rules/analytics/signals/rate_us_signal.h"

namespace world_ui {

static const engine::Registered<FMRateUsPopup> s_rateUsPopup;
static const engine::Registered<FMFeedBackPopup> s_feedBackPopup;

void FSRateUsPopup::StateEntry_Active() {
    auto& ints = m_services.accountService->Account().Ints();
    m_timesSeen = ints.GetValueOrDefault(k_timesSeenGameAccountKey) + 1;
    ints.Set(k_timesSeenGameAccountKey, m_timesSeen);
    FSMenu::StateEntry_Active();
}

bool FSRateUsPopup::Handle(const std::string& text, const IFlowMessage&) {
    framework::FlowStack& stack = *Stack();
    if (text == "LikeButtonPressed") {
        Signal("Like");
        stack.Pop();
        if (m_onAccepted) m_onAccepted(stack);
    } else if (text == "DislikeButtonPressed") {
        Signal("Dislike");
        if (m_onDeclined) m_onDeclined(stack);
    } else if (text == "CloseButtonPressed") {
        Signal("Close");
        stack.Pop();
        if (m_onClosed) m_onClosed(stack);
    } else {
        return false;
    }
    return true;
}

void FSRateUsPopup::Signal(const char* pressedContext) const {
    m_services.signalProvider->Fire(analytics::RateUsSignal{m_timesSeen, "Rate Us", pressedContext});
}

bool FSFeedBackPopup::Handle(const std::string& text, const IFlowMessage&) {
    if (text == "LaterButtonPressed") return Leave(m_onLater);
    if (text == "ContactUsButtonPressed") return Leave(m_onContactUs);
    return text == "CloseButtonPressed" && Leave(m_onClose);
}

bool FSFeedBackPopup::Leave(const Handler& handler) {
    Stack()->Pop();
    if (handler) handler();
    return true;
}

}  // namespace world_ui
