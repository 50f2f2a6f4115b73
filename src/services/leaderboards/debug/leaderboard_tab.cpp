#include "services/leaderboards/debug/leaderboard_tab.h"

#include "engine/data/fields.h"
#include "engine/draw/image.h"
#include "engine/draw/text/label.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/button.h"
#include "engine/ui/toggle.h"
#include "kit/debug/request_colours.h"

namespace leaderboards {

void LeaderboardTab::Describe(engine::Fields& f) { f("ButtonImage", m_buttonImage); }

void LeaderboardTab::ShowWaiting(bool isWaiting) {
    if (!m_buttonImage) return;
    m_buttonImage->SetColour(debug::k_untouchedColour);
    m_buttonImage->Object().Find<engine::Button>()->SetInteractable(!isWaiting);
}

void LeaderboardTab::ShowOutcome(bool isGood) {
    ShowWaiting(false);
    m_buttonImage->SetColour(debug::OutcomeColour(isGood));
}

void FetchingLeaderboardTab::Describe(engine::Fields& f) {
    LeaderboardTab::Describe(f);
    f("IgnoreCache", m_ignoreCache)("ScoresText", m_scoresText);
    f("OnClickGetLeaderboard", &FetchingLeaderboardTab::OnClickGetLeaderboard);
}

bool FetchingLeaderboardTab::IgnoresCache() const { return m_ignoreCache->IsOn(); }

engine::Task<> FetchingLeaderboardTab::OnClickGetLeaderboard() {
    ShowWaiting(true);
    m_scoresText->SetText("Fetching...");
    const std::optional<std::string> text = co_await FetchText();
    ShowOutcome(text.has_value());
    m_scoresText->SetText(text.value_or("Response was null"));
}

}  // namespace leaderboards
