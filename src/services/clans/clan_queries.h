#pragma once

#include <optional>
#include <string>

#include "engine/base/ordered.h"

namespace clans {

using ClanQuery = engine::OrderedMap<std::string, std::string>;

// Narrows a search for clans. What is empty or absent narrows nothing.
struct ClansSearchParameters {
    std::string Language, Locale;
    std::optional<int> MinMembers, MaxMembers;
    std::string Name;
    std::optional<bool> RequiresApproval, Active;
    std::optional<int> BatchSize = 25;
    std::optional<int> PlayerLevel;

    std::string BuildQueryString() const;
};

// What the backend is told of the player for whom it recommends clans.
class RecommendedClansQueryBuilder {
public:
    RecommendedClansQueryBuilder& WithLanguage(std::string value) { return Set(m_language, std::move(value)); }
    RecommendedClansQueryBuilder& WithLocale(std::string value) { return Set(m_locale, std::move(value)); }
    RecommendedClansQueryBuilder& WithPlayerLevel(unsigned value) { return Set(m_playerLevel, std::to_string(value)); }
    RecommendedClansQueryBuilder& WithSize(unsigned value) { return Set(m_size, std::to_string(value)); }

    ClanQuery Build() const;

private:
    RecommendedClansQueryBuilder& Set(std::string& member, std::string value) {
        member = std::move(value);
        return *this;
    }

    std::string m_language, m_locale, m_playerLevel, m_size;
};

// The query's text, without the "?".
std::string QueryString(const ClanQuery& query);

}  // namespace clans
