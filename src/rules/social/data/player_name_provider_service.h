#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "kit/framework/services/service.h"

namespace engine {
class Random;
}

namespace foundation {
class IResourceLoader;
}

namespace social {

// The name of a player who gave none: a word of one list and one of another. Only their places in the lists are kept.
struct PlayerName {
    std::string Name;
    int Index1 = 0;
    int Index2 = 0;
};

// The two lists of words, which are read when they are first needed.
class PlayerNameProviderService : public framework::IService {
public:
    static constexpr std::string_view k_playerNamesPath = "DATA/PlayerNames";
    static constexpr int k_numberOfLists = 2;

    PlayerNameProviderService(const foundation::IResourceLoader& texts, engine::Random& random) : m_texts(texts), m_random(random) {}

    // One of the two lists; empty for any index but 0 and 1.
    const std::vector<std::string>& GetNameList(int index) const;
    // The name at these places. Those outside the lists count as their nearest end.
    std::string GetConcatenatedName(int index1, int index2) const;
    PlayerName RandomisePlayerName() const;

private:
    bool IsInitialised() const { return !m_nameLists.empty(); }
    void Init() const;

    const foundation::IResourceLoader& m_texts;
    engine::Random& m_random;
    mutable std::vector<std::vector<std::string>> m_nameLists;
};

}  // namespace social
