#include "game/events/ui/titled_event_popup.h"

#include "engine/data/fields.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "rules/account/progress/end_of_content_service.h"

namespace events {

void FMTitledEventPopup::Describe(engine::Fields& f) {
    FMWorldBase::Describe(f);
    f("ArbitrationPreferences", ArbitrationPreferences)("TitleLabels", m_titleLabels)("TimeLabel", m_timeLabel);
}

void FMTitledEventPopup::SetTitleText(const std::string& text) {
    for (const auto& label : m_titleLabels) label->SetText(text);
}

void FMTitledEventPopup::SetTimerLabel(const std::string& text) {
    if (m_timeLabel) m_timeLabel->SetText(text);
}

void FMTitledEventPopup::SetLocKeyForTimeUp(const std::string& key) {
    if (!m_timeLabel) return;
    m_timeLabel->SetDynamic(false);
    m_timeLabel->LocaliseWithKey(key);
}

void CallToPlay::Describe(engine::Fields& f) { f("PlayButton", m_playButton)("OkayButton", m_okayButton); }

void CallToPlay::Show(bool isCalled, const world::WorldSceneServices& services) {
    const bool canPlay = isCalled && !services.endOfContentService->IsInEndOfContentButNoActiveEndOfContentEvent();
    m_playButton->SetActive(canPlay);
    m_okayButton->SetActive(!canPlay);
}

void FMHowToPlayPopup::Describe(engine::Fields& f) {
    FMTitledEventPopup::Describe(f);
    f("HowToPlayLabel1", HowToPlayLabel1)("HowToPlayLabel2", HowToPlayLabel2);
    f("HowToPlayLabel3", HowToPlayLabel3)("HowToPlayLabel4", HowToPlayLabel4);
}

void FMHowToPlayPopup::SetSteps(const std::string& first, const std::string& second, const std::string& third, const std::string& fourth) {
    HowToPlayLabel1->SetText(first);
    HowToPlayLabel2->SetText(second);
    HowToPlayLabel3->SetText(third);
    HowToPlayLabel4->SetText(fourth);
}

}  // namespace events
