#pragma once

#include "match3/dynamics/movement/speed.h"
#include "match3/dynamics/spawning/colour_distribution.h"
#include "match3/dynamics/spawning/probability_iterator.h"

namespace match3 {

class EntitySpecification;
class IMatchGameRegulator;

// Makes a level harder or easier through its new pieces: for some of them it looks where they will come to rest, and
// avoids or favours the colours that lie there. The difficulty regulator says how often, and which.
class EDSAMatchReduction : public IEntityDistributionSelectionAdjuster {
public:
    static constexpr Number k_defaultStrength = 0.5f;
    // Switches the adjustment of new pieces on or off for all levels at once, as long as the game runs.
    static bool MasterEnable() { return s_masterEnable; }
    static void SetMasterEnable(bool enable) { s_masterEnable = enable; }

    // The prototype stands for the pieces to come; without one that falls by gravity nothing is ever adjusted. Without a
    // regulator matches are always made rarer, as often as the iterator says.
    EDSAMatchReduction(const EntityListDistributionBase& distribution, const EntityDistributionRandomSelector& selector,
                       const EntitySpecification* predictionPrototype, Maybe<IMatchGameRegulator> regulator,
                       IProbabilityIterator& probabilityIterator);

    const EntityDistributionColorEntry* TryAdjust(const EntityDistributionColorEntry* selection,
                                                  const EntryDistributionSelectionContext& context,
                                                  EntitySelectionMetadata& metadata) override;

private:
    static inline bool s_masterEnable = true;

    // Decides whether to interfere, once for each new piece.
    bool ShouldAdjustThisTime(Number strength);
    // Weighs the colours next to a cell; false when no piece lies there.
    bool WeighColoursNextTo(const IGridLocation& location, bool inverse);

    EntityModifiableColorDistribution m_colorEntries;
    const EntityDistributionRandomSelector& m_selector;
    std::optional<IEntitySpeed> m_speed;
    Maybe<IMatchGameRegulator> m_regulator;
    IProbabilityIterator& m_probabilityIterator;
};

}  // namespace match3
