/*
 * Replaces the colour drawn for a new piece according to what lies where the piece will come to
 * rest. TryAdjust asks whether to interfere at all, predicts the resting place, multiplies the
 * weights of the neighbouring colours up or down, draws again and puts the weights back. Weights
 * and speed are members reused from call to call, so each has to be reset at its proper step. A
 * null result means that there is no replacement.
 */
#include "match3/dynamics/matching/match_reduction.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "kit/foundation/log_utils.h"
#include "match3/core/entities/entity_specification.h"
#include "match3/core/grid/grid.h"
#include "match3/dynamics/matching/match_groups.h"
#include "match3/dynamics/matching/matchable.h"
#include "match3/dynamics/movement/prediction.h"
#include "match3/dynamics/spawning/regulator.h"

namespace match3 {

namespace {

// What a colour's weight is multiplied by for each neighbour of that colour. The index is the size of the neighbour's group, 3
// standing for all larger ones.
constexpr std::array<Number, 4> k_weightReductionMultipliers = {1, 0.01f, 0.0001f, 0.000001f};
constexpr std::array<Number, 4> k_weightIncreaseMultipliers = {1, 100, 10000, 1000000};

}  // namespace

// A null prototype ends in the warning branch too, since dynamic_cast of null gives null, and
// m_speed then stays empty. The selector and the iterator are kept by reference and have to
// outlive this object.
EDSAMatchReduction::EDSAMatchReduction(const EntityListDistributionBase& distribution, const EntityDistributionRandomSelector& selector,
                                       const EntitySpecification* predictionPrototype, Maybe<IMatchGameRegulator> regulator,
                                       IProbabilityIterator& probabilityIterator)
    : m_colorEntries(distribution), m_selector(selector), m_regulator(regulator), m_probabilityIterator(probabilityIterator) {
    const DynamicsSpecification* dynamics = predictionPrototype ? predictionPrototype->dynamics.get() : nullptr;
    if (const auto* gravity = dynamic_cast<const GravityDynamicsSpecification*>(dynamics)) {
        m_speed.emplace(gravity->entitySpeedSettings);
    } else {
        foundation::LogUtils::WarningLog("Couldn't get speed settings from simulation entity specification");
    }
}

// The sign of the strength only picks the direction later, so -0.3 and 0.3 both set a probability
// of 0.3. Without a regulator the iterator keeps the probability it has.
bool EDSAMatchReduction::ShouldAdjustThisTime(Number strength) {
    if (!s_masterEnable) return false;
    if (m_regulator) m_probabilityIterator.SetProbability(std::abs(strength));
    return m_probabilityIterator.GetNext();
}

const EntityDistributionColorEntry* EDSAMatchReduction::TryAdjust(const EntityDistributionColorEntry* selection,
                                                                  const EntryDistributionSelectionContext& context,
                                                                  EntitySelectionMetadata& metadata) {
    const Number strength = m_regulator ? m_regulator->Output() : 0;
    // The iterator is asked first, so that it moves on even when one of the later tests fails.
    if (!ShouldAdjustThisTime(strength) || !selection || !m_speed) return nullptr;

    m_speed->SetInitialFlowSpeed();
    m_speed->SetInitialFlowDelay();
    const Maybe<IGridLocation> entry = context.spawner ? context.spawner->PrimaryEntryLocation() : Maybe<IGridLocation>();
    const auto rest = PredictionUtils::CalculatePredictedRestingLocationForFlowingUnit(entry, *m_speed, k_allCollisionFlags,
                                                                                       context.grid.SessionTime(), {});
    if (!rest) return nullptr;
    metadata = {rest->location, rest->time};

    const bool isInverse = strength < 0;
    if (!WeighColoursNextTo(rest->location, isInverse)) return nullptr;
    const EntityDistributionColorEntry* const replacement = m_selector.SelectEntry(m_colorEntries);
    // Has to come after the draw and before the zero weight below. Otherwise the neighbours'
    // multipliers would carry over to the next piece, or the zero would be wiped out.
    m_colorEntries.ResetWeights();
    // A colour that was chosen here can't be chosen in the next draw, so that the same one never comes twice running.
    if (replacement && !isInverse) m_colorEntries.OverrideWeight(replacement->color, 0);
    return replacement;
}

bool EDSAMatchReduction::WeighColoursNextTo(const IGridLocation& location, bool inverse) {
    const auto neighbours = EntityMatchingUtils::TryCollectActualAndPredictedColorMatchablesFromNeighbours(location, Direction::Count);
    for (IEntityMatchable* neighbour : neighbours) {
        const Maybe<IEntityMatchGroup> group = neighbour->MatchGroup().Value();
        const std::size_t size = group ? group->Matchables().size() : 1;
        const auto& multipliers = inverse ? k_weightIncreaseMultipliers : k_weightReductionMultipliers;
        // A piece without a group counts as 1 and a group of five as 3, which gives 0.01 and
        // 0.000001 when matches are made rarer.
        m_colorEntries.OverrideWeightWithMultiplier(neighbour->MatchType(), multipliers[std::min<std::size_t>(size, 3)]);
    }
    return !neighbours.empty();
}

}  // namespace match3
