#pragma once

#include <array>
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

class PlayerNameProviderService : public framework::IService {
public:
    static constexpr std::string_view k_playerNamesPath = "DATA/PlayerNames";

    PlayerNameProviderService(const foundation::IResourceLoader& resources, engine::Random& random);

    const std::vector<std::string>& GetNameList(int index) const { return m_words.at(static_cast<std::size_t>(index)); }
    // Places outside the lists count as their nearest end.
    std::string GetConcatenatedName(int index1, int index2) const;
    PlayerName RandomisePlayerName() const;

private:
    std::array<std::vector<std::string>, 2> m_words;
    engine::Random& m_random;
};

}  // namespace social
