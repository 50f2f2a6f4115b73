#pragma once

#include "game/match_scene/match_flow_bases.h"

namespace presentation {
class AudioData;
}

namespace match_scene {

struct PlayOnFlowStateResult;

// A short banner between the play and what follows it. The herald goes by itself.
class FMHerald : public FMMatchBase {
public:
    float HeraldDuration() const { return m_heraldDuration; }  // seconds
    const std::shared_ptr<presentation::AudioData>& SFX() const { return m_sfx; }
    void Describe(engine::Fields& f) override;

private:
    float m_heraldDuration = 0;
    engine::Shared<presentation::AudioData> m_sfx;  // may be none
};

class FVHerald : public FVMatchBase {
public:
    explicit FVHerald(FMHerald& mono) : FVMatchBase(mono), m_mono(mono) {}

    // Whether the herald's time is over.
    bool ShouldDismissHerald() const { return m_elapsedTime >= m_mono.HeraldDuration(); }

protected:
    void StateEntry_Presenting() override;
    void StateUpdate_Interactive() override;
    void End() { m_elapsedTime = m_mono.HeraldDuration(); }

private:
    FMHerald& m_mono;
    float m_elapsedTime = 0;
};

// Announces "Well done!" A tap ends it sooner.
class FMLevelCompletedHerald : public FMHerald {
protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

class FSLevelCompletedHerald
    : public framework::Screen<FSMatchBase, FindMatchGameLevelVariantMonoInSceneViewProvider<FMLevelCompletedHerald>, FVHerald> {
public:
    using Screen::Screen;

protected:
    void StateUpdate_Active() override;
};

// Announces "Out of moves!" The offer that follows notes in PlayOnFlowStateResult whether the player plays on.
class FMOutOfMovesHerald : public FMHerald {
protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

class FSOutOfMovesHerald
    : public framework::Screen<FSUntilLevelIsWon<>, FindMatchGameLevelVariantMonoInSceneViewProvider<FMOutOfMovesHerald>, FVHerald> {
public:
    FSOutOfMovesHerald(MatchGameSceneServices& services, PlayOnFlowStateResult& flowStateResult)
        : Screen(services), m_flowStateResult(flowStateResult) {}

protected:
    void StateUpdate_Active() override;

private:
    PlayOnFlowStateResult& m_flowStateResult;
};

}  // namespace match_scene
