#pragma once

#include <compare>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/data_type.h"
#include "services/backend/core/contracts.h"

namespace dlc {

// Two to four numbers with dots between them. A missing number ranks below any that is there: 1.2 comes before 1.2.0.
struct Version {
    std::vector<int> parts;

    static std::optional<Version> Parse(std::string_view text);
    std::string ToString() const;

    auto operator<=>(const Version&) const = default;
};

enum class ComparisonOperator { Any, EqualTo, NotEqualTo, GreaterThan, SmallerThan, GreaterThanOrEqualTo, SmallerThanOrEqualTo };

struct VersionCompareCondition {
    ComparisonOperator comparisonOperator = ComparisonOperator::Any;
    std::optional<Version> targetVersion;

    bool HoldsFor(const std::optional<Version>& client) const;
    void Describe(engine::Fields& f);
};

// Whom a remote setting is meant for. An empty list means everybody.
struct SegmentationContentModel {
    VersionCompareCondition clientVersion;
    std::vector<std::string> userIds;
    std::vector<backend::VendorType> vendorIds;

    bool MatchSegmentationConditions(const std::string& playerId, const backend::IGMConfigProvider& config) const;
    void Describe(engine::Fields& f);
};

}  // namespace dlc

template <>
struct engine::DataForm<dlc::Version> {
    static void Read(dlc::Version& target, const Value& from, DataReader& reader);
    static Value Write(const dlc::Version& source, FieldStyle) { return source.ToString(); }
};
