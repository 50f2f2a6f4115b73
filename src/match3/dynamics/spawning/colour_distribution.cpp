/*
 * Chooses the entity type of the next piece, mostly by weighted chance. A distribution keeps its
 * entries together with a cached total weight; the selector draws a number up to that total and
 * walks the entries until their running sum reaches it. The dispenser then passes the drawn entry
 * through its adjusters and hands out the final type. The cached total has to follow each change
 * of a weight, since the selector takes the range of its draw from it. The controller at the end
 * ignores weights and picks from a plain list.
 */
#include "match3/dynamics/spawning/colour_distribution.h"

#include <algorithm>
#include <fmt/core.h>
#include <span>

#include "engine/base/enum_names.h"
#include "kit/foundation/log_utils.h"

namespace match3 {

namespace {

struct ColourToken {
    const char* entityType;
    MatchColorEnum color;
};

std::span<const ColourToken> FirstColours(int count) {
    static constexpr ColourToken k_colours[] = {{"TokenRed", MatchColorEnum::Red},
                                                {"TokenYellow", MatchColorEnum::Yellow},
                                                {"TokenBlue", MatchColorEnum::Blue},
                                                {"TokenGreen", MatchColorEnum::Green},
                                                {"TokenPurple", MatchColorEnum::Purple}};
    // The clamp keeps first() inside the table: 7 gives all five colours, -1 gives an empty span.
    // The table is static, so the span stays valid after the return.
    return std::span(k_colours).first(std::clamp(count, 0, 5));
}

}  // namespace

std::string EntityListDistributionBase::ToText() const {
    std::string text;
    for (const EntityDistributionColorEntry& entry : m_entries)
        text += entry.entityType.empty() ? "null\n" : fmt::format("{}: {}\n", entry.entityType, entry.selectionWeight);
    return text;
}

Number EntityListDistributionBase::SumOfWeights() const {
    Number sum = 0;
    for (const EntityDistributionColorEntry& entry : m_entries) sum += entry.selectionWeight;
    return sum;
}

EntityTestDistribution::EntityTestDistribution(int numberOfColours) {
    for (const ColourToken& token : FirstColours(numberOfColours)) m_entries.push_back({token.entityType, token.color, 1});
    m_totalWeight = SumOfWeights();
}

EntityModifiableColorDistribution::EntityModifiableColorDistribution(const EntityListDistributionBase& full) {
    // One slot for each enum value, so that a colour serves as an index. Slots that the source
    // does not fill keep an empty type and a weight of 0.
    m_entries.resize(engine::EnumValues<MatchColorEnum>().size());
    for (const EntityDistributionColorEntry& entry : full.Entries()) m_entries.at(static_cast<std::size_t>(entry.color)) = entry;
    for (const EntityDistributionColorEntry& entry : m_entries) m_defaultWeights.push_back(entry.selectionWeight);
    // Summed from the slots, not copied from the source: if two source entries share a colour, the
    // later one overwrites the earlier and only its weight counts.
    m_totalWeight = m_defaultTotalWeight = SumOfWeights();
}

void EntityModifiableColorDistribution::OverrideWeight(MatchColorEnum color, Number weight) {
    EntityDistributionColorEntry& entry = m_entries.at(static_cast<std::size_t>(color));
    // Giving weight to a slot without a type would let the selector draw an empty type.
    if (entry.entityType.empty()) return;
    // Must come before the entry is overwritten, as it needs the old weight: with a total of 5,
    // going from 1 to 3 gives 5 - (1 - 3) = 7.
    m_totalWeight -= entry.selectionWeight - weight;
    entry.selectionWeight = weight;
}

void EntityModifiableColorDistribution::OverrideWeightWithMultiplier(MatchColorEnum color, Number multiplier) {
    OverrideWeight(color, m_entries.at(static_cast<std::size_t>(color)).selectionWeight * multiplier);
}

void EntityModifiableColorDistribution::ResetWeights() {
    for (std::size_t i = 0; i < m_entries.size(); ++i) m_entries[i].selectionWeight = m_defaultWeights[i];
    m_totalWeight = m_defaultTotalWeight;
}

const EntityDistributionColorEntry* EntityDistributionRandomSelector::SelectEntry(const EntityListDistributionBase& distribution) const {
    if (distribution.TotalWeight() == 0) return nullptr;
    const Number drawn = m_random.Float(0, distribution.TotalWeight());
    Number weight = 0;
    const EntityDistributionColorEntry* fallback = nullptr;
    for (const EntityDistributionColorEntry& entry : distribution.Entries()) {
        // Without this skip, a draw of exactly 0 would pick a weightless entry at the front. With
        // weights 1, 0, 2 and a draw of 1.5, the sum goes 1, then 3, and the third entry is taken.
        if (entry.selectionWeight <= 0) continue;
        weight += entry.selectionWeight;
        fallback = &entry;
        if (weight >= drawn) return fallback;
    }
    // Reached when the cached total is larger than the sum just added up, for instance through
    // rounding. The last entry with weight is returned then, or null if there was none.
    foundation::LogUtils::WarningLog(
        fmt::format("weightAccumulator after all entries = {}, random = {}. Returning fallback", weight, drawn));
    return fallback;
}

std::optional<IEntityTypeDispenser::Dispensed> AdjustableDistributionEntityTypeDispenser::TryDispenseEntityType(
    const EntryDistributionSelectionContext& context) {
    const EntityDistributionColorEntry* selection = m_selector.SelectEntry(m_distribution);
    EntitySelectionMetadata metadata;
    // Adjusters run even when nothing was drawn, so they must accept a null selection and may
    // still supply a piece. Each sees the result of the one before.
    for (IEntityDistributionSelectionAdjuster* adjuster : m_adjusters) {
        if (const EntityDistributionColorEntry* replacement = adjuster->TryAdjust(selection, context, metadata)) selection = replacement;
    }
    if (!selection) return std::nullopt;
    return Dispensed{selection->entityType, metadata};
}

DistributionSetController::DistributionSetController(match3::DistributionSet distributionSet, engine::Random& random)
    : m_distributionSet(std::move(distributionSet)), m_random(random) {
    // At least one colour is taken so that GetRandomItem() has something to return. The count is
    // read from the member because the parameter has been moved from.
    for (const ColourToken& token : FirstColours(std::max(1, m_distributionSet.numberOfColours)))
        m_entityTypeCandidates.push_back(token.entityType);
}

const std::string& DistributionSetController::GetRandomItem() {
    return m_entityTypeCandidates.at(m_random.Int(static_cast<int>(m_entityTypeCandidates.size())));
}

}  // namespace match3
