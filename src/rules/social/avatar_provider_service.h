#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "kit/framework/services/service.h"

namespace content {
class ContentAbstractionSystem;
}

namespace social {

struct BrisaProfile;

// The game's own pictures that a player can choose, in the order in which they are offered.
class AvatarProviderService : public framework::IService {
public:
    explicit AvatarProviderService(content::ContentAbstractionSystem& cas) : m_cas(cas) {}

    void Init();
    const std::vector<std::string>& GetAvatarNames() const { return m_avatarNames; }
    // Where a picture lies in the content tree.
    static std::string PicturePath(std::string_view avatarName) { return "AVATARS/" + std::string(avatarName) + ".png"; }
    // Where another player's picture lies. His game may name any; for one that this game hasn't got there is a common one.
    static std::string PicturePathOf(const BrisaProfile& other, const content::ContentAbstractionSystem& cas);

private:
    content::ContentAbstractionSystem& m_cas;
    std::vector<std::string> m_avatarNames;
};

}  // namespace social
