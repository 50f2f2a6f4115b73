#pragma once

#include <string>
#include <vector>

#include "engine/base/random.h"
#include "match3/core/levels/level_data.h"
#include "match3/dynamics/matching/match_color.h"
#include "match3/dynamics/spawning/spawning.h"

namespace match3 {

// A type that may come next. Its chance is its share of the total weight.
struct EntityDistributionColorEntry {
    std::string entityType;  // empty where a distribution lacks the colour
    MatchColorEnum color = MatchColorEnum::Wildcard;
    Number selectionWeight = 0;
};

// Base of distributions: types with weights.
class EntityListDistributionBase {
public:
    const std::vector<EntityDistributionColorEntry>& Entries() const { return m_entries; }
    Number TotalWeight() const { return m_totalWeight; }
    std::string ToText() const;  // a line for each entry

protected:
    Number SumOfWeights() const;

    std::vector<EntityDistributionColorEntry> m_entries;
    Number m_totalWeight = 0;
};

// Gives the first colours, as many of the five as asked for, equal chances.
class EntityTestDistribution : public EntityListDistributionBase {
public:
    explicit EntityTestDistribution(int numberOfColours);
};

// A copy of a distribution whose weights can be changed for one draw. There is an entry for every colour.
class EntityModifiableColorDistribution : public EntityListDistributionBase {
public:
    explicit EntityModifiableColorDistribution(const EntityListDistributionBase& full);

    // Changes the weight of a colour; one that the distribution lacks is left alone.
    void OverrideWeight(MatchColorEnum color, Number weight);
    // Multiplies the present weight of a colour, so repeated calls multiply it further.
    void OverrideWeightWithMultiplier(MatchColorEnum color, Number multiplier);
    void ResetWeights();

private:
    std::vector<Number> m_defaultWeights;
    Number m_defaultTotalWeight = 0;
};

// Draws in proportion to the weights.
class EntityDistributionRandomSelector {
public:
    explicit EntityDistributionRandomSelector(engine::Random& random) : m_random(random) {}
    // Draws an entry; none when nothing has any weight.
    const EntityDistributionColorEntry* SelectEntry(const EntityListDistributionBase& distribution) const;

private:
    engine::Random& m_random;
};

// An adjuster may replace the piece that a dispenser has drawn.
class IEntityDistributionSelectionAdjuster {
public:
    virtual ~IEntityDistributionSelectionAdjuster() = default;
    // What is to come instead; none when the selection stands. What is found out about the piece's way goes into the metadata.
    virtual const EntityDistributionColorEntry* TryAdjust(const EntityDistributionColorEntry* selection,
                                                          const EntryDistributionSelectionContext& context,
                                                          EntitySelectionMetadata& metadata) = 0;
};

// Draws from a distribution, then lets its adjusters have their say, in the order added.
class AdjustableDistributionEntityTypeDispenser : public IEntityTypeDispenser {
public:
    AdjustableDistributionEntityTypeDispenser(const EntityListDistributionBase& distribution,
                                              const EntityDistributionRandomSelector& selector)
        : m_distribution(distribution), m_selector(selector) {}

    void AddAdjuster(IEntityDistributionSelectionAdjuster& adjuster) { m_adjusters.push_back(&adjuster); }
    std::optional<Dispensed> TryDispenseEntityType(const EntryDistributionSelectionContext& context) override;

private:
    const EntityListDistributionBase& m_distribution;
    const EntityDistributionRandomSelector& m_selector;
    std::vector<IEntityDistributionSelectionAdjuster*> m_adjusters;
};

// The colours that a level uses for one purpose.
class IDistributionSetController {
public:
    virtual ~IDistributionSetController() = default;
    virtual const match3::DistributionSet& DistributionSet() const = 0;
    // The type of a piece of one of the colours, each as likely.
    virtual const std::string& GetRandomItem() = 0;
};

class DistributionSetController : public IDistributionSetController {
public:
    // The number of colours must be from 1 to 5; any other is taken to the nearest.
    DistributionSetController(match3::DistributionSet distributionSet, engine::Random& random);

    const match3::DistributionSet& DistributionSet() const override { return m_distributionSet; }
    const std::string& GetRandomItem() override;

private:
    match3::DistributionSet m_distributionSet;
    engine::Random& m_random;
    std::vector<std::string> m_entityTypeCandidates;
};

class BasicColorEntityTypeDispenser : public IEntityTypeDispenser {
public:
    explicit BasicColorEntityTypeDispenser(IDistributionSetController& controller) : m_distributionSetController(controller) {}
    std::optional<Dispensed> TryDispenseEntityType(const EntryDistributionSelectionContext&) override {
        return Dispensed{m_distributionSetController.GetRandomItem(), {}};
    }

private:
    IDistributionSetController& m_distributionSetController;
};

}  // namespace match3
