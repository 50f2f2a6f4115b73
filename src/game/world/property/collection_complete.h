#pragma once

#include <memory>
#include <string>

#include "game/framework/world_flow_bases.h"
#include "game/rewards/ceremonies/reward_ceremony.h"
#include "game/world/property/completion_rewards_mono.h"

namespace foundation {
class LocalisedTextLabel;
}

namespace world {

class FVCollectionComplete;

// Celebrates all deeds of a board that has further levels: the player gets a prize, and collects them again for houses or hotels. The
// board's level rises when this state leaves.
class FSCollectionComplete : public framework::Screen<FSWorldTileBase, class FMCollectionComplete, FVCollectionComplete> {
public:
    static constexpr const char* k_claimMessage = "Claim";

    FSCollectionComplete(WorldSceneServices& services, engine::Maybe<const board::ITileInfo> tile, rewards::RewardItems rewards)
        : Screen(services, tile), m_rewards(std::move(rewards)) {}

protected:
    bool SendAnalytics() const override { return true; }
    std::string AnalyticsContext() const override { return "automatic"; }

    void StateEntry_Attaching() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;
    void StateEntry_Detaching() override;

private:
    void Claim();

    const rewards::RewardItems m_rewards;
    bool m_isClaimed = false;
};

// Opens the collection's chest, where the prize is several things.
class FSRewardCollectionComplete : public rewards::FSRewardBase {
public:
    FSRewardCollectionComplete(WorldSceneServices& services, rewards::RewardItems rewards, std::string chestType);
};

class FMCollectionComplete : public FMWorldBase {
public:
    engine::Ref<CompletionRewardsMono> Rewards;
    // The texts, pictures and chests by the level that is complete.
    engine::List<std::string> TitleLabelKeys, MessageLabelKeys, ChestTypesPerBoardLevel;
    engine::List<engine::Ref<engine::SceneObject>> Pictures;
    engine::List<engine::Ref<foundation::LocalisedTextLabel>> TitleLabels;
    engine::Ref<foundation::LocalisedTextLabel> MessageLabel;

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

class FVCollectionComplete : public FVWorldTileBase {
public:
    explicit FVCollectionComplete(FMCollectionComplete& mono) : FVWorldTileBase(mono), m_popup(mono) { m_remainActiveInBackground = true; }

    // Sets the prize that the view shows. Call it before the view is presented.
    void SetRewards(rewards::RewardItems rewards, int boardLevel);
    std::string GetChestType() const;
    // Called when the player has claimed a prize that needs no chest.
    void ReceiveCeremonyNudge() { m_activeSequence = RewardClaimSequence(); }

protected:
    std::string PresentAnimName() const override { return "ShowWithoutContinue"; }
    std::string DismissAnimName() const override { return m_boardLevel > 0 ? "HotelOut" : "HouseOut"; }

    void StateEntry_Presenting() override;
    void StateUpdate_Interactive() override { m_activeSequence.Step(); }
    void StateEntry_Backgrounding() override;
    void StateEntry_Foregrounding() override;
    void StateExit_Dismissing() override;

private:
    engine::Routine RewardClaimSequence();
    engine::Routine AnnounceNextLevel();

    FMCollectionComplete& m_popup;
    rewards::RewardItems m_rewards;
    int m_boardLevel = 0;
    engine::Routine m_activeSequence;
};

}  // namespace world
