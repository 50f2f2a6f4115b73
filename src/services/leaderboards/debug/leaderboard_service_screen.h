#pragma once

#include "engine/base/list.h"
#include "services/leaderboards/debug/leaderboard_tab.h"
#include "services/leaderboards/leaderboard_debug_parts.h"

namespace engine {
class Template;
}

namespace leaderboards {

// Drives the game's leaderboard service by hand: its boards, scores and caches. All that testers do here is real.
class LeaderboardServiceMainScreen : public engine::Component {
public:
    // Called by the button of a tab, with the tab's index in the list.
    void OnTabClicked(int tab);
    void SetRegion();
    void SetExpiry();
    void OnClearCacheClicked();
    void OnClearServiceAndProviderCachesClicked();
    engine::Task<> OnGetClanUUIDClicked();

    void Describe(engine::Fields& f) override;

protected:
    void OnCreated() override;

private:
    engine::Ref<engine::TextField> m_regionInput, m_expirySecondsInput, m_clanUUIDInput;
    engine::Ref<engine::SceneObject> m_tabsTransform;
    engine::List<std::shared_ptr<engine::Template>> m_tabItems;
    engine::List<engine::SceneObject*> m_tabItemInstances;
    engine::Maybe<LeaderboardsService> m_leaderboardsService;
};

}  // namespace leaderboards
