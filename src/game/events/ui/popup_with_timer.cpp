#include "game/events/ui/popup_with_timer.h"

#include "game/events/ui/titled_event_popup.h"
#include "kit/framework/time/time_provider.h"
#include "kit/presentation/texts/game_localisation_service.h"
#include "rules/account/progress/end_of_content_service.h"

namespace events {

FVPopupWithTimer::FVPopupWithTimer(FMTitledEventPopup& mono) : FVWorldBase(mono), m_timedMono(mono) {}

engine::TimeSpan FVPopupWithTimer::GetTimeRemaining() const { return m_endTimeProvider->EndTime() - m_services->timeProvider->UtcNow(); }

std::string FVPopupWithTimer::BuildTimeString(engine::TimeSpan remaining) const {
    return m_services->localisationService->LocaliseTimeSpan(remaining,
                                                             presentation::GameLocalisationService::GameTimeFormatType::ShortVariable);
}

void FVPopupWithTimer::RefreshTimerLabel() {
    if (!m_endTimeProvider || !m_timedMono) return;
    const engine::TimeSpan remaining = GetTimeRemaining();
    const std::int64_t seconds = remaining.ticks > 0 ? remaining.ticks / engine::TimeSpan::k_ticksPerSecond : k_timeUp;
    const std::optional<std::int64_t> before = std::exchange(m_shownSeconds, seconds);
    if (before == seconds) return;
    if (remaining.ticks > 0) {
        m_timedMono->SetTimerLabel(BuildTimeString(remaining));
    } else {
        m_timedMono->SetLocKeyForTimeUp(k_eventEndingLocKey);
    }
    if (before && (before == k_timeUp) != IsTimeUp()) OnTimeUpChanged();
}

std::string FVPopupWithTimer::OverText() const { return m_services->localisationService->GetLocalisedTextFromKey(k_eventOverLocKey); }

bool FVPopupWithTimer::IsAnythingToWin() const {
    return !IsTimeUp() && !m_services->endOfContentService->IsInEndOfContentButNoActiveEndOfContentEvent();
}

std::string FVPopupWithTimer::CallToWin(const std::string& call) const {
    if (IsAnythingToWin()) return call;
    return IsTimeUp() ? OverText()
                      : m_services->localisationService->GetLocalisedTextFromKey(m_services->endOfContentService->KeyOfNoLevels());
}

void FVPopupWithTimer::StateEntry_Presenting() {
    m_shownSeconds.reset();
    RefreshTimerLabel();
    FVWorldBase::StateEntry_Presenting();
}

void FVPopupWithTimer::StateUpdate_Presenting() {
    RefreshTimerLabel();
    FVWorldBase::StateUpdate_Presenting();
}

void FVPopupWithTimer::StateUpdate_Presented() {
    RefreshTimerLabel();
    FVWorldBase::StateUpdate_Presented();
}

void FVPopupWithTimer::StateUpdate_Interactive() {
    RefreshTimerLabel();
    FVWorldBase::StateUpdate_Interactive();
}

void FVPopupWithTimer::StateUpdate_Backgrounding() {
    RefreshTimerLabel();
    FVWorldBase::StateUpdate_Backgrounding();
}

}  // namespace events
