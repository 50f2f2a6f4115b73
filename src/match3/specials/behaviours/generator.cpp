/*
 * Creates tokens from a generator entity when it is called, when its health changes or when its
 * health runs out, as the settings choose. TryGenerateEntities accepts and counts a generation,
 * and GenerateNow places its tokens by distribution mode and then completes it. When destinations
 * are lacking, the quantity stays pending and Update tries again or falls back frame by frame. A
 * delayed generation takes m_stage from Waiting through Delaying and Due back to Waiting, while
 * further triggers queue up. Completion can refill the generator's health, or close it together
 * with the others of its type.
 */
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
#include "match3/specials/behaviours/generator_destinations.h"
#include "match3/specials/behaviours/generator_tokens.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {

namespace {

const engine::Registered<GeneratorBehaviorExtraProxySO> s_generatorExtra;

// Activates the driver first, since Initialise leaves it inactive. A missing driver is ignored.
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

// A maxGenerations of 0 means no limit and is stored as -1, because a remaining count of 0 means
// used up. A limit of 2 counts down 2, 1, 0, while -1 is left unchanged.
GeneratorBehaviourModule::GeneratorBehaviourModule(IEntity& entity, const GeneratorBehaviorExtraProxySO& settings)
    : EntityBehaviourModule(entity),
      m_settings(settings),
      m_tokens(entity.Match().New<GeneratorTokens>(entity, settings)),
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
        // Both drivers are made in advance and stay inactive until Close or UpdateClosingAnimation
        // plays them.
        if (driver) driver->SetActive(false);
        return driver;
    };
    m_closingAnimationViewDriver = add(m_settings.closingAnimation);
    m_closedAnimationViewDriver = add(m_settings.closedAnimation);
}

void GeneratorBehaviourModule::NotifyGridPopulated() {
    if (!m_settings.addToObjectiveCompletionLockings) return;
    const std::string context = m_tokens.Context();
    // An empty context means that there is no objective to hold open.
    if (!context.empty()) Board().Objectives().AddCompletionLockingEntity(context, Entity());
}

void GeneratorBehaviourModule::OnTryGenerateEntities() {
    if (m_settings.triggerType == GeneratorTriggerType::MethodInvocation) TryGenerateEntities();
}

void GeneratorBehaviourModule::OnHealthDepleted(IEntity&) {
    // Set before generating, because WaitForDestinations reads it within the same call to fall
    // back at once instead of in a later frame.
    if (m_settings.generatorFallbackType == GeneratorFallbackType::AutoCollectGeneratedEntity) m_immediateFallbackSpawning = true;
    TryGenerateEntities();
}

void GeneratorBehaviourModule::OnHealthModified(const std::vector<IEntityHealth*>&) { TryGenerateEntities(); }

int GeneratorBehaviourModule::Quota() const {
    const int remaining = m_tokens.Remaining();
    // With 3 to spawn, 5 remaining and 4 generated, the quota is min(3, 5, 1) = 1. It can drop to
    // 0 or below, and then the loop in PlaceOnPieces doesn't run.
    return std::min({m_settings.numberToSpawn, remaining, remaining - m_tokens.Generated()});
}

void GeneratorBehaviourModule::TryGenerateEntities() {
    if (m_generationsRemaining == 0) {
        if (m_settings.warnOnMaxGenerationsExceeded) {
            foundation::LogUtils::WarningLog("Tried to generate with 0 remaining generations");
        }
        return;
    }
    // Lets a closed generator still deliver tokens that it owes in this mode.
    const bool finishesPending =
        AreTokensPending() && m_settings.distributionMode == GeneratorDistributionMode::RandomPrioritisedFromTheTop;
    if (m_closed && !finishesPending) {
        ReleaseObjective();
        return;
    }
    // A generation is counted when it is accepted, so one that is merely queued uses up the limit
    // as well. The unlimited -1 is skipped.
    if (m_generationsRemaining > 0) --m_generationsRemaining;
    if (m_stage == Stage::Delaying) {
        // A trigger during the delay doesn't restart it. Update takes the queued generations up
        // one at a time.
        ++m_generationsQueued;
    } else {
        GenerateNow();
    }
}

void GeneratorBehaviourModule::GenerateNow() {
    PlaceTokens();
    // PlaceTokens may have just begun a delay, and then nothing is complete yet. A generation that
    // is Due but still lacks targets isn't completed here either; UpdatePendingTokens does that
    // later.
    if (m_stage == Stage::Waiting) CompleteGeneration();
    // During the delay no token of this generation exists yet, so the generator itself must go on
    // holding the objective.
    if (m_stage != Stage::Delaying) ReleaseObjective();
}

// Stops holding the objective open. That is safe once the tokens do so themselves; before, other pieces might complete it.
void GeneratorBehaviourModule::ReleaseObjective() {
    if (!m_settings.addToObjectiveCompletionLockings) return;
    const std::string context = m_tokens.Context();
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
        case GeneratorDistributionMode::NeighboursAndSelf: PlaceAround(); return;
    }
    foundation::LogUtils::ErrorLog(fmt::format("Unhandled distribution mode: {}", static_cast<int>(m_settings.distributionMode)));
}

void GeneratorBehaviourModule::PlaceOnPieces() {
    const int quota = Quota();
    const GeneratorDestinations destinations(Entity(), m_settings);
    GeneratorDestinations::Entities targets;
    GeneratorDestinations::Cells extraCells;
    if (m_settings.distributionMode == GeneratorDistributionMode::Random) {
        targets = destinations.PiecesNearby(quota);
    } else {
        // This mode can return cells besides the pieces; they are filled at the end, after the
        // pieces.
        destinations.FromTheTop(targets, extraCells);
    }
    // All or nothing: with a quota of 3 and only 2 targets, no token is placed and 3 are left
    // pending.
    if (static_cast<int>(targets.size()) < quota) {
        WaitForDestinations(quota);
        return;
    }
    // The delay starts only once there are enough targets, and they are searched for again
    // afterwards because the board may have changed meanwhile. After the delay the stage is Due,
    // which passes this check; otherwise the delay would begin anew each time.
    if (m_settings.generationDelay > 0 && m_stage == Stage::Waiting) {
        m_stage = Stage::Delaying;
        m_generationDelayRemaining = m_settings.generationDelay;
        // Cleared so that Update doesn't retry these tokens while the delay runs.
        m_pendingQuantityToGenerate = 0;
        ScheduleUpdateNextFrame();
        return;
    }
    m_stage = Stage::Waiting;
    for (int i = 0; i < quota; ++i) {
        IEntity& target = *Entity().Match().Random().Take(targets);
        // from now on other bombs and generators look for another target
        if (target.Target()) target.Target()->TryTargetEntity(Entity());
        // Each placed token pays off one pending token. The lower bound matters for a first
        // attempt, when nothing was pending.
        m_pendingQuantityToGenerate = std::max(m_pendingQuantityToGenerate - 1, 0);
        const NumberVector2 start = m_tokens.SpawnPosition(i);
        // The offset leads from the target's centre back to the start: a start of (2, 5) and a
        // centre of (4, 1) give (-2, 4).
        m_tokens.Create({start, target.Position().Coordinates(), start - target.Position().Centre(), m_tokens.AdditionalOrder(i)});
    }
    if (!extraCells.empty()) PlaceInCells(std::move(extraCells));
}

void GeneratorBehaviourModule::LayTiles() {
    const int quota = Quota();
    GeneratorDestinations::Cells cells;
    if (m_settings.distributionMode == GeneratorDistributionMode::Random) {
        cells = GeneratorDestinations(Entity(), m_settings).CellsForTiles();
        // Without free cells the whole quota waits for a later Update. With a quota of 0 or less
        // there is nothing to wait for.
        if (quota > 0 && cells.empty()) {
            m_pendingQuantityToGenerate = quota;
            ScheduleUpdateNextFrame();
            return;
        }
    }
    PlaceInCells(std::move(cells));
}

void GeneratorBehaviourModule::PlaceInCells(GeneratorDestinations::Cells cells) {
    // Unlike pieces, cells may fall short: with 3 to spawn, 2 cells and 5 tokens remaining, 2 are
    // placed. The count has to be taken before the cells are moved into the draw below.
    const int count = std::min({m_settings.numberToSpawn, static_cast<int>(cells.size()), m_tokens.Remaining()});
    const GeneratorDestinations destinations(Entity(), m_settings);
    GeneratorDestinations::Draw draw = destinations.DrawFrom(std::move(cells));
    for (int i = 0; i < count; ++i) {
        const GridCoordinates cell = destinations.TakeOne(draw);
        const NumberVector2 start = m_tokens.SpawnPosition(i);
        m_tokens.Create({start, cell, start - NumberVector2(cell), m_tokens.AdditionalOrder(i)});
    }
}

void GeneratorBehaviourModule::PlaceAround() {
    // No quota applies here: one token is created for each cell that the search returns.
    for (const GridCoordinates cell : GeneratorDestinations(Entity(), m_settings).CellsAround()) {
        const NumberVector2 offset = Entity().Position().Centre() - Board().Format().GetPositionFromCoordinates(cell);
        // Rounds the offset towards zero to whole cells, so 1.5 becomes 1 and -1.5 becomes -1.
        m_tokens.Create({Entity().Position().Coordinates(), cell, NumberVector2(std::trunc(offset.x), std::trunc(offset.y))});
    }
}

void GeneratorBehaviourModule::WaitForDestinations(int quantity) {
    m_pendingQuantityToGenerate = quantity;
    // An immediate fallback needs both a depleted generator with automatic collection and the
    // Random mode. Otherwise the next Update deals with the pending tokens.
    if (m_immediateFallbackSpawning && m_settings.distributionMode == GeneratorDistributionMode::Random) {
        FallBack();
    } else {
        ScheduleUpdateNextFrame();
    }
}

void GeneratorBehaviourModule::FallBack() {
    // Without a fallback, a generation that was triggered is tried again until there are enough pieces that its tokens can replace.
    const bool replacesPieces = m_settings.generatorTargetLayer == GeneratorTargetLayer::Entity;
    // This can't come straight back here through WaitForDestinations, because the immediate
    // fallback is switched on only for AutoCollectGeneratedEntity.
    if (m_settings.generatorFallbackType == GeneratorFallbackType::None && replacesPieces && !m_closed) GenerateNow();
    if (m_settings.generatorFallbackType == GeneratorFallbackType::AutoCollectGeneratedEntity) AutoCollect();
    if (m_settings.generatorFallbackType != GeneratorFallbackType::RegenerateHealth) return;
    TryGenerateEntities();
    const Maybe<IMatchGameSession> session = Board().Session();
    // When the grid has been inactive long enough, the generator gets health back and the pending
    // tokens are dropped, so play can go on by hitting it again. Without a session this doesn't
    // happen.
    if (session && session->SecondsSinceGridActivity() >= m_settings.pendingGenerationFallbackGridInactivityDuration) {
        if (Entity().Health()) Entity().Health()->TryModifyHealth(m_settings.pendingGenerationFallbackGeneratorHealth);
        m_pendingQuantityToGenerate = 0;
    }
    ScheduleUpdateNextFrame();
}

void GeneratorBehaviourModule::AutoCollect() {
    const GridCoordinates cell = Entity().Position().Coordinates();
    // The count drops even if no token could be created, so the loop ends in any case and leaves
    // nothing pending.
    for (; m_pendingQuantityToGenerate > 0; --m_pendingQuantityToGenerate) {
        // The token starts and ends on the generator's own cell without travelling, and is claimed
        // right away.
        const Maybe<IEntity> token = m_tokens.Create({.start = cell, .destination = cell, .startOffset = {}, .travels = false});
        if (token) TryEndLifecycle(*token, EntityLifecycleEndFlagsEnum::Claim);
    }
}

void GeneratorBehaviourModule::CompleteGeneration() {
    switch (m_settings.completionMode) {
        case GeneratorCompletionMode::Destroy:
            // Closes once nothing is left to make: 4 remaining and 4 generated give 0. Later
            // triggers then stop at the check for m_closed in TryGenerateEntities.
            if (m_tokens.Remaining() - m_tokens.Generated() < 1) m_closed = true;
            return;
        case GeneratorCompletionMode::CloseAll: {
            // Completion is put off while tokens are pending; UpdatePendingTokens calls this again
            // after it has cleared them.
            if (AreTokensPending()) return;
            if (m_tokens.Generated() < m_tokens.Remaining()) {
                // More tokens are still needed, so the health is refilled and the generator can be
                // used again.
                if (Entity().Health()) Entity().Health()->ResetToMaximum();
                return;
            }
            // Works on a copy, because closing generators changes their health and targets, and a
            // change to the board's own list would upset the loop.
            const GeneratorDestinations::Entities entities(Board().AssociatedEntities().begin(), Board().AssociatedEntities().end());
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
    // Set first, so that a trigger raised by the steps below meets a closed generator.
    m_closed = true;
    ReleaseObjective();
    if (const Maybe<IEntityHealthModule> health = Entity().Health()) {
        // Unsubscribed before the health is changed, so that closing doesn't lead back into
        // OnHealthDepleted.
        health->OnHealthDepleted.Remove(this, &GeneratorBehaviourModule::OnHealthDepleted);
        if (const int remaining = GetLargestRemainingHealth(Entity()); remaining >= 1) health->TryModifyHealth(remaining);
    }
    if (Entity().Target()) Entity().Target()->DecommissionTarget();
    PlayFromStart(m_closingAnimationViewDriver);
    // The timer is needed only when a closed animation has to follow. Otherwise the closing
    // animation is the last one played.
    if (m_settings.closedAnimation.active && !m_settings.closedAnimation.animationName.empty()) {
        m_closingAnimationStarted = true;
        ScheduleUpdateNextFrame();
    }
}

void GeneratorBehaviourModule::UpdateDelay() {
    // keeps the board busy: no level is lost while tokens are to come
    Entity().ReportActivity(GridActivityLevelEnum::Positive, GridActivityFlags::None);
    // Scheduled before the early return, so there is also an update after the delay ends, in which
    // queued generations can be taken up.
    ScheduleUpdateNextFrame();
    m_generationDelayRemaining -= Delta();
    // A delay of 0.5 seconds at 0.2 seconds a frame leaves 0.3, then 0.1, then -0.1, so the tokens
    // are placed in the third frame.
    if (m_generationDelayRemaining > 0) return;
    // A generator that was closed during the delay drops this generation. Otherwise Due tells
    // PlaceOnPieces that the delay is over.
    m_stage = m_closed ? Stage::Waiting : Stage::Due;
    if (!m_closed) GenerateNow();
}

void GeneratorBehaviourModule::Update() {
    if (m_stage == Stage::Delaying) {
        // Queued generations wait until the delay is over and earlier tokens have been placed, and
        // a closed generator leaves them unused.
        UpdateDelay();
    } else if (m_generationsQueued > 0 && !AreTokensPending() && !m_closed) {
        --m_generationsQueued;
        GenerateNow();
    }
    // Asked again here, since the generation above may have left tokens pending or paid them off.
    if (AreTokensPending()) UpdatePendingTokens();
    if (m_closingAnimationStarted) UpdateClosingAnimation();
}

void GeneratorBehaviourModule::UpdatePendingTokens() {
    if (m_tokens.Remaining() - m_tokens.Generated() > 0) {
        FallBack();
        // During the closing animation, UpdateClosingAnimation does the scheduling.
        if (!m_closingAnimationStarted) ScheduleUpdateNextFrame();
        return;
    }
    // Cleared before completing, because CloseAll does nothing while tokens are pending.
    m_pendingQuantityToGenerate = 0;
    m_stage = Stage::Waiting;
    CompleteGeneration();
}

void GeneratorBehaviourModule::UpdateClosingAnimation() {
    m_closingAnimationTimePassed += Delta();
    // The closing animation's length decides when the closed one starts. At exactly that time it
    // still waits one more frame.
    if (m_closingAnimationTimePassed <= m_settings.closingAnimation.animationDuration) {
        ScheduleUpdateNextFrame();
        return;
    }
    m_closingAnimationStarted = false;
    PlayFromStart(m_closedAnimationViewDriver);
}

}  // namespace match3
