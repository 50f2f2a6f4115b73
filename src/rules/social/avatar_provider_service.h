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
    // The same for a picture that somebody has chosen, perhaps in another game: for one that this game hasn't got there is a common one.
    static std::string ChosenPicturePath(const std::string& avatarName, const content::ContentAbstractionSystem& cas);

private:
    content::ContentAbstractionSystem& m_cas;
    std::vector<std::string> m_avatarNames;
};

}  // namespace social
