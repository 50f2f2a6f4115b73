#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "kit/framework/services/service.h"

namespace content {
class ContentAbstractionSystem;
}

namespace social {

// The game's own pictures that a player can choose, in the order in which they are offered.
class AvatarProviderService : public framework::IService {
public:
    explicit AvatarProviderService(content::ContentAbstractionSystem& cas) : m_cas(cas) {}

    void Init();
    const std::vector<std::string>& GetAvatarNames() const { return m_avatarNames; }
    // Where a picture lies in the content tree.
    static std::string PicturePath(std::string_view avatarName) { return "AVATARS/" + std::string(avatarName) + ".png"; }
    // The path of a picture that another player has chosen, perhaps in another game of the studio. If this game doesn't have it, it
    // is that of a common one.
    static std::string ChosenPicturePath(const std::string& avatarName, const content::ContentAbstractionSystem& cas);

private:
    content::ContentAbstractionSystem& m_cas;
    std::vector<std::string> m_avatarNames;
};

}  // namespace social
