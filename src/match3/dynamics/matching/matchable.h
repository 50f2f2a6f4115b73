/*
 * Gives a piece its matching by colour. EntityMatchingModule creates one EntityColorMatchable for
 * its entity and passes set-up, time steps, updates and clean-up on to it. The matchable holds the
 * colour, the group, the group status and the matched flag, while its state machine decides when
 * to act on them: it reads these values and calls back to join a group, acknowledge a change or
 * look for pieces still on their way. What the piece has to say about being inhibited, available
 * or swapped also comes from the state machine, so both give the same answer.
 */
#pragma once

#include <span>

#include "match3/core/entities/entity.h"
#include "match3/dynamics/matching/matchable_fsm.h"
#include "match3/dynamics/matching/matching.h"

namespace match3 {

// Makes a piece match others of its colour.
class EntityColorMatchable : public engine::Living, public IEntityMatchable {
public:
    EntityColorMatchable(IEntityMatchingModule& module, const MatchableSpecification& specification);

    IEntity& Entity() const override { return m_module.Entity(); }
    Maybe<IEntityCreditTaker> DamageCreditTaker() const override { return m_creditTaker; }
    Maybe<IEntityCreditTaker> CreditTaker() const override { return m_creditTaker; }
    // Replaces an earlier taker without a check, and an empty value clears it. Both getters above
    // return this one value, so credit for damage and for the match cannot differ.
    void TrySetCreditTaker(Maybe<IEntityCreditTaker> taker) override { m_creditTaker = taker; }

    IEntityMatchingModule& Module() const override { return m_module; }
    const MatchableSpecification& Specification() const override { return m_specification; }
    MatchColorEnum MatchType() const override { return m_matchType; }
    // Changes this piece alone, not the specification it was made from. Group membership is left
    // as it is, so a piece that is recoloured within a group stays there until something else
    // removes it.
    void SetMatchType(MatchColorEnum type) override { m_matchType = type; }
    // Plain equality of colours. A wildcard gets no special treatment here: it equals another
    // wildcard and no other colour.
    bool MatchesWith(const IEntityMatchable& other) const override { return m_matchType == other.MatchType(); }

    void Init() override;
    void SetDelta(Number dt) override { m_fsm.SetDelta(dt); }
    void Update() override { m_fsm.Update(true); }

    ObservableEntityMatchGroup& MatchGroup() override { return m_matchGroup; }
    EntityMatchableMatchGroupStatusEnum MatchGroupStatus() const override { return m_matchGroupStatus; }
    bool LeadMatchableInGroup() const override;
    ObservableBool& Matched() override { return m_matched; }

    bool Inhibited() const override { return m_fsm.Inhibited(); }
    bool Available() const override { return m_fsm.Available(); }
    // Needs the status Removed, so a piece that never had a group is not adoptable. Support is not
    // asked for, unlike in Available.
    bool Adoptable() const override { return !Inhibited() && m_matchGroupStatus == EntityMatchableMatchGroupStatusEnum::Removed; }
    bool ReadyToConfirmMatch() const override { return !m_fsm.Swapping(); }
    bool ReadyToReleaseMatchGroup() const override { return m_readyToReleaseMatchGroup; }
    void SetSupportOverride(bool value) override { m_fsm.SetSupportOverride(value); }

    std::uint64_t SyncFrame() const override { return m_syncFrame; }
    void SetSyncFrame() override;
    // Works once per request: after one call returns true, the next returns false until the latch
    // is set again. The state machine reads it before it looks at the cell or the mask, so a
    // request skips those checks. Reading it elsewhere, even for a log, would swallow the request.
    bool ForceEvaluation() override { return std::exchange(m_forceEvaluationLatch, false); }
    void SetForceEvaluationLatch() override { m_forceEvaluationLatch = true; }
    bool Executive() const override { return m_executive; }
    void SetExecutive(bool executive) override { m_executive = executive; }

    void DetermineMatchGroup(bool lead) override;
    bool TryDetectIncomingMatchables(Maybe<IGridLocation> location) override;
    std::optional<FixedLongGridPatternMask> TryCreateSpeculativeMatchGroupMask(IGridLocation& location, Direction excludeDirection,
                                                                               MatchNeighbours& neighbours) override;
    void AssignMatchGroup(IEntityMatchGroup& group) override;
    void OnEjectedFromMatchGroup(IEntityMatchGroup& group) override;
    void AcknowledgeMatchGroupStatus() override;
    void OnMatched(IEntityMatchGroup& group) override;
    void PermitReleaseOfMatchGroup() override;
    void ClearEntityRelationships() override;

    std::string DebugString() const;

private:
    static constexpr int k_maxIterationsForDetectingIncomingMatchables = 2;

    enum class Arrival { None, Match, Blocked };

    // The cell with which matches go on in a direction; they never run through tunnels.
    static Maybe<IGridLocation> NeighbourThatMatches(const IGridLocation& location, Direction direction);
    void CollectFromNeighbours(const IGridLocation& location, bool orphansOnly, Direction excludeDirection, MatchNeighbours& neighbours);
    bool TryCollectFromLocation(const IGridLocation& location, bool orphansOnly, MatchNeighbours& neighbours);
    void Join(IEntityMatchGroup& group, bool lead);

    bool IsMatchArriving(const IGridLocation& location, std::span<const Direction> directions, int iteration);
    Arrival LookForArrival(const IGridLocation& source);
    void CacheValuesFromConfiguration();

    // Runs before the piece changes its coordinates, because its ties to neighbours belong to the
    // cell that it is about to leave. The new coordinates are not needed for that.
    void OnCoordinatesWillChange(GridCoordinates) { ClearEntityRelationships(); }

    IEntityMatchingModule& m_module;
    // Held by reference, so the specification must outlive the piece.
    const MatchableSpecification& m_specification;
    MatchColorEnum m_matchType;
    EntityMatchableFSM m_fsm;
    // Empty while the piece has no group. The state machine takes an empty value in its Grouped
    // state as the sign to leave that state.
    ObservableEntityMatchGroup m_matchGroup;
    // Tells more than the group pointer does: Ungrouped and Removed can both go with an empty
    // group, but only Removed makes the piece adoptable.
    EntityMatchableMatchGroupStatusEnum m_matchGroupStatus = EntityMatchableMatchGroupStatusEnum::Ungrouped;
    Maybe<IEntityCreditTaker> m_creditTaker;
    // Kept apart from the group's own matched state, since a group can match without all of its
    // members. If five pieces are grouped and the pattern takes four, the fifth keeps false here
    // and goes back to look for another group.
    ObservableBool m_matched;
    std::uint64_t m_syncFrame = 0;
    bool m_forceEvaluationLatch = false;
    bool m_executive = false;
    bool m_readyToReleaseMatchGroup = false;
    bool m_configurationValuesCached = false;
    bool m_useFix2266 = false;
};

// The side of a piece by which it matches.
class EntityMatchingModule : public IEntityMatchingModule {
public:
    // The base is built first, so the entity can already be reached through the module handed to
    // the matchable. m_color is not bound until New returns, so the matchable's constructor must
    // not call Color or Matched on the module.
    EntityMatchingModule(IEntity& entity, const MatchableSpecification& specification)
        : IEntityMatchingModule(entity), m_color(entity.Match().New<EntityColorMatchable>(*this, specification)) {}

    // Holds a value for the whole life of this module, though the interface allows for none.
    Maybe<IEntityMatchable> Color() const override { return m_color; }
    bool Matched() const override { return m_color.Matched().Value(); }

    void Initialise() override { m_color.Init(); }
    void SetDelta(Number delta) override { m_color.SetDelta(delta); }
    void Update() override { m_color.Update(); }
    void ClearEntityRelationships() override { m_color.ClearEntityRelationships(); }
    // A piece off the grid has no neighbours, so it drops its relationships just as on an explicit
    // request.
    void OnDetachedFromGrid() override { m_color.ClearEntityRelationships(); }
    std::string DebugString() const override { return IEntityMatchingModule::DebugString() + m_color.DebugString(); }

private:
    EntityColorMatchable& m_color;
};

class EntityMatchingUtils {
public:
    static constexpr int MatchColorCount = 8;

    // Picks one of the first colours after the wildcard.
    static MatchColorEnum PickRandomColor(int colorCount, engine::Random& random);
    // What makes an entity match; none for one that doesn't match by colour.
    static Maybe<IEntityMatchable> TryGetMatchableFromEntity(const IEntity& entity);
    // The unmatched pieces next to a cell or, where none lies, those expected to come to rest there.
    static std::vector<IEntityMatchable*> TryCollectActualAndPredictedColorMatchablesFromNeighbours(const IGridLocation& location,
                                                                                                    Direction excludeDirection);
    // Lets the piece's view know how many matches came before its own: "MatchChain1" to "MatchChain11".
    static void TrySendMatchChainMessageToView(IEntityMatchable& matchable);
    // Sends the message "MatchChain…" when the piece leaves together with a match that it leads. So each match is announced once,
    // whatever becomes of its pieces.
    static void AnnounceMatchLedBy(const IEntity& entity);
};

}  // namespace match3
