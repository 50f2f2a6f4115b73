#pragma once

#include <string>

namespace account {

// The keys under which the account keeps how far a board has come. The end-of-content board has keys of its own, so that it can name its
// groups as the others do.
struct BoardKeys {
    // The beginnings of keys, before a board's id.
    static constexpr const char* k_tokenPositionPrefix = "PlayerTokenPos_";
    static constexpr const char* k_boardLevelPrefix = "PG_All";
    static constexpr const char* k_duplicateCountPrefix = "PG_All_Duplicates";
    // The beginnings of keys, before a group's abbreviation or a property's key; see Key.
    static constexpr const char* k_groupLevelPrefix = "PGLVL_";
    static constexpr const char* k_groupTagPrefix = "PG_";
    static constexpr const char* k_propertyLevelPrefix = "PLVL_";
    static constexpr const char* k_propertyTagPrefix = "P_";
    static constexpr const char* k_endOfContentSuffix = "_EOC";

    static std::string Key(const char* prefix, const std::string& id, bool isEndOfContent) {
        return prefix + id + (isEndOfContent ? k_endOfContentSuffix : "");
    }
};

}  // namespace account
