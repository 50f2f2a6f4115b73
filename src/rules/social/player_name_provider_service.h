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

// Who plays, when no name was given: a word of one list and one of another. Only their places are kept.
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

    // Empty for any index but 0 and 1.
    const std::vector<std::string>& GetNameList(int index) const;
    // Places outside the lists count as their nearest end.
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
