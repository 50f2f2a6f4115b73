#include "game/social/player_name_provider_service.h"

#include "engine/base/random.h"
#include "engine/data/fields.h"
#include "kit/foundation/files/resource_loader.h"
#include "kit/foundation/log_utils.h"

namespace social {

namespace {

std::string WordAt(const std::vector<std::string>& words, int index) {
    if (words.empty()) return {};
    const int place = std::clamp(index, 0, static_cast<int>(words.size()) - 1);
    if (place != index) foundation::LogUtils::WarningLog("There is no name number " + std::to_string(index));
    return words[static_cast<std::size_t>(place)];
}

}  // namespace

PlayerNameProviderService::PlayerNameProviderService(const foundation::IResourceLoader& resources, engine::Random& random)
    : m_random(random) {
    const auto text = resources.LoadText(k_playerNamesPath);
    if (!text || text->empty()) return;
    const auto lists = foundation::Json::Deserialize<std::vector<std::vector<std::string>>>(*text);
    std::copy_n(lists.begin(), std::min(lists.size(), m_words.size()), m_words.begin());
}

std::string PlayerNameProviderService::GetConcatenatedName(int index1, int index2) const {
    return WordAt(m_words[0], index1) + WordAt(m_words[1], index2);
}

PlayerName PlayerNameProviderService::RandomisePlayerName() const {
    const int index1 = m_random.Int(static_cast<int>(m_words[0].size()));
    const int index2 = m_random.Int(static_cast<int>(m_words[1].size()));
    return {GetConcatenatedName(index1, index2), index1, index2};
}

}  // namespace social
