/*
 * Turns the filters for clan searches and recommendations into query text. Both builders pass
 * their key and value pairs through WithoutEmpty, which drops what was not given. QueryString then
 * copies the resulting map into the backend's collection, which writes the text.
 */
#include "services/clans/clan_queries.h"

#include "services/backend/core/url_encoder.h"

namespace clans {

namespace {

// Empty text means "not given", so NumberText and FlagText return "" for an absent value. A zero
// is kept: MinMembers = 0 becomes "0" and is sent.
ClanQuery WithoutEmpty(std::initializer_list<std::pair<const char*, std::string>> pairs) {
    ClanQuery query;
    for (const auto& [key, value] : pairs) {
        if (!value.empty()) query.Set(key, value);
    }
    return query;
}

std::string NumberText(std::optional<int> number) { return number ? std::to_string(*number) : ""; }

// False is still a filter and must not become empty. Active = false gives active=0, while
// RequiresApproval = false gives requires_approval=false, as the two keys use different spellings.
std::string FlagText(std::optional<bool> flag, const char* yes, const char* no) { return !flag ? "" : *flag ? yes : no; }

}  // namespace

std::string ClansSearchParameters::BuildQueryString() const {
    return QueryString(WithoutEmpty({{"locale", Locale},
                                     {"language", Language},
                                     {"active", FlagText(Active, "1", "0")},
                                     {"min_members", NumberText(MinMembers)},
                                     {"max_members", NumberText(MaxMembers)},
                                     {"name", Name},
                                     {"size", NumberText(BatchSize)},
                                     {"requires_approval", FlagText(RequiresApproval, "true", "false")},
                                     {"player_level", NumberText(PlayerLevel)}}));
}

ClanQuery RecommendedClansQueryBuilder::Build() const {
    return WithoutEmpty({{"language", m_language}, {"locale", m_locale}, {"player_level", m_playerLevel}, {"size", m_size}});
}

std::string QueryString(const ClanQuery& query) {
    backend::HttpQueryStringCollection collection;
    for (const auto& [key, value] : query) collection.Set(key, value);
    return collection.ToString();
}

}  // namespace clans
