#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/ordered.h"

namespace match3 {

// Which special pieces a matched pattern makes, by the pattern's id and in the order of making.
class EntitySpecialSpawnData {
public:
    // Sets the specials for a pattern, unless it has some.
    bool TryAddEntitySpecialIDsForPattern(std::string_view patternID, std::vector<std::string> entitySpecialIDs) {
        return m_patternIDToEntitySpecialIDs.TryAdd(patternID, std::move(entitySpecialIDs));
    }
    // The specials for a pattern; none for one that makes nothing.
    const std::vector<std::string>* TryGetEntitySpecialIDsForPattern(std::string_view patternID) const {
        return m_patternIDToEntitySpecialIDs.Find(patternID);
    }
    const engine::OrderedMap<std::string, std::vector<std::string>>& PatternIDToEntitySpecialIDs() const {
        return m_patternIDToEntitySpecialIDs;
    }

private:
    engine::OrderedMap<std::string, std::vector<std::string>> m_patternIDToEntitySpecialIDs;
};

}  // namespace match3
