#pragma once

#include "game/framework/world_flow_bases.h"

namespace world {

// Lets the mascot welcome the player to the board. The board's records begin when this state is made.
class FSBoardIntroduction : public framework::Screen<FSWorldBase, class FMBoardIntroduction> {
public:
    static constexpr const char* k_gameAccountSeenTag = "Seen_BoardIntro";

    explicit FSBoardIntroduction(WorldSceneServices& services);

protected:
    void StateEntry_Active() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;
};

class FMBoardIntroduction : public FMWorldBase {
public:
    // The mascot's states are "Appear", "Idle" and "Disappear".
    engine::Ref<presentation::AnimationFSMMono> MrParcelloAnimationFSMMono;

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

// Says what deeds are for, before the player gets the first ones.
class FSPropertyIntroduction : public framework::Screen<FSWorldBase, class FMPropertyIntroduction> {
public:
    using Screen::Screen;

protected:
    bool SendAnalytics() const override { return true; }
    std::string AnalyticsContext() const override { return "automatic"; }
    void StateEntry_Active() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;
};

class FMPropertyIntroduction : public FMWorldBase {
protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

}  // namespace world
