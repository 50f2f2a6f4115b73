#pragma once

#include <glm/vec3.hpp>

#include "engine/base/task.h"
#include "engine/scene/component.h"
#include "kit/foundation/maths/easing_function.h"
#include "services/inventory/items.h"

namespace rewards {
class InventoryItemSpriteAtlas;
class RewardUIElementMono;
}  // namespace rewards

namespace board {
class GameAvatarPresenter;
}
namespace engine {
class Slider;
class Template;
}  // namespace engine
namespace events {
class MultiRewardDisplay;
}
namespace presentation {
class AnimationFSMMono;
class TradeShardGhostViewMono;
}  // namespace presentation
namespace world_ui {
class ShardRewardUIElementMono;
class TradeShardRewardUIElementView;
}  // namespace world_ui

namespace world {

struct WorldSceneServices;

// The offer of an encounter: what the player gives beside what they get.
class TradePanelMono : public engine::Component {
public:
    struct Side {
        engine::Ref<world_ui::ShardRewardUIElementMono> ShardReward;
        engine::Ref<rewards::RewardUIElementMono> RewardMono;
        engine::Ref<engine::Slider> ProgressBar;          // shows the player's shards as they will be after the trade
        engine::Ref<events::MultiRewardDisplay> Reward;   // shows an item that is no shard
        engine::Shared<engine::Template> ShardContainer;  // the ghost of the shards, at the place to which they go
        engine::Ref<engine::SceneObject> ShardContainerRoot, StreamSource;

        void Describe(engine::Fields& f);
    };

    Side Give, Get;
    engine::Ref<engine::SceneObject> AcceptButton;
    engine::Ref<presentation::AnimationFSMMono> TradeViewAnimMono;
    engine::Shared<rewards::InventoryItemSpriteAtlas> InventoryAtlas;

    // The times are in seconds.
    float DelayBetweenStreamItems = 0.15f;
    float StreamDuration = 0;
    float DelayBeforeOutroAnim = 0.25f;
    glm::vec3 StreamTargetOffset{0};               // where the shards fly to, as an offset from the token of the one who gets them
    glm::vec3 ControlPoint1{0}, ControlPoint2{0};  // bend the flight of what is given; mirrored for what comes back
    foundation::EasingFunction::Ease EaseType{};

    void Describe(engine::Fields& f) override;
};

// Shows one offer, and lets its shards fly. It grants nothing.
class TradePanelView : public engine::Living {
public:
    TradePanelView(TradePanelMono& mono, WorldSceneServices& services);
    ~TradePanelView() override;

    void SetupRewards(const inventory::ItemPtr& giveItemBase, const inventory::ItemPtr& takeItemBase);
    // Whether the offer is a trade of two shards; other items are only shown.
    bool HasTrade() const { return m_give.view != nullptr; }
    void ShowGhosts();
    void DestroyGhosts();
    engine::Task<> PlayTradeCeremony(board::GameAvatarPresenter& player, board::GameAvatarPresenter& opponent);

private:
    struct ShownSide {
        const TradePanelMono::Side& mono;
        const int sign;  // 1 when the player gets the shards, -1 when he gives them
        std::unique_ptr<world_ui::TradeShardRewardUIElementView> view;
        engine::Ref<presentation::TradeShardGhostViewMono> ghost;
        int before = 0, after = 0, requirement = 0;
    };

    void ShowShard(ShownSide& side, const inventory::ItemPtr& item);
    engine::Task<> Stream(ShownSide& side, board::GameAvatarPresenter& receiver, const char* arrivalAnimation);
    void OnShardArrived();

    const engine::Ref<TradePanelMono> m_mono;
    WorldSceneServices& m_services;
    ShownSide m_give, m_get;
    engine::Ref<board::GameAvatarPresenter> m_receiver;
    std::string m_arrivalAnimation;
};

}  // namespace world
