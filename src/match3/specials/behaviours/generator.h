#pragma once

#include "engine/base/curve.h"
#include "match3/core/entities/extra_proxy.h"
#include "match3/core/grid/grid_coordinates.h"
#include "match3/dynamics/movement/arrival.h"
#include "match3/specials/behaviours/behaviour.h"
#include "match3/views/bridge/view_specification.h"

namespace match3 {

class EVDAnimation;
class GeneratorTokens;
class IEntityHealth;

enum class GeneratorDistributionMode { Random, NeighboursAndSelf, RandomPrioritisedFromTheTop };
enum class GeneratedEntityTravelMode { Linear, Bezier };
enum class GeneratorTargetLayer { Entity, Tile };  // takes the place of pieces, or lies under them
enum class GeneratorCompletionMode { CloseAll, Destroy };
enum class GeneratorTriggerType { HealthDepleted, HealthModified, MethodInvocation };
enum class GeneratorFallbackType { None, RegenerateHealth, AutoCollectGeneratedEntity };

// What a generator makes, how much of it, and how it gets to its cells. Distances in cells, durations in seconds.
class GeneratorBehaviorExtraProxySO : public ExtraProxySO {
public:
    std::string spawnedEntityType;
    int numberToSpawn = 0;   // the most tokens of one generation
    int maxGenerations = 0;  // 0 for any number
    bool warnOnMaxGenerationsExceeded = false;
    GeneratorDistributionMode distributionMode = GeneratorDistributionMode::Random;
    NumberVector2 randomDistributionRange{};  // half the size of the box round the generator in which pieces are replaced first
    // Whether new tokens prefer cells that aren't next to those of tokens still flying in, nor next to each other.
    bool prioritiseGenerationsOnNonNeighbouringLocations = false;
    GeneratedEntityTravelMode travelMode = GeneratedEntityTravelMode::Linear;
    GeneratorTargetLayer generatorTargetLayer = GeneratorTargetLayer::Entity;
    NumberVector2 spawnedEntityTravelControlPointOffset{};
    int neighbourSearchMin = 0;
    int neighbourSearchMax = 0;
    bool useTravelEaseFunction = false;
    engine::Curve travelEaseFunction;
    Number travelRate = 1;  // cells a second; progress a second for a straight flight
    EVDAnimationSpecification closingAnimation;
    EVDAnimationSpecification closedAnimation;
    EVDAnimationSpecification travelAnimation;
    std::vector<EVDAnimationSpecification> randomisedTravelAnimations;  // one of them for each token, in place of travelAnimation
    EVDAnimationSpecification endTravelAnimation;
    EVDAnimationSpecification postEndTravelAnimation;
    GeneratorCompletionMode completionMode = GeneratorCompletionMode::CloseAll;
    GeneratorTriggerType triggerType = GeneratorTriggerType::HealthDepleted;
    bool attachSpawnedEntitiesToGridOnStart = false;
    std::vector<NumberVector2>
        spawnPositionOffsetOverrides;  // from the generator's centre to where the first, the second, … token sets off
    // the tokens' drawing order; each token's value comes from additionalOrderOverrides
    EVDIntSpecification orderViewDriver{{.priority = -1}};
    std::vector<int> additionalOrderOverrides;
    Number initialDuration = 0;  // until the tokens set off
    EVDLayerSpecification layerViewDriver;
    bool addToObjectiveCompletionLockings = false;  // whether the objective stays open until the generator was triggered
    GeneratorFallbackType generatorFallbackType = GeneratorFallbackType::None;
    Number generationDelay = 0;
    HighPrecisionNumber pendingGenerationFallbackGridInactivityDuration = 0;
    int pendingGenerationFallbackGeneratorHealth = 0;
    std::vector<std::string> inhibitingModifiers;
    int tileLayer = 0;
    AttachToGridMode attachToGridMode = AttachToGridMode::OnTravelDelegateBegin;

    void Describe(engine::Fields& f) override;
};

// A blocker that puts tokens on the board which the player has to collect, as many as the objectives still need. When
// there are enough it closes for good.
class GeneratorBehaviourModule : public EntityBehaviourModule, public IGeneratorBehaviour {
public:
    GeneratorBehaviourModule(IEntity& entity, const GeneratorBehaviorExtraProxySO& settings);

    bool Active() const override { return !m_closed; }
    GeneratorCompletionMode CompletionMode() const { return m_settings.completionMode; }
    // Other blockers call this when the settings leave it to them to trigger the generator.
    void OnTryGenerateEntities();

    void Initialise() override;
    void NotifyGridPopulated() override;
    void Update() override;

private:
    void OnHealthDepleted(IEntity& entity);
    void OnHealthModified(const std::vector<IEntityHealth*>& healths);

    int Quota() const;
    IGrid& Board() const { return *Entity().Grid(); }
    bool AreTokensPending() const { return m_pendingQuantityToGenerate > 0; }

    void TryGenerateEntities();
    void GenerateNow();
    void ReleaseObjective();
    void PlaceTokens();
    void PlaceOnPieces();
    void LayTiles();
    void PlaceInCells(std::vector<GridCoordinates> cells);
    void PlaceAround();
    void WaitForDestinations(int quantity);
    void FallBack();
    void AutoCollect();

    void CompleteGeneration();
    void Close();
    void UpdateDelay();
    void UpdatePendingTokens();
    void UpdateClosingAnimation();

    const GeneratorBehaviorExtraProxySO& m_settings;
    GeneratorTokens& m_tokens;
    int m_generationsRemaining;  // -1 for any number
    int m_pendingQuantityToGenerate = 0;
    bool m_immediateFallbackSpawning = false;
    // Waits for a trigger, for the end of the delay, or, with the delay behind it, for pieces that tokens can replace.
    enum class Stage { Waiting, Delaying, Due };
    Stage m_stage = Stage::Waiting;
    int m_generationsQueued = 0;  // generations that were triggered while another one was delayed
    Number m_generationDelayRemaining = 0;

    bool m_closed = false;
    bool m_closingAnimationStarted = false;
    Number m_closingAnimationTimePassed = 0;
    Maybe<EVDAnimation> m_closingAnimationViewDriver;
    Maybe<EVDAnimation> m_closedAnimationViewDriver;
};

}  // namespace match3
