#pragma once

#include <string>

#include "kit/foundation/account/base_data.h"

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
    // The key under which the account notes that the end-of-content board is in play.
    static constexpr const char* k_endOfContentBoardActive = "BrdEOC";

    static std::string Key(const char* prefix, const std::string& id, bool isEndOfContent) {
        return prefix + id + (isEndOfContent ? k_endOfContentSuffix : "");
    }
    // The key for something that is noted of the board in play. The two kinds of board have keys of their own: a player who comes
    // to the end-of-content board may leave a city behind, in which he goes on later.
    static std::string InPlay(foundation::IBufferedDataProvider& account, const std::string& key) {
        return Key("", key, account.Bools().GetValueOrDefault(k_endOfContentBoardActive));
    }
};

}  // namespace account
