#include "game/sweepstakes/active_event_reporter.h"

#include <fmt/core.h>

#include "kit/foundation/utils/text_utils.h"
#include "kit/framework/signals/signal_service.h"
#include "rules/analytics/signals/sweepstakes_signals.h"
#include "services/promo_play/try_deserialise.h"

namespace sweepstakes {

static std::string RawCollections(const engine::List<std::string>& bodies) {
    for (const std::string& body : bodies) {
        const engine::Value answer = promo_play::TryDeserialise<engine::Value>(body).value_or(nullptr);
        if (const engine::Value* const collections = answer.Find("collections")) {
            return foundation::StripControlChars("\"collections\": " + engine::WriteJson(*collections));
        }
    }
    return {};
}

ActiveEventReporter::ActiveEventReporter(GamePromotionalPlayService& promotionalPlay, account::GameAccountProvider& accounts,
                                         framework::SignalService& signals)
    : m_promotionalPlay(promotionalPlay), m_accounts(accounts), m_signals(signals) {
    promotionalPlay.TryGetActiveEventCompleted.Add(this, &ActiveEventReporter::OnActiveEventCompleted);
}

void ActiveEventReporter::OnActiveEventCompleted(promo_play::RequestResult result,
                                                 const std::optional<promo_play::PromotionalPlayEvent>& event) {
    if (result != promo_play::RequestResult::Success || !event || !m_accounts.ActiveAccount()) return;
    const engine::CalendarDate time = event->TimeStamp.Calendar();
    m_signals.Fire(analytics::PromoPlayGetActiveEventSignal{
        event->EventId,
        fmt::format("{:02}/{:02}/{:04} {:02}:{:02}:{:02}", time.day, time.month, time.year, time.hour, time.minute, time.second),
        RawCollections(m_promotionalPlay.BrisaPromotionalPlayService().GetResponseBodies())});
}

}  // namespace sweepstakes
