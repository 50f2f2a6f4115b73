#pragma once

#include <functional>

#include "match3/core/levels/level_session_adapter.h"

namespace engine {
class Camera;
}

namespace account {
class GameAccount;
}

namespace match_scene {

class MatchGameDistributionDispositionSpecification;

// Connects the puzzle engine with one level's scene: fingers go in, and what is counted comes out to the HUD and the flow.
class MatchGameSessionAdapter : public match3::LevelSessionAdapter {
public:
    MatchGameSessionAdapter(match3::MatchLife& match, const match3::MatchContent& content, const match3::LevelData& level,
                            match3::EntityFactory& entityFactory, match3::GridFactory& gridFactory, const engine::Camera& projectionCamera)
        : LevelSessionAdapter(match, content, level, entityFactory, gridFactory), m_projectionCamera(projectionCamera) {}

    // Sets how the colours of new pieces lean, in the play and in the finale. Without this call the colours are left to chance.
    void SetDistributionDisposition(account::GameAccount& account, const MatchGameDistributionDispositionSpecification& inGame,
                                    const MatchGameDistributionDispositionSpecification& heroMode);

    static constexpr int k_autoPlayInputIndex = 1;  // the autoplayer's place among the session's inputs, behind the player's
    // While this is set, new sessions play by themselves.
    static inline bool s_UseAutoPlayInput = false;

    const match3::LevelData& LevelData() const { return Level(); }

    // the objective's context, how much of it is left, whether it is the first report
    engine::Listeners<std::string_view, int, bool> OnObjectiveChanged;
    engine::Listeners<std::string_view, bool> OnObjectiveCompletenessChanged;
    engine::Listeners<> OnAllObjectivesComplete;
    engine::Listeners<std::string_view> OnObjectiveCollected;
    engine::Listeners<int> OnMovesChanged;
    engine::Listeners<> OnNotifyNoMovesRemaining;
    engine::Listeners<> OnNotifyInfiniteMoves;
    engine::Listeners<> OnInGameBoostsOverlayDisabled;
    // The point of the world where an objective's icon is; collected pieces fly there.
    std::function<glm::vec2(const match3::IObjectiveData&)> OnGetPositionForObjective;

    match3::IMatchGameSessionInput& CreateInput() override;
    match3::IMatchGameRegulator& CreateDistributionDispositionRegulator(match3::IMatchGameSession& session) override;

    void ObjectiveChanged(std::string_view context, int remaining, bool initialising) override {
        OnObjectiveChanged.Raise(context, remaining, initialising);
    }
    void ObjectiveCompletenessChanged(std::string_view context, bool complete) override {
        OnObjectiveCompletenessChanged.Raise(context, complete);
    }
    void AllObjectivesCompleted() override { OnAllObjectivesComplete.Raise(); }
    void ObjectiveCollected(std::string_view context) override { OnObjectiveCollected.Raise(context); }
    match3::NumberVector2 GetPositionFor(const match3::IObjectiveData& objective) override;
    void MovesChanged(int moves) override { OnMovesChanged.Raise(moves); }
    void NotifyNoMovesRemaining() override { OnNotifyNoMovesRemaining.Raise(); }
    void NotifyInfiniteMoves() override { OnNotifyInfiniteMoves.Raise(); }
    void DisableInGameBoostOverlay() override;

private:
    const engine::Camera& m_projectionCamera;
    engine::Maybe<account::GameAccount> m_account;
    engine::Maybe<const MatchGameDistributionDispositionSpecification> m_inGameDistributionDispositionSpecification;
    engine::Maybe<const MatchGameDistributionDispositionSpecification> m_heroModeDistributionDispositionSpecification;
};

}  // namespace match_scene
