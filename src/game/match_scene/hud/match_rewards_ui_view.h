#pragma once

#include <memory>

#include "engine/base/list.h"
#include "services/inventory/items.h"

namespace rewards {
class RewardsUIMono;
class RewardUIElementView;
}  // namespace rewards

namespace match_scene {

// The icons of what a level pays, in a row of the scene, as long as this lives.
class MatchRewardsUIView {
public:
    MatchRewardsUIView(rewards::RewardsUIMono& mono, const engine::List<inventory::ItemPtr>& rewards);
    ~MatchRewardsUIView();

private:
    engine::List<std::unique_ptr<rewards::RewardUIElementView>> m_elementViews;
};

}  // namespace match_scene
