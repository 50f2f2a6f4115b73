/*
 * Makes the tokens of a generator and keeps their objective's count in step. Create puts a token
 * on the grid's books, places it and starts a curved or straight flight; starting the flight also
 * makes the pieces in the destination cell end when the token is due. A straight flight holds the
 * objective open until the token is counted, on arrival or at once if it replaces an ordinary
 * piece. The list of counted tokens makes sure that none of them is counted twice.
 */
#include "match3/specials/behaviours/generator_tokens.h"

#include "match3/core/entities/entity_factory.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/grid/grid.h"
#include "match3/core/objectives/objectives_progress.h"
#include "match3/dynamics/damage/damage_module.h"
#include "match3/dynamics/lifecycle/destruction.h"
#include "match3/dynamics/lifecycle/lifecycle.h"
#include "match3/dynamics/movement/entity_dynamics_modules.h"
#include "match3/dynamics/spawning/spawn_travel.h"
#include "match3/specials/behaviours/generator.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {

namespace {

// Needs a token with a lifecycle; ReplacePieces has checked that before it asks.
bool IsFlyingIn(const IEntity& token) {
    const auto& beginning = token.Lifecycle()->LifecycleBeginDelegates();
    return std::any_of(beginning.begin(), beginning.end(), [](const IEntityLifecycleDelegate* delegate) {
        return dynamic_cast<const GeneratedEntityLinearTravelSpawnLifecycleDelegate*>(delegate) != nullptr;
    });
}

// Whether the entity only flies over the board and keeps no cell from a token: beams pass through all cells, and bombs and boosts
// on their way never come onto the board.
bool IsFlyingOver(const IEntity& entity) {
    const bool isBeam = dynamic_cast<const EntityLinearDynamicsModule*>(entity.Dynamics().Get());
    // An unattached entity that still has begin delegates is on its way into a cell, so it doesn't
    // count as flying over and can be replaced.
    return isBeam || (!entity.AttachedToGrid() && entity.Lifecycle()->LifecycleBeginDelegates().empty());
}

// Ends the piece's lifecycle with a delegate that lasts for the given duration, the time the token
// needs to arrive. The delegate, the flag and the ban on removal damage must be in place before
// TryEndLifecycle, as they determine how the piece ends. The same delegate locks damage, so that a
// hit in the meantime doesn't interfere.
void ReplaceAfter(Number duration, IEntity& piece) {
    IEntityLifecycleModule& lifecycle = *piece.Lifecycle();
    auto& replacement = piece.Match().New<EntityDelayedReplaceLifecycleEndDelegate>(duration);
    if (piece.Damage()) piece.Damage()->AddLocker(replacement);
    // the old piece stays in the cell until the token takes it, even if there is room to fall
    piece.FlowLock().TryLock(replacement);
    lifecycle.TryAddEndDelegate(replacement);
    lifecycle.AddLifecycleEndFlags(EntityLifecycleEndFlagsEnum::Destroy);
    lifecycle.SetCausesDamageOnRemoval(false);
    lifecycle.TryEndLifecycle();
}

}  // namespace

IGrid& GeneratorTokens::Board() const { return *m_generator.Grid(); }

// The token's own objective goes first. Without one, the first objective that lists this generator
// as a spawner is used, and an unknown token type has no context at all.
std::string GeneratorTokens::Context() const {
    const EntitySpecification* const token = Board().EntityFactory().TryGetEntitySpecification(m_settings.spawnedEntityType);
    if (!token) return {};
    if (token->objective) return token->objective->context;
    const auto objectives = Board().Objectives().GetObjectivesForSpawnerEntity(m_generator);
    return objectives.empty() ? std::string() : objectives.front()->Data().Context();
}

int GeneratorTokens::Remaining() const { return Board().Objectives().GetRemainingQuantityForObjectiveType(Context()); }

// Looks at the entity type alone, so tokens that other generators made count as well. A token that
// is ending still counts if it is being claimed, since it is on its way to the counter; one that
// ends in another way doesn't.
int GeneratorTokens::Generated() const {
    const auto counts = [this](const IEntity* entity) {
        if (entity->EntityType() != m_settings.spawnedEntityType || !entity->Lifecycle()) return false;
        const IEntityLifecycleModule& lifecycle = *entity->Lifecycle();
        return HasAny(lifecycle.LifecycleEndFlags(), EntityLifecycleEndFlagsEnum::Claim) || !lifecycle.ShouldEnd();
    };
    const auto& entities = Board().AssociatedEntities();
    return static_cast<int>(std::count_if(entities.begin(), entities.end(), counts));
}

// Tokens beyond the end of the list start from the centre: with two overrides, index 2 has no
// offset.
NumberVector2 GeneratorTokens::SpawnPosition(int index) const {
    const auto& overrides = m_settings.spawnPositionOffsetOverrides;
    const NumberVector2 centre = m_generator.Position().Centre();
    return static_cast<std::size_t>(index) < overrides.size() ? centre + overrides[static_cast<std::size_t>(index)] : centre;
}

int GeneratorTokens::AdditionalOrder(int index) const {
    const auto& overrides = m_settings.additionalOrderOverrides;
    return static_cast<std::size_t>(index) < overrides.size() ? overrides[static_cast<std::size_t>(index)] : 0;
}

// Gives nothing when the factory can't make the entity, so callers have to check. The token is
// placed before its travel starts because ReplacePieces finds the pieces to remove by the token's
// coordinates. A token that doesn't travel replaces nothing here.
Maybe<IEntity> GeneratorTokens::Create(const Token& token) {
    const Maybe<IEntity> entity = Board().EntityFactory().TryCreateEntity(m_settings.spawnedEntityType);
    if (!entity) return {};
    // the board may have been at rest, and counts as busy now
    m_generator.ReportActivity(GridActivityLevelEnum::Positive, GridActivityFlags::None);
    entity->TryAssociateToGrid(Board());
    PlaceForTravel(*entity, token.start, token.destination);
    if (token.travels) StartTravel(*entity, token);
    if (m_settings.attachToGridMode == AttachToGridMode::OnTravelDelegateBegin) {
        // The old piece may still be in the cell at this point, so a collision check would get in
        // the way.
        entity->TryAttachToGrid(EntityAttachmentModeEnum::DontCheckCollision);
    }
    return entity;
}

const EVDAnimationSpecification& GeneratorTokens::ChooseTravelAnimation() const {
    const auto& animations = m_settings.randomisedTravelAnimations;
    return animations.empty() ? m_settings.travelAnimation : m_generator.Match().Random().Choose(animations);
}

void GeneratorTokens::StartTravel(IEntity& entity, const Token& token) {
    // Both flights read the lifecycle's specification. A token without one stays where it was
    // placed, and no piece makes way for it.
    if (!entity.Lifecycle() || !entity.Lifecycle()->Specification()) return;
    switch (m_settings.travelMode) {
        case GeneratedEntityTravelMode::Bezier: StartCurvedTravel(entity, token); break;
        case GeneratedEntityTravelMode::Linear: StartStraightTravel(entity, token); break;
    }
}

void GeneratorTokens::StartCurvedTravel(IEntity& entity, const Token& token) {
    using Travel = GeneratedEntityBezierConstantVelocityTravelSpawnLifecycleDelegate;
    IEntityLifecycleModule& lifecycle = *entity.Lifecycle();
    // The start offset is added to the control point too, so the curve shifts along with the
    // token's starting point.
    Travel& travel = entity.Match().New<Travel>(
        GeneratedEntityTravel{*lifecycle.Specification(), ChooseTravelAnimation(), m_settings.endTravelAnimation, token.startOffset,
                              m_settings.travelRate},
        Travel::Settings{.controlPoint1 = m_settings.spawnedEntityTravelControlPointOffset + token.startOffset,
                         .easeFunction = m_settings.useTravelEaseFunction ? &m_settings.travelEaseFunction : nullptr,
                         .initialDuration = m_settings.initialDuration,
                         .orderViewDriver = m_settings.orderViewDriver,
                         .additionalOrder = token.additionalOrder,
                         .layerViewDriver = m_settings.layerViewDriver});
    travel.OnTravelDelegateComplete.Add(this, &GeneratorTokens::OnTravelCompleted);
    lifecycle.AddLifecycleBeginFlags(EntityLifecycleBeginFlagsEnum::Spawn);
    lifecycle.TryAddBeginDelegate(travel);
    // The pieces have to last through the initial wait and the flight, which takes the distance
    // divided by the rate. For 6 cells at a rate of 4 and a wait of 0.5, that is 0.5 + 1 / (4 *
    // 1/6) = 2 seconds. The rate must not be zero.
    ReplacePieces(entity, m_settings.initialDuration + 1 / (m_settings.travelRate * travel.TravelDistanceReciprocal()));
    if (entity.Damage()) entity.Damage()->AddLocker(travel);
}

void GeneratorTokens::StartStraightTravel(IEntity& entity, const Token& token) {
    using Travel = GeneratedEntityLinearTravelSpawnLifecycleDelegate;
    IEntityLifecycleModule& lifecycle = *entity.Lifecycle();
    Travel& travel =
        entity.Match().New<Travel>(GeneratedEntityTravel{*lifecycle.Specification(), ChooseTravelAnimation(), m_settings.endTravelAnimation,
                                                         token.startOffset, m_settings.travelRate},
                                   true);
    // Arrival is when the token normally counts for its objective. If it was counted at the start
    // already, this second call does nothing.
    travel.OnSequenceCompleteEvent.Add(this, &GeneratorTokens::CountForObjective);
    const std::string context = Context();
    // Keeps the objective from completing while the token is in the air; CountForObjective takes
    // the lock away again.
    if (!context.empty()) Board().Objectives().AddCompletionLockingEntity(context, entity);
    lifecycle.AddLifecycleBeginFlags(EntityLifecycleBeginFlagsEnum::Spawn);
    lifecycle.TryAddBeginDelegate(travel);
    // The rate is progress a second here, so the distance plays no part: a rate of 2 gives 0.5
    // seconds for near and far cells alike. Where an ordinary piece gives way, the token counts at
    // once instead of on arrival.
    if (ReplacePieces(entity, 1 / m_settings.travelRate)) {
        CountForObjective(entity);
        travel.SetTravelProgress(0);  // a token that is made in its own cell takes as long as one that flies there
    }
    if (entity.Damage()) entity.Damage()->AddLocker(travel);
}

void GeneratorTokens::OnTravelCompleted(IEntity& entity) {
    // The attachment mode goes along to the delegate, as Create attaches a token itself in one of
    // the modes only.
    entity.Lifecycle()->TryRunAnytimeDelegate(entity.Match().New<EntityGeneratedTravelEndedLifecycleDelegate>(
        entity, m_settings.postEndTravelAnimation, m_settings.attachToGridMode));
}

// Pieces are those on the token's layer in the token's cell. They are collected first, so that
// ending their lifecycles can't disturb the loop over the board's entities. The result is false
// for an empty cell and for one that only other incoming tokens are heading for.
bool GeneratorTokens::ReplacePieces(IEntity& token, Number duration) {
    std::vector<IEntity*> pieces;
    for (IEntity* entity : Board().AssociatedEntities()) {
        if (entity != &token && entity->Layer() == token.Layer() && entity->Lifecycle() &&
            entity->Position().Coordinates() == token.Position().Coordinates() && !IsFlyingOver(*entity)) {
            pieces.push_back(entity);
        }
    }
    bool wasOrdinaryPiece = false;
    for (IEntity* piece : pieces) {
        // a token that is still flying in is counted on its arrival, by the generator that made it
        wasOrdinaryPiece |= !IsFlyingIn(*piece);
        // A piece that is ending already is left to finish in its own way, but it has still
        // counted for the result above.
        if (!piece->Lifecycle()->ShouldEnd()) ReplaceAfter(duration, *piece);
    }
    return wasOrdinaryPiece;
}

// Can be called more than once for a token; later calls find it in the list and return. The list
// serves to recognise tokens by address, and its pointers aren't followed.
void GeneratorTokens::CountForObjective(IEntity& entity) {
    const auto& counted = m_objectiveContributingEntities;
    if (!entity.Objective() || std::find(counted.begin(), counted.end(), &entity) != counted.end()) return;
    const std::string& context = entity.Objective()->Context();
    // uses the token's grid, as the generator may have left the board
    ObjectivesProgress& objectives = entity.Grid()->Objectives();
    // The quantity goes up before the lock goes away. The other way round, the objective would for
    // a moment be unlocked without this token in its count.
    objectives.IncreaseObjectiveTypeQuantity(context);
    objectives.RemoveCompletionLockingEntity(context, entity);
    m_objectiveContributingEntities.push_back(&entity);
}

}  // namespace match3
