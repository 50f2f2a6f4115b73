#include "game/hud/medallions/timed_medallion.h"

#include <utility>

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "kit/framework/flow/i_flow_input.h"
#include "kit/framework/time/pause.h"
#include "kit/framework/time/time_provider.h"
#include "kit/presentation/texts/game_localisation_service.h"
#include "rules/events/end_of_content_event.h"

namespace hud {

using engine::TimeSpan;

static const engine::Registered<TimedMedallionMono> s_timedMedallion;

void TimedMedallionMono::Describe(engine::Fields& f) {
    f("TimeLabel", m_timeLabel)("TimerParent", m_timerParent);
    f("MedallionHudAlignment", m_medallionHudAlignment)("MedallionPriority", m_medallionPriority);
}

bool TimedMedallionMono::ShowsTime() const { return m_timeLabel->LocalisedKey().empty(); }

void TimedMedallionMono::SetTimerLabel(const std::string& text) {
    m_timeLabel->SetLocalisedKey({});
    if (text != m_timeLabel->Text()) m_timeLabel->SetText(text);
}

void TimedMedallionMono::SetTimerLabelLocKey(const std::string& key) {
    if (key != m_timeLabel->LocalisedKey()) m_timeLabel->LocaliseWithKey(key);
}

void TimedMedallionMono::SetLocKeyForTimeUp(const std::string& key) {
    m_timeLabel->SetDynamic(false);
    SetTimerLabelLocKey(key);
}

void TimedMedallionMono::SetTimerVisibility(bool isVisible) { m_timerParent->SetActive(isVisible); }

TimedMedallionView::TimedMedallionView(TimedMedallionMono& mono, const framework::ITimeProvider& timeProvider,
                                       const presentation::GameLocalisationService& localisationService, std::string timeExpiredLocaKey)
    : HierarchySortableMedallionView(mono),
      m_mono(mono),
      m_timeProvider(timeProvider),
      m_localisationService(localisationService),
      m_timeExpiredLocaKey(std::move(timeExpiredLocaKey)) {}

void TimedMedallionView::SetSiblingIndex(int index) { m_mono->Object().SetSiblingIndex(index); }

void TimedMedallionView::DestroyMedallion() {
    m_isMarkedForDestruction = true;
    OnDestroyed.Raise();
}

void TimedMedallionView::UpdateTimerLabel() {
    if (!m_mono) return;
    const engine::DateTime now = m_timeProvider.UtcNow();
    const engine::DateTime end = EndTime();
    const TimeSpan remaining = end - now;
    if (remaining.ticks <= 0) {
        m_mono->SetLocKeyForTimeUp(m_timeExpiredLocaKey);
        return;
    }
    const auto minute = TimeSpan::Minutes(1);
    const auto shownUnit = remaining >= TimeSpan::Hours(1) ? minute : TimeSpan::Seconds(1);
    if (!framework::IsPauseOver(now, m_nextTimeLabelRefreshTime, minute) && end == m_shownEndTime && m_mono->ShowsTime()) return;

    m_nextTimeLabelRefreshTime = now + TimeSpan{remaining.ticks % shownUnit.ticks};
    m_shownEndTime = end;
    m_mono->SetTimerLabel(
        m_localisationService.LocaliseTimeSpan(remaining, presentation::GameLocalisationService::GameTimeFormatType::ShortVariable));
}

EventMedallionView::EventMedallionView(TimedMedallionMono& mono, events::IEvent& event, const framework::ITimeProvider& timeProvider,
                                       const presentation::GameLocalisationService& localisationService)
    : TimedMedallionView(mono, timeProvider, localisationService, k_eventEndedLocaKey), m_event(event), m_medallionId(event.Id()) {}

framework::IFlowInput& EventMedallionView::FlowInputComponent() const { return *m_mono->Object().FindInChildren<framework::IFlowInput>(); }

engine::DateTime EventMedallionView::EndTime() const {
    return m_event ? dynamic_cast<const events::IEndTimeProvider&>(*m_event).EndTime() : engine::DateTime{};
}

}  // namespace hud
