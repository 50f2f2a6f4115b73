#pragma once

#include "engine/assets/asset.h"
#include "match3/core/basics/observable.h"
#include "match3/core/grid/grid_coordinates.h"
#include "rules/account/game_account.h"
#include "rules/account/rewards/reward_handler.h"
#include "rules/config/game_feature_registry_service.h"
#include "rules/match_scene/levels/level_parameters.h"
#include "services/settings/overrideable_settings_provider.h"

namespace match3 {
class IEntity;
class IGrid;
}  // namespace match3

namespace account {

class MatchGameManagerService;
class RewardMutatorService;

struct SpecialScoreValue {
    std::string specialType;  // the type of piece
    int scoreValue = 0;

    void Describe(engine::Fields& f);
};

struct LevelDifficultyScoreValue {
    match_scene::LevelDifficultyEnum difficulty{};
    int scoreValue = 0;

    void Describe(engine::Fields& f);
};

struct HeroModeSettings {
    bool HeroModeEnabled = false;
    PreGameBoostType SpecialToSpawn{};  // the special that each unused move turns into
    engine::List<SpecialScoreValue> ScoreValues;
    float SpecialSpawnedScoreMultiplier = 0;  // multiplies what every special is worth in the finale
    engine::List<LevelDifficultyScoreValue> LevelDifficultyScoreValues;
    bool DisableRewardsOnSpecialsFormedByAutoMatches = false;
    InventoryTypeEnum RewardType{};

    // What a level of that difficulty is worth; 0 when the settings don't name it.
    int GetScoreValueOfDifficulty(match_scene::LevelDifficultyEnum difficulty) const;
    void DescribeSettings(engine::Fields& f);
};

class HeroModeSettingsSO : public engine::Asset, public HeroModeSettings {
public:
    void Describe(engine::Fields& f) override { DescribeSettings(f); }
};

class HeroModeSettingsDataModel : public settings::GameSettingsDataModel, public HeroModeSettings {
public:
    std::string_view GetTargetTypeAndVersion() const override { return "kq.heromode-settings-model.v1"; }
    void Describe(engine::Fields& f) override;
};

using HeroModeSettingsProviderService =
    settings::OverrideableSettingsProvider<HeroModeSettings, HeroModeSettingsSO, HeroModeSettingsDataModel>;

// The finale of a won level: moves that are left become specials, all specials go off, and each is worth something. What it
// will bring at the least is the player's when it begins; the rest follows at its end. So one may skip it and lose nothing.
class HeroModeService : public engine::Living, public framework::IService, public config::IGameFeature {
public:
    HeroModeService(MatchGameManagerService& matchGameManagerService, const HeroModeSettingsProviderService& settingsProvider,
                    const RewardMutatorService& rewardMutatorService, RewardHandler& rewardHandler);

    // Whether levels have a finale, as it was decided when the app started.
    bool IsActive() const { return m_heroModeEnabled; }
    void DebugSetHeroModeEnabled(bool isEnabled) { m_heroModeEnabled = isEnabled; }
    void DebugResetHeroModeScore() { TotalReward.SetValue(0); }
    const HeroModeSettings& Settings() const { return m_settingsProvider.GetSettings(); }

    engine::Listeners<> OnShowHeroModeUI;
    engine::Listeners<> OnRewardIncreased;         // a score has arrived at the counter
    engine::Listeners<> OnRewardCeremonyComplete;  // all scores have arrived
    engine::Listeners<> OnHeroModeCompleted;       // the finale has ended or was skipped

    // The finale begins, and the counter shows what the level is worth by itself.
    void OnHeroModeStateActiveEntered();
    // Grants what the level is worth and what the specials will bring. The account is saved with all else that the win brings.
    void SetPredictedReward(float predicted);
    // What is left to grant when the finale ends; its amount may be 0 or below.
    inventory::ItemPtr HeroModeCompleteReward() const;

    // A score is announced when a special goes off, and counts when it arrives.
    void IncreasePendingReward(float reward) { m_pendingReward += reward; }
    void IncreaseReward(float reward);
    float PendingReward() const { return m_pendingReward; }
    match3::ObservableFloat TotalReward;
    int TotalRewardAsInt() const;
    // What the specials that were placed on each cell are worth.
    engine::OrderedMap<match3::GridCoordinates, int> CoordinatesTotalScore;

    int GetLevelDifficultyScore() const { return Settings().GetScoreValueOfDifficulty(m_currentLevelDifficulty); }
    // What a special of that kind is worth; 0 for any other piece.
    int GetScoreForSpecialType(std::string_view type) const;
    std::vector<match3::IEntity*> LocateAllSpecialsOnBoard(const match3::IGrid& grid) const;
    int GetExistingSpecialsOnBoardScore(const match3::IGrid& grid) const;
    float GetInitialScore(const match3::IGrid& grid) const;

private:
    void OnLevelEntered();
    inventory::ItemPtr MakeReward(int amount) const;

    MatchGameManagerService& m_matchGameManagerService;
    const HeroModeSettingsProviderService& m_settingsProvider;
    const RewardMutatorService& m_rewardMutatorService;
    RewardHandler& m_rewardHandler;
    engine::OrderedMap<std::string, int> m_scoreValues;
    bool m_heroModeEnabled;
    match_scene::LevelDifficultyEnum m_currentLevelDifficulty{};
    float m_pendingReward = 0;
    int m_cachedHandledReward = 0;  // the amount that was granted in advance
};

}  // namespace account
