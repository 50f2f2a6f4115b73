#pragma once

#include "game/match_scene/match_flow_bases.h"

namespace engine {
class SceneObject;
class Template;
}  // namespace engine

namespace presentation {
class AudioData;
}

namespace match_scene {

class FVHeroModeBoostPlacement;
class MatchGameHeroModeBoostPlacementMode;

// Shows how moves that are left fly from their counter to the board and become specials there.
class FSHeroModeBoostPlacement : public framework::Screen<FSMatchBase, class FMHeroModeBoostPlacement, FVHeroModeBoostPlacement> {
public:
    static constexpr const char* k_exit = "ExitHeroModeBoostPlacement";
    static constexpr const char* k_skip = "SkipHeroMode";

    FSHeroModeBoostPlacement(MatchGameSceneServices& services, MatchGameHeroModeBoostPlacementMode& mode)
        : Screen(services), m_heroModeBoostPlacementMode(mode) {}

protected:
    void StateFirstEntry_Active() override;
    void OnViewProvided() override;
    framework::IFlowMessage::ProcessResult ProcessMessage(const framework::IFlowMessage& message) override;

private:
    void Skip();

    MatchGameHeroModeBoostPlacementMode& m_heroModeBoostPlacementMode;
    bool m_isLeaving = false;
};

class FMHeroModeBoostPlacement : public FMMatchBase {
public:
    engine::Shared<engine::Template> BoostSpawnTrailEffect;
    engine::Shared<presentation::AudioData> TrailNotes;  // notes of a melody, one for each trail
    engine::Ref<engine::SceneObject> BoostParent;
    framework::VariantField<engine::SceneObject> MovesCounterTransform;
    // The times are in seconds.
    float TravelDuration = 1;
    float DelayBetweenBoostPlacements = 0.25f;
    float DestroyTrailEffectDelay = 0.25f;
    float SpecialsIdleOnBoardDuration = 2;

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

class FVHeroModeBoostPlacement : public FVMatchBase {
public:
    explicit FVHeroModeBoostPlacement(FMHeroModeBoostPlacement& mono) : FVMatchBase(mono), m_mono(mono) {}

    void SetPlacementMode(MatchGameHeroModeBoostPlacementMode& mode) { m_heroModeBoostPlacementMode = mode; }

protected:
    PreferencesList SharedUIPrefs() const override;
    // The "Skip" button stays for the second half of the finale, and leaves when the player has tapped it.
    std::string DismissAnimName() const override { return m_isComplete ? "Stay" : "Hide"; }
    void StateFirstEntry_Interactive() override;
    void StateUpdate_Interactive() override;
    void StateEntry_Dismissing() override;

private:
    // Sends one trail after the other, and leaves a moment to look at what they made.
    engine::Routine DeployAllSpecials();
    // Sends one trail. It is removed however its flight ends.
    engine::Routine DeploySpecial(int index);
    glm::vec3 MovesCounterBeforeTheBoard() const;
    float FrameTime() const;

    FMHeroModeBoostPlacement& m_mono;
    engine::Maybe<MatchGameHeroModeBoostPlacementMode> m_heroModeBoostPlacementMode;
    engine::Routine m_ceremony;
    bool m_isComplete = false;
};

}  // namespace match_scene
