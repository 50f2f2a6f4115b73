/*
 * Decides whether a remote setting is meant for this player and client. Versions are parsed into
 * lists of numbers and compared part by part; a condition applies its operator to the client's
 * version, and the segmentation joins that with the lists of users and vendors. Versions in the
 * data go through the same Parse as the client's own, so both follow the same rules.
 */
#include "services/dlc/content_engine/segmentation.h"

#include <fmt/ranges.h>

#include "engine/base/text.h"
#include "engine/data/fields.h"

namespace dlc {

// Turns "1.10.3" into the parts 1, 10 and 3. Since the parts are numbers, 1.10 ranks above 1.9,
// which it wouldn't as text. A part that is negative or no number spoils the whole version.
std::optional<Version> Version::Parse(std::string_view text) {
    Version version;
    for (const std::string& part : engine::Split(text, '.')) {
        const auto number = engine::ParseInt(part);
        if (!number || *number < 0) return std::nullopt;
        version.parts.push_back(*number);
    }
    // "7" has too few parts and "1.2.3.4.5" too many; neither is a version.
    if (version.parts.size() < 2 || version.parts.size() > 4) return std::nullopt;
    return version;
}

std::string Version::ToString() const { return fmt::format("{}", fmt::join(parts, ".")); }

bool VersionCompareCondition::HoldsFor(const std::optional<Version>& client) const {
    if (comparisonOperator == ComparisonOperator::Any) return true;
    // Without a version on either side no comparison holds, not even NotEqualTo. Only Any, handled
    // above, needs neither.
    if (!client || !targetVersion) return false;
    switch (comparisonOperator) {
        // The number of parts counts too: a target of 1.2 doesn't equal a client of 1.2.0.
        case ComparisonOperator::EqualTo: return *client == *targetVersion;
        case ComparisonOperator::NotEqualTo: return *client != *targetVersion;
        case ComparisonOperator::GreaterThan: return *client > *targetVersion;
        case ComparisonOperator::SmallerThan: return *client < *targetVersion;
        case ComparisonOperator::GreaterThanOrEqualTo: return *client >= *targetVersion;
        case ComparisonOperator::SmallerThanOrEqualTo: return *client <= *targetVersion;
        default: return true;
    }
}

void VersionCompareCondition::Describe(engine::Fields& f) {
    // The target may be missing, as Any makes no use of it.
    f("comparison-operator", comparisonOperator, engine::FieldStyle::Required)("target-version", targetVersion);
}

bool SegmentationContentModel::MatchSegmentationConditions(const std::string& playerId, const backend::IGMConfigProvider& config) const {
    // An empty list admits everybody; otherwise one match is enough. All three conditions must
    // hold together, so a listed user with the wrong vendor is still left out.
    const auto admits = [](const auto& list, const auto& own) { return list.empty() || std::ranges::count(list, own) > 0; };
    return clientVersion.HoldsFor(Version::Parse(config.ClientVersion())) && admits(userIds, playerId) &&
           admits(vendorIds, config.Vendor());
}

void SegmentationContentModel::Describe(engine::Fields& f) {
    f("client-version", clientVersion)("user-ids", userIds)("vendor-ids", vendorIds);
}

}  // namespace dlc

void engine::DataForm<dlc::Version>::Read(dlc::Version& target, const Value& from, DataReader& reader) {
    const auto version = dlc::Version::Parse(from.AsText());
    if (!version) reader.Fail("\"" + from.AsText() + "\" is no version");
    target = *version;
}
