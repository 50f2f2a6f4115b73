#include "match3/specials/behaviours/generator.h"

#include <fmt/core.h>

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "kit/foundation/log_utils.h"
#include "match3/core/entities/entity_factory.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/grid/grid.h"
#include "match3/core/objectives/objectives_progress.h"
#include "match3/core/objectives/target.h"
#include "match3/core/session/session.h"
#include "match3/dynamics/damage/damage_module.h"
#include "match3/dynamics/damage/health.h"
#include "match3/dynamics/lifecycle/destruction.h"
#include "match3/dynamics/lifecycle/lifecycle.h"
#include "match3/dynamics/spawning/spawn_travel.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {

namespace {

const engine::Registered<GeneratorBehaviorExtraProxySO> s_generatorExtra;

bool IsFlyingIn(const IEntity& token) {
    const auto& beginning = token.Lifecycle()->LifecycleBeginDelegates();
    return std::any_of(beginning.begin(), beginning.end(), [](const IEntityLifecycleDelegate* delegate) {
        return dynamic_cast<const GeneratedEntityLinearTravelSpawnLifecycleDelegate*>(delegate) != nullptr;
    });
}

void ReplaceAfter(Number duration, IEntity& piece) {
    IEntityLifecycleModule& lifecycle = *piece.Lifecycle();
    auto& replacement = piece.Match().New<EntityDelayedReplaceLifecycleEndDelegate>(duration);
    if (piece.Damage()) piece.Damage()->AddLocker(replacement);
    piece.FlowLock().TryLock(replacement);  // it keeps the cell for the token, whatever happens below
    lifecycle.TryAddEndDelegate(replacement);
    lifecycle.AddLifecycleEndFlags(EntityLifecycleEndFlagsEnum::Destroy);
    lifecycle.SetCausesDamageOnRemoval(false);
    lifecycle.TryEndLifecycle();
}

void PlayFromStart(Maybe<EVDAnimation> driver) {
    if (!driver) return;
    driver->SetActive(true);
    driver->Value()->SetNormalisedProgress(0, true);
}

}  // namespace

void GeneratorBehaviorExtraProxySO::Describe(engine::Fields& f) {
    constexpr auto k_byName = engine::FieldStyle::ByName;
    f("SpawnedEntityType", spawnedEntityType)("NumberToSpawn", numberToSpawn)("MaxGenerations", maxGenerations);
    f("WarnOnMaxGenerationsExceeded", warnOnMaxGenerationsExceeded)("DistributionMode", distributionMode, k_byName);
    f("RandomDistributionRange", randomDistributionRange);
    f("PrioritiseGenerationsOnNonNeighbouringLocations", prioritiseGenerationsOnNonNeighbouringLocations);
    f("TravelMode", travelMode, k_byName)("GeneratorTargetLayer", generatorTargetLayer, k_byName);
    f("SpawnedEntityTravelControlPointOffset", spawnedEntityTravelControlPointOffset);
    f("NeighbourSearchMin", neighbourSearchMin)("NeighbourSearchMax", neighbourSearchMax);
    f("UseTravelEaseFunction", useTravelEaseFunction)("TravelEaseFunction", travelEaseFunction)("TravelRate", travelRate);
    f("ClosingAnimation", closingAnimation)("ClosedAnimation", closedAnimation)("TravelAnimation", travelAnimation);
    f("RandomisedTravelAnimations", randomisedTravelAnimations)("EndTravelAnimation", endTravelAnimation);
    f("PostEndTravelAnimation", postEndTravelAnimation)("CompletionMode", completionMode, k_byName);
    f("TriggerType", triggerType, k_byName)("AttachSpawnedEntitiesToGridOnStart", attachSpawnedEntitiesToGridOnStart);
    f("SpawnPositionOffsetOverrides", spawnPositionOffsetOverrides)("OrderViewDriver", orderViewDriver);
    f("AdditionalOrderOverrides", additionalOrderOverrides)("InitialDuration", initialDuration)("LayerViewDriver", layerViewDriver);
    f("AddToObjectiveCompletionLockings", addToObjectiveCompletionLockings);
    f("GeneratorFallbackType", generatorFallbackType, k_byName)("GenerationDelay", generationDelay);
    f("PendingGenerationFallbackGridInactivityDuration", pendingGenerationFallbackGridInactivityDuration);
    f("PendingGenerationFallbackGeneratorHealth", pendingGenerationFallbackGeneratorHealth);
    f("InhibitingModifiers", inhibitingModifiers)("TileLayer", tileLayer)("AttachToGridMode", attachToGridMode, k_byName);
}

GeneratorBehaviourModule::GeneratorBehaviourModule(IEntity& entity, const GeneratorBehaviorExtraProxySO& settings)
    : EntityBehaviourModule(entity),
      m_settings(settings),
      m_generationsRemaining(settings.maxGenerations == 0 ? -1 : settings.maxGenerations) {}

void GeneratorBehaviourModule::Initialise() {
    if (const Maybe<IEntityHealthModule> health = Entity().Health()) {
        if (m_settings.triggerType == GeneratorTriggerType::HealthModified) {
            health->OnHealthModifiedEvent.Add(this, &GeneratorBehaviourModule::OnHealthModified);
        } else if (m_settings.triggerType == GeneratorTriggerType::HealthDepleted) {
            health->OnHealthDepleted.Add(this, &GeneratorBehaviourModule::OnHealthDepleted);
        }
    }
    const auto add = [this](const EVDAnimationSpecification& settings) {
        auto& animation = EntityViewAnimationInstance::Play(Entity().Match(), EntityViewAnimation(settings.animationName, 1, false), true);
        const Maybe<EVDAnimation> driver = AddAnimationDriver(Entity(), settings.animationName, settings, animation);
        if (driver) driver->SetActive(false);
        return driver;
    };
    m_closingAnimationViewDriver = add(m_settings.closingAnimation);
    m_closedAnimationViewDriver = add(m_settings.closedAnimation);
}

void GeneratorBehaviourModule::NotifyGridPopulated() {
    if (!m_settings.addToObjectiveCompletionLockings) return;
    const std::string context = TokenContext();
    if (!context.empty()) Board().Objectives().AddCompletionLockingEntity(context, Entity());
}

void GeneratorBehaviourModule::OnTryGenerateEntities() {
    if (m_settings.triggerType == GeneratorTriggerType::MethodInvocation) TryGenerateEntities();
}

void GeneratorBehaviourModule::OnHealthDepleted(IEntity&) {
    if (m_settings.generatorFallbackType == GeneratorFallbackType::AutoCollectGeneratedEntity) m_immediateFallbackSpawning = true;
    TryGenerateEntities();
}

void GeneratorBehaviourModule::OnHealthModified(const std::vector<IEntityHealth*>&) { TryGenerateEntities(); }

std::string GeneratorBehaviourModule::TokenContext() const {
    const EntitySpecification* const token = Board().EntityFactory().TryGetEntitySpecification(m_settings.spawnedEntityType);
    if (!token) return {};
    if (token->objective) return token->objective->context;
    const auto objectives = Board().Objectives().GetObjectivesForSpawnerEntity(Entity());
    return objectives.empty() ? std::string() : objectives.front()->Data().Context();
}

int GeneratorBehaviourModule::RemainingTokens() const { return Board().Objectives().GetRemainingQuantityForObjectiveType(TokenContext()); }

int GeneratorBehaviourModule::GeneratedTokens() const {
    const auto counts = [this](const IEntity* entity) {
        if (entity->EntityType() != m_settings.spawnedEntityType || !entity->Lifecycle()) return false;
        const IEntityLifecycleModule& lifecycle = *entity->Lifecycle();
        return HasAny(lifecycle.LifecycleEndFlags(), EntityLifecycleEndFlagsEnum::Claim) || !lifecycle.ShouldEnd();
    };
    const auto& entities = Board().AssociatedEntities();
    return static_cast<int>(std::count_if(entities.begin(), entities.end(), counts));
}

int GeneratorBehaviourModule::Quota() const {
    const int remaining = RemainingTokens();
    return std::min({m_settings.numberToSpawn, remaining, remaining - GeneratedTokens()});
}

void GeneratorBehaviourModule::TryGenerateEntities() {
    if (m_generationsRemaining == 0) {
        if (m_settings.warnOnMaxGenerationsExceeded) {
            foundation::LogUtils::WarningLog("Tried to generate with 0 remaining generations");
        }
        return;
    }
    const bool finishesPending =
        AreTokensPending() && m_settings.distributionMode == GeneratorDistributionMode::RandomPrioritisedFromTheTop;
    if (m_closed && !finishesPending) {
        ReleaseObjective();
        return;
    }
    if (m_generationsRemaining > 0) --m_generationsRemaining;
    if (m_stage == Stage::Delaying) {
        ++m_generationsQueued;
    } else {
        GenerateNow();
    }
}

void GeneratorBehaviourModule::GenerateNow() {
    PlaceTokens();
    if (m_stage == Stage::Waiting) CompleteGeneration();
    if (m_stage != Stage::Delaying) ReleaseObjective();
}

// Only when its tokens hold the objective themselves: it might have been reached without them.
void GeneratorBehaviourModule::ReleaseObjective() {
    if (!m_settings.addToObjectiveCompletionLockings) return;
    const std::string context = TokenContext();
    if (!context.empty()) Board().Objectives().RemoveCompletionLockingEntity(context, Entity());
}

void GeneratorBehaviourModule::PlaceTokens() {
    switch (m_settings.distributionMode) {
        case GeneratorDistributionMode::Random:
        case GeneratorDistributionMode::RandomPrioritisedFromTheTop:
            if (m_settings.generatorTargetLayer == GeneratorTargetLayer::Entity) {
                PlaceOnPieces();
            } else {
                LayTiles();
            }
            return;
        case GeneratorDistributionMode::NeighboursAndSelf: PlaceNeighboursAndSelfEntities(); return;
    }
    foundation::LogUtils::ErrorLog(fmt::format("Unhandled distribution mode: {}", static_cast<int>(m_settings.distributionMode)));
}

void GeneratorBehaviourModule::PlaceOnPieces() {
    const int quota = Quota();
    Entities targets;
    Cells extraCells;
    if (m_settings.distributionMode == GeneratorDistributionMode::Random) {
        targets = GetAllValidTargetEntitiesToReplace(quota);
    } else {
        GetAvailableTargetsPrioritisedFromTheTop(targets, extraCells);
    }
    if (static_cast<int>(targets.size()) < quota) {
        WaitForDestinations(quota);
        return;
    }
    if (m_settings.generationDelay > 0 && m_stage == Stage::Waiting) {
        m_stage = Stage::Delaying;
        m_generationDelayRemaining = m_settings.generationDelay;
        m_pendingQuantityToGenerate = 0;
        ScheduleUpdateNextFrame();
        return;
    }
    m_stage = Stage::Waiting;
    for (int i = 0; i < quota; ++i) {
        IEntity& target = *Entity().Match().Random().Take(targets);
        if (target.Target()) target.Target()->TryTargetEntity(Entity());  // nobody else should aim at it now
        m_pendingQuantityToGenerate = std::max(m_pendingQuantityToGenerate - 1, 0);
        const NumberVector2 start = SpawnPosition(i);
        CreateToken({start, target.Position().Coordinates(), start - target.Position().Centre(), AdditionalOrder(i)});
    }
    if (!extraCells.empty()) GenerateEntitiesAtLocations(std::move(extraCells));
}

void GeneratorBehaviourModule::LayTiles() {
    const int quota = Quota();
    Cells cells;
    if (m_settings.distributionMode == GeneratorDistributionMode::Random) {
        cells = GetAllValidTileGenerationLocations();
        if (quota > 0 && cells.empty()) {
            m_pendingQuantityToGenerate = quota;
            ScheduleUpdateNextFrame();
            return;
        }
    }
    GenerateEntitiesAtLocations(std::move(cells));
}

void GeneratorBehaviourModule::WaitForDestinations(int quantity) {
    m_pendingQuantityToGenerate = quantity;
    if (m_immediateFallbackSpawning && m_settings.distributionMode == GeneratorDistributionMode::Random) {
        FallBack();
    } else {
        ScheduleUpdateNextFrame();
    }
}

void GeneratorBehaviourModule::FallBack() {
    // Without another way out, a generation that has been paid for tries again until there are pieces enough.
    const bool replacesPieces = m_settings.generatorTargetLayer == GeneratorTargetLayer::Entity;
    if (m_settings.generatorFallbackType == GeneratorFallbackType::None && replacesPieces && !m_closed) GenerateNow();
    if (m_settings.generatorFallbackType == GeneratorFallbackType::AutoCollectGeneratedEntity) AutoCollect();
    if (m_settings.generatorFallbackType != GeneratorFallbackType::RegenerateHealth) return;
    TryGenerateEntities();
    const Maybe<IMatchGameSession> session = Board().Session();
    if (session && session->SecondsSinceGridActivity() >= m_settings.pendingGenerationFallbackGridInactivityDuration) {
        if (Entity().Health()) Entity().Health()->TryModifyHealth(m_settings.pendingGenerationFallbackGeneratorHealth);
        m_pendingQuantityToGenerate = 0;
    }
    ScheduleUpdateNextFrame();
}

void GeneratorBehaviourModule::AutoCollect() {
    const GridCoordinates cell = Entity().Position().Coordinates();
    for (; m_pendingQuantityToGenerate > 0; --m_pendingQuantityToGenerate) {
        const Maybe<IEntity> token = CreateToken({.start = cell, .destination = cell, .startOffset = {}, .travels = false});
        if (token) TryEndLifecycle(*token, EntityLifecycleEndFlagsEnum::Claim);
    }
}

NumberVector2 GeneratorBehaviourModule::SpawnPosition(int index) const {
    const auto& overrides = m_settings.spawnPositionOffsetOverrides;
    const NumberVector2 centre = Entity().Position().Centre();
    return static_cast<std::size_t>(index) < overrides.size() ? centre + overrides[static_cast<std::size_t>(index)] : centre;
}

int GeneratorBehaviourModule::AdditionalOrder(int index) const {
    const auto& overrides = m_settings.additionalOrderOverrides;
    return static_cast<std::size_t>(index) < overrides.size() ? overrides[static_cast<std::size_t>(index)] : 0;
}

Maybe<IEntity> GeneratorBehaviourModule::CreateToken(const Token& token) {
    const Maybe<IEntity> entity = Board().EntityFactory().TryCreateEntity(m_settings.spawnedEntityType);
    if (!entity) return {};
    Entity().ReportActivity(GridActivityLevelEnum::Positive, GridActivityFlags::None);  // the board may have been at rest
    entity->TryAssociateToGrid(Board());
    // Its flight begins before its picture is next drawn, which would show it at its destination.
    if (token.travels && entity->Lifecycle()) entity->Lifecycle()->ScheduleUpdateThisFrame();
    entity->Position().TrySetUnattachedPosition(token.start);
    if (entity->View()) entity->View()->Update();
    entity->Position().TrySetUnattachedCoordinates(token.destination);
    if (token.travels) StartTravel(*entity, token);
    if (m_settings.attachToGridMode == AttachToGridMode::OnTravelDelegateBegin) {
        entity->TryAttachToGrid(EntityAttachmentModeEnum::DontCheckCollision);
    }
    return entity;
}

const EVDAnimationSpecification& GeneratorBehaviourModule::ChooseTravelAnimation() const {
    const auto& animations = m_settings.randomisedTravelAnimations;
    return animations.empty() ? m_settings.travelAnimation : Entity().Match().Random().Choose(animations);
}

void GeneratorBehaviourModule::StartTravel(IEntity& entity, const Token& token) {
    if (!entity.Lifecycle() || !entity.Lifecycle()->Specification()) return;
    switch (m_settings.travelMode) {
        case GeneratedEntityTravelMode::Bezier: StartCurvedTravel(entity, token); break;
        case GeneratedEntityTravelMode::Linear: StartStraightTravel(entity, token); break;
    }
}

void GeneratorBehaviourModule::StartCurvedTravel(IEntity& entity, const Token& token) {
    using Travel = GeneratedEntityBezierConstantVelocityTravelSpawnLifecycleDelegate;
    IEntityLifecycleModule& lifecycle = *entity.Lifecycle();
    Travel& travel = entity.Match().New<Travel>(
        GeneratedEntityTravel{*lifecycle.Specification(), ChooseTravelAnimation(), m_settings.endTravelAnimation, token.startOffset,
                              m_settings.travelRate},
        Travel::Settings{.controlPoint1 = m_settings.spawnedEntityTravelControlPointOffset + token.startOffset,
                         .easeFunction = m_settings.useTravelEaseFunction ? &m_settings.travelEaseFunction : nullptr,
                         .initialDuration = m_settings.initialDuration,
                         .orderViewDriver = m_settings.orderViewDriver,
                         .additionalOrder = token.additionalOrder,
                         .layerViewDriver = m_settings.layerViewDriver});
    travel.OnTravelDelegateComplete.Add(this, &GeneratorBehaviourModule::OnGeneratedEntityCompletedTravel);
    lifecycle.AddLifecycleBeginFlags(EntityLifecycleBeginFlagsEnum::Spawn);
    lifecycle.TryAddBeginDelegate(travel);
    ReplacePieces(entity, m_settings.initialDuration + 1 / (m_settings.travelRate * travel.TravelDistanceReciprocal()));
    if (entity.Damage()) entity.Damage()->AddLocker(travel);
}

void GeneratorBehaviourModule::StartStraightTravel(IEntity& entity, const Token& token) {
    using Travel = GeneratedEntityLinearTravelSpawnLifecycleDelegate;
    IEntityLifecycleModule& lifecycle = *entity.Lifecycle();
    Travel& travel =
        entity.Match().New<Travel>(GeneratedEntityTravel{*lifecycle.Specification(), ChooseTravelAnimation(), m_settings.endTravelAnimation,
                                                         token.startOffset, m_settings.travelRate},
                                   true);
    travel.OnSequenceCompleteEvent.Add(this, &GeneratorBehaviourModule::CountForObjective);
    const std::string context = TokenContext();
    if (!context.empty()) Board().Objectives().AddCompletionLockingEntity(context, entity);
    lifecycle.AddLifecycleBeginFlags(EntityLifecycleBeginFlagsEnum::Spawn);
    lifecycle.TryAddBeginDelegate(travel);
    if (ReplacePieces(entity, 1 / m_settings.travelRate)) {
        CountForObjective(entity);
        travel.SetTravelProgress(0);  // also one that is there already takes its time
    }
    if (entity.Damage()) entity.Damage()->AddLocker(travel);
}

void GeneratorBehaviourModule::OnGeneratedEntityCompletedTravel(IEntity& entity) {
    entity.Lifecycle()->TryRunAnytimeDelegate(entity.Match().New<EntityGeneratedTravelEndedLifecycleDelegate>(
        entity, m_settings.postEndTravelAnimation, m_settings.attachToGridMode));
}

bool GeneratorBehaviourModule::ReplacePieces(IEntity& token, Number duration) {
    Entities pieces;
    for (IEntity* entity : Board().AssociatedEntities()) {
        if (entity != &token && entity->Layer() == token.Layer() && entity->Lifecycle() &&
            entity->Position().Coordinates() == token.Position().Coordinates()) {
            pieces.push_back(entity);
        }
    }
    bool wasOrdinaryPiece = false;
    for (IEntity* piece : pieces) {
        const bool wasFlyingIn = IsFlyingIn(*piece);
        wasOrdinaryPiece |= !wasFlyingIn;
        if (!piece->Lifecycle()->ShouldEnd()) {
            ReplaceAfter(duration, *piece);
        } else if (wasFlyingIn) {
            CountForObjective(*piece);
        }
    }
    return wasOrdinaryPiece;
}

void GeneratorBehaviourModule::CountForObjective(IEntity& entity) {
    const auto& counted = m_objectiveContributingEntities;
    if (!entity.Objective() || std::find(counted.begin(), counted.end(), &entity) != counted.end()) return;
    const std::string& context = entity.Objective()->Context();
    ObjectivesProgress& objectives = entity.Grid()->Objectives();  // the generator may have left its own
    objectives.IncreaseObjectiveTypeQuantity(context);
    objectives.RemoveCompletionLockingEntity(context, entity);
    m_objectiveContributingEntities.push_back(&entity);
}

void GeneratorBehaviourModule::CompleteGeneration() {
    switch (m_settings.completionMode) {
        case GeneratorCompletionMode::Destroy:
            if (RemainingTokens() - GeneratedTokens() < 1) m_closed = true;
            return;
        case GeneratorCompletionMode::CloseAll: {
            if (AreTokensPending()) return;
            if (GeneratedTokens() < RemainingTokens()) {
                if (Entity().Health()) Entity().Health()->ResetToMaximum();
                return;
            }
            const Entities entities(Board().AssociatedEntities().begin(), Board().AssociatedEntities().end());
            for (IEntity* entity : entities) {
                if (entity->EntityType() != Entity().EntityType()) continue;
                if (const auto generator = TryGetBehaviourModule<GeneratorBehaviourModule>(*entity)) generator->Close();
            }
            return;
        }
    }
    foundation::LogUtils::ErrorLog(fmt::format("Unhandled completion mode: {}", static_cast<int>(m_settings.completionMode)));
}

void GeneratorBehaviourModule::Close() {
    m_closed = true;
    ReleaseObjective();
    if (const Maybe<IEntityHealthModule> health = Entity().Health()) {
        health->OnHealthDepleted.Remove(this, &GeneratorBehaviourModule::OnHealthDepleted);
        if (const int remaining = GetLargestRemainingHealth(Entity()); remaining >= 1) health->TryModifyHealth(remaining);
    }
    if (Entity().Target()) Entity().Target()->DecommissionTarget();
    PlayFromStart(m_closingAnimationViewDriver);
    if (m_settings.closedAnimation.active && !m_settings.closedAnimation.animationName.empty()) {
        m_closingAnimationStarted = true;
        ScheduleUpdateNextFrame();
    }
}

void GeneratorBehaviourModule::UpdateDelay() {
    Entity().ReportActivity(GridActivityLevelEnum::Positive, GridActivityFlags::None);  // no level is lost while tokens are to come
    ScheduleUpdateNextFrame();
    m_generationDelayRemaining -= Delta();
    if (m_generationDelayRemaining > 0) return;
    m_stage = m_closed ? Stage::Waiting : Stage::Due;
    if (!m_closed) GenerateNow();
}

void GeneratorBehaviourModule::Update() {
    if (m_stage == Stage::Delaying) {
        UpdateDelay();
    } else if (m_generationsQueued > 0 && !AreTokensPending() && !m_closed) {
        --m_generationsQueued;
        GenerateNow();
    }
    if (AreTokensPending()) UpdatePendingTokens();
    if (m_closingAnimationStarted) UpdateClosingAnimation();
}

void GeneratorBehaviourModule::UpdatePendingTokens() {
    if (RemainingTokens() - GeneratedTokens() > 0) {
        FallBack();
        if (!m_closingAnimationStarted) ScheduleUpdateNextFrame();
        return;
    }
    m_pendingQuantityToGenerate = 0;
    m_stage = Stage::Waiting;
    CompleteGeneration();
}

void GeneratorBehaviourModule::UpdateClosingAnimation() {
    m_closingAnimationTimePassed += Delta();
    if (m_closingAnimationTimePassed <= m_settings.closingAnimation.animationDuration) {
        ScheduleUpdateNextFrame();
        return;
    }
    m_closingAnimationStarted = false;
    PlayFromStart(m_closedAnimationViewDriver);
}

}  // namespace match3
