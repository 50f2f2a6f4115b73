#include "services/leaderboards/debug/leaderboard_service_screen.h"

#include "engine/base/text.h"
#include "engine/data/fields.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "engine/ui/text_field.h"
#include "services/leaderboards/leaderboards_service.h"

namespace leaderboards {

static const engine::Registered<LeaderboardServiceMainScreen> s_mainScreen;

void LeaderboardServiceMainScreen::Describe(engine::Fields& f) {
    using Screen = LeaderboardServiceMainScreen;
    f("RegionInput", m_regionInput)("ExpirySecondsInput", m_expirySecondsInput)("ClanUUIDInput", m_clanUUIDInput);
    f("TabsTransform", m_tabsTransform)("TabItems", m_tabItems);
    f("OnTabClicked", &Screen::OnTabClicked)("SetRegion", &Screen::SetRegion)("SetExpiry", &Screen::SetExpiry);
    f("OnClearCacheClicked", &Screen::OnClearCacheClicked)("OnGetClanUUIDClicked", &Screen::OnGetClanUUIDClicked);
    f("OnClearServiceAndProviderCachesClicked", &Screen::OnClearServiceAndProviderCachesClicked);
}

void LeaderboardServiceMainScreen::OnCreated() {
    m_leaderboardsService = foundation::ServiceManager::Get<LeaderboardsService>();
    m_expirySecondsInput->SetText(std::to_string(m_leaderboardsService->CacheExpirySeconds()));
    for (const auto& item : m_tabItems) {
        engine::SceneObject& tab = Object().GetStage().Create(*item, m_tabsTransform.Get());
        tab.SetActive(false);
        tab.FindInChildren<LeaderboardTab>()->SetLeaderboardService(*m_leaderboardsService);
        m_tabItemInstances.Add(&tab);
    }
}

void LeaderboardServiceMainScreen::OnTabClicked(int tab) {
    for (int i = 0; i < m_tabItemInstances.Count(); ++i) {
        m_tabItemInstances[i]->SetActive(i == tab);
        LeaderboardTab& component = *m_tabItemInstances[i]->FindInChildren<LeaderboardTab>();
        component.ResetUI();
        component.SetClanUuid(m_clanUUIDInput->Text());
    }
}

void LeaderboardServiceMainScreen::SetRegion() { m_leaderboardsService->SetLeaderboardsRegion(m_regionInput->Text()); }

void LeaderboardServiceMainScreen::SetExpiry() {
    m_leaderboardsService->SetCacheExpirySeconds(engine::ParseInt(engine::Trim(m_expirySecondsInput->Text())).value_or(0));
}

void LeaderboardServiceMainScreen::OnClearCacheClicked() { m_leaderboardsService->ClearServiceCache(); }

void LeaderboardServiceMainScreen::OnClearServiceAndProviderCachesClicked() { m_leaderboardsService->ClearServiceAndProviderCaches(); }

engine::Task<> LeaderboardServiceMainScreen::OnGetClanUUIDClicked() {
    const std::optional<std::string> clan = co_await Object().Find<ClanIdInjector>()->GetClanId();
    if (clan) m_clanUUIDInput->SetText(*clan);
}

}  // namespace leaderboards
