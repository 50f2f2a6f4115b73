#include "game/match_scene/hud/match_rewards_ui_view.h"

#include "engine/ui/layout.h"
#include "game/rewards/elements/reward_ui_element_view.h"
#include "game/rewards/elements/rewards_ui_mono.h"

namespace match_scene {

MatchRewardsUIView::MatchRewardsUIView(rewards::RewardsUIMono& mono, const engine::List<inventory::ItemPtr>& rewards) {
    for (const inventory::ItemPtr& reward : rewards) m_elementViews.Add(mono.CreateNewElement(reward));
    engine::RebuildLayout(mono.Object());
}

MatchRewardsUIView::~MatchRewardsUIView() {
    for (const auto& element : m_elementViews) engine::Guarded("MatchRewardsUIView", [&] { element->Destroy(); });
}

}  // namespace match_scene
