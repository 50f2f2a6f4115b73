/*
 * Reads match patterns from a JSON text and finds them in shapes of pieces. The provider parses
 * the text into lists ordered by cell count, and the evaluator searches these from the largest
 * that could fit down to the smallest. What it finds is gathered in an EntityMatchResult: one
 * primary pattern, and the cells of further ones in an extended mask. A result points into the
 * evaluator's config, so it must not outlive the evaluator.
 */
#include "match3/dynamics/matching/match_evaluator.h"

#include <algorithm>

#include "engine/assets/assets.h"
#include "engine/data/fields.h"
#include "kit/foundation/json_utils.h"
#include "kit/foundation/log_utils.h"
#include "match3/dynamics/matching/match_groups.h"

namespace match3 {

namespace {

using Comparison = GridPatternComparisonResultEnum;

struct SerialisedGridPatternSpecification {
    std::vector<std::string> mask;
    void Describe(engine::Fields& f) { f("Mask", mask); }
};

struct SerialisedEntityMatchSpecification {
    SerialisedGridPatternSpecification gridPattern;
    int priority = 0;
    std::string id;
    void Describe(engine::Fields& f) { f("GridPattern", gridPattern)("Priority", priority)("ID", id); }
};

struct SerialisedEntityMatchEvaluatorConfig {
    std::vector<std::vector<SerialisedEntityMatchSpecification>> matchSpecificationsByCount;
    int minimumMatchCount = 0;
    void Describe(engine::Fields& f) {
        f("MatchSpecificationsByCount", matchSpecificationsByCount)("MinimumMatchCount", minimumMatchCount);
    }
};

// Reads a row of '0' and '1' as a word, column 0 being its highest bit. The text comes with its last column first.
std::uint64_t ParseRow(std::string_view text) {
    std::uint64_t row = 0;
    // Each step moves the earlier cells one bit down, so the last character ends in bit 63. "110"
    // gives bits 62 and 61, which are columns 1 and 2, while column 0 is empty.
    for (const char cell : text) row = row >> 1 | std::uint64_t{cell == '1'} << 63;
    return row;
}

EntityMatchSpecification Convert(const SerialisedEntityMatchSpecification& from) {
    std::vector<std::uint64_t> rows;
    for (const std::string& row : from.gridPattern.mask) rows.push_back(ParseRow(row));
    EntityMatchSpecification specification{from.id, from.priority, GridPatternSpecification(FixedLongGridPatternMask(std::move(rows)))};
    if (specification.gridPattern.Count() == 0) foundation::LogUtils::ErrorLog("The match pattern \"" + from.id + "\" has no cells");
    return specification;
}

}  // namespace

const FixedLongGridPatternMask* EntityMatchResult::Mask() const {
    // The extended mask begins at the corner of the group's bounds, the pattern's own mask at the
    // primary offset. Location() makes the same choice, so the two have to change together.
    if (m_extendedMask) return &*m_extendedMask;
    return m_primarySpecification ? &m_primarySpecification->gridPattern.Mask() : nullptr;
}

const std::vector<std::string>& EntityMatchResult::Specials() const {
    // Gives callers a valid reference to an empty list when the pattern has no specials.
    static const std::vector<std::string> s_none;
    return m_specials ? *m_specials : s_none;
}

bool EntityMatchResult::TrySetPrimaryMatch(const EntityMatchSpecification& specification, GridCoordinates offset,
                                           Comparison comparisonResult) {
    // The first pattern found stays primary; later ones must not replace it, since the search goes
    // from large to small.
    if (m_primarySpecification) return false;
    m_primarySpecification = &specification;
    m_primaryOffset = offset;
    m_comparisonResult = comparisonResult;
    return true;
}

bool EntityMatchResult::TryAddSecondaryMatch(const EntityMatchSpecification& specification, GridCoordinates offset) {
    if (!m_primarySpecification) return false;
    // The extended mask is made only when a second pattern turns up. The primary pattern has to be
    // copied in first, because Mask() no longer looks at it once this mask exists.
    if (!m_extendedMask) {
        m_extendedMask.emplace(m_originalBounds);
        AddToExtendedMask(*m_primarySpecification, m_primaryOffset);
    }
    AddToExtendedMask(specification, offset);
    return true;
}

// Adds the cells of a pattern that was found within the group. The pattern's grid offset counts the empty rows and columns that
// were cut off when it was read; here it is taken out again.
void EntityMatchResult::AddToExtendedMask(const EntityMatchSpecification& specification, GridCoordinates offset) {
    const FixedLongGridPatternMask& mask = specification.gridPattern.Mask();
    // With bounds that begin at (2, 3), a match at offset (1, 0) and a grid offset of (0, 1), the
    // mask is laid at (3, 2).
    m_extendedMask->TryOverlayMask(mask, m_originalBounds.min + offset - mask.GridOffset());
}

EntityMatchResult EntityMatchEvaluator::EvaluateMatchGroup(const IEntityMatchGroup& group) const {
    return EvaluatePattern(group, group.Bounds());
}

// The largest patterns come first. An exact match ends the search.
EntityMatchResult EntityMatchEvaluator::EvaluatePattern(const IGridPatternSpecification& pattern, const GridBounds& bounds) const {
    EntityMatchResult result(bounds);
    const auto& lists = m_config.matchSpecificationsByCount;
    // With a minimum of 3 and three lists, a shape of 4 cells starts at list 1, while one of 7 is
    // capped at list 2. A shape of 2 cells gives -1, so the loop is skipped and the result has no
    // match.
    for (int i = std::min(pattern.Count() - m_config.minimumMatchCount, static_cast<int>(lists.size()) - 1); i >= 0; --i) {
        for (const EntityMatchSpecification& specification : lists[i]) {
            const auto [comparison, offset] = GridPatternUtils::SearchForPattern(pattern, specification.gridPattern);
            if (comparison == Comparison::DoesNotMatch) continue;
            const bool isExact = comparison == Comparison::Matches;
            // TrySetPrimaryMatch has to stand on the left: after a true isExact it would not be
            // called, and an exact match would be left without a primary pattern.
            if (result.TrySetPrimaryMatch(specification, offset, comparison) || isExact) {
                const auto* specials = m_specialSpawnData.TryGetEntitySpecialIDsForPattern(specification.id);
                if (specials) result.SetSpecials(*specials);
            } else {
                result.TryAddSecondaryMatch(specification, offset);
            }
            if (isExact) return result;
        }
    }
    return result;
}

JsonEntityMatchEvaluatorConfigProvider::JsonEntityMatchEvaluatorConfigProvider(const engine::Assets& resources, std::string path)
    : m_resources(resources), m_path(std::move(path)) {
    if (m_path.empty()) {
        foundation::LogUtils::ErrorLog(
            "JsonEntityMatchEvaluatorConfigProvider needs a non-null and non-empty path specified for its config file.");
    }
}

std::optional<EntityMatchEvaluatorConfig> JsonEntityMatchEvaluatorConfigProvider::Provide() const {
    std::optional<EntityMatchEvaluatorConfig> config;
    m_resources.ReadText(m_path, [&](const std::string& text) {
        // An empty text leaves the config unset, so the caller gets none, just as when the
        // callback never runs.
        if (text.empty()) return;
        EntityMatchEvaluatorConfig read = Parse(text);
        // Checked before the move, so a config without lists is never handed on.
        if (read.matchSpecificationsByCount.empty()) throw engine::DataError("MatchSpecificationsByCount", "nothing would ever match");
        config = std::move(read);
    });
    return config;
}

EntityMatchEvaluatorConfig JsonEntityMatchEvaluatorConfigProvider::Parse(std::string_view text) {
    const auto serialised = foundation::JsonUtils::Deserialise<SerialisedEntityMatchEvaluatorConfig>(text);
    EntityMatchEvaluatorConfig config{serialised.minimumMatchCount, {}};
    for (const auto& list : serialised.matchSpecificationsByCount) {
        // An empty list is kept too, because its position stands for a cell count. Dropping it
        // would shift the later patterns to the wrong count.
        auto& converted = config.matchSpecificationsByCount.emplace_back();
        for (const SerialisedEntityMatchSpecification& specification : list) converted.push_back(Convert(specification));
    }
    return config;
}

}  // namespace match3
