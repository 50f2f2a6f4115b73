#include "game/presentation/profile/profile_image_views.h"

#include <fmt/core.h>

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "engine/draw/pictures/sprite.h"
#include "rules/account/game_account.h"
#include "rules/social/avatar_provider_service.h"
#include "rules/social/brisa_profile.h"
#include "rules/social/image_downloader.h"

namespace presentation {

using account::GameAccountPlayerProfile;
using social::ProfileAvatarUtils;

namespace {

const engine::Registered<ProfileImageViewMono> s_profileImageView;

}  // namespace

void ProfileImageViewMono::Describe(engine::Fields& f) { f("Image", m_image); }

void ProfileImageViewMono::SetImage(std::shared_ptr<engine::Sprite> sprite) { m_image->SetSprite(std::move(sprite)); }

void ProfileImageViewMono::SetImageScale(float scale) { m_image->Object().SetLocalScale(glm::vec3(scale)); }

void ProfileImageViewController::FollowActiveAccount(account::GameAccountProvider& gameAccountService) {
    gameAccountService.ActiveGameAccountChanged.Add(this, &ProfileImageViewController::ShowAccount);
    if (const auto account = gameAccountService.ActiveAccount()) ShowAccount(*account);
}

void ProfileImageViewController::LoadAndSetImageWithCASK(const std::string& path) {
    m_CASK.ReleaseAssets();
    if (m_mono) m_mono->SetImage(m_CASK.LoadAsset<engine::Sprite>(path));
}

void ProfileAvatarViewController::ShowAccount(account::GameAccount& account) {
    if (m_playerProfile) m_playerProfile->ProfileChangedEvent.Remove(this, &ProfileAvatarViewController::OnProfileChanged);
    m_playerProfile = account.PlayerProfile();
    m_playerProfile->ProfileChangedEvent.Add(this, &ProfileAvatarViewController::OnProfileChanged);
    SetAvatarImage();
}

void ProfileAvatarViewController::OnProfileChanged(account::ProfileDataTypeEnum changed) {
    if (changed == account::ProfileDataTypeEnum::Avatar) SetAvatarImage();
}

void ProfileAvatarViewController::SetAvatarImage() {
    const std::string name = m_playerProfile->GetAvatarName();
    if (name != ProfileAvatarUtils::k_socialAvatarName) {
        ShowContentAvatar(name);
        return;
    }
    const std::string url = m_playerProfile->GetSocialPictureUrl();
    if (url.empty()) {
        // the change of the avatar's name raises ProfileChangedEvent, which calls this function again
        m_playerProfile->SetAvatarName(GameAccountPlayerProfile::k_defaultAvatarName);
    } else {
        ShowSocialPicture(url);
    }
}

void ProfileAvatarViewController::ShowContentAvatar(const std::string& name) {
    LoadAndSetImageWithCASK(social::AvatarProviderService::ChosenPicturePath(name, CAS()));
    if (m_mono) m_mono->SetImageScale(1);
}

bool ProfileAvatarViewController::IsWanted(const std::string& url) const {
    return m_mono && m_playerProfile && m_playerProfile->GetAvatarName() == ProfileAvatarUtils::k_socialAvatarName &&
           m_playerProfile->GetSocialPictureUrl() == url;
}

// Shows the player's picture from a social network, or the default one when it can't be had now. His choice stays as it is.
engine::Task<> ProfileAvatarViewController::ShowSocialPicture(std::string url) {
    auto sprite = co_await m_imageDownloader.RequestSprite(url);
    if (!IsWanted(url)) co_return;
    if (sprite) {
        m_mono->SetImage(std::move(sprite));
        m_mono->SetImageScale(ProfileAvatarUtils::k_socialAvatarScale);
    } else {
        ShowContentAvatar(GameAccountPlayerProfile::k_defaultAvatarName);
    }
}

void ProfileTokenViewController::ShowAccount(account::GameAccount& account) {
    if (m_playerToken) m_playerToken->TokenChangedEvent.Remove(this, &ProfileTokenViewController::SetTokenImage);
    m_playerToken = account.PlayerToken();
    m_playerToken->TokenChangedEvent.Add(this, &ProfileTokenViewController::SetTokenImage);
    SetTokenImage();
}

void ProfileTokenViewController::SetTokenImage() {
    LoadAndSetImageWithCASK(fmt::format("TOKENS/Token_{}.png", m_playerToken->GetTokenName()));
}

}  // namespace presentation
