#pragma once

#include <memory>
#include <string>

#include "engine/base/task.h"
#include "engine/scene/component.h"
#include "kit/content/tree/cask.h"
#include "rules/account/facets/player_profile.h"

namespace account {
class GameAccount;
}

namespace engine {
class Image;
class Sprite;
}  // namespace engine

namespace foundation {
template <class T>
class AccountService;
}

namespace social {
class IImageDownloader;
}

namespace presentation {

// Where a player's picture is shown.
class ProfileImageViewMono : public engine::Component {
public:
    void SetImage(std::shared_ptr<engine::Sprite> sprite);
    void SetImageScale(float scale);
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Image> m_image;
};

// Shows a picture of one account, or of whichever is the active one.
class ProfileImageViewController : public engine::Living {
public:
    ProfileImageViewController(content::ContentAbstractionSystem& cas, ProfileImageViewMono& mono) : m_mono(mono), m_CASK(cas) {}

    void FollowActiveAccount(foundation::AccountService<account::GameAccount>& gameAccountService);
    virtual void ShowAccount(account::GameAccount& account) = 0;

protected:
    // Shows the picture at that path of the content, and releases the one before.
    void LoadAndSetImageWithCASK(const std::string& path);

    const engine::Ref<ProfileImageViewMono> m_mono;

    const content::ContentAbstractionSystem& CAS() const { return m_CASK.CAS(); }

private:
    content::CASK m_CASK;
};

// Shows a player's avatar: one of the game's pictures, or the one that the player has in a social network.
class ProfileAvatarViewController : public ProfileImageViewController {
public:
    ProfileAvatarViewController(content::ContentAbstractionSystem& cas, social::IImageDownloader& imageDownloader,
                                ProfileImageViewMono& mono)
        : ProfileImageViewController(cas, mono), m_imageDownloader(imageDownloader) {}

    void ShowAccount(account::GameAccount& account) override;

private:
    void OnProfileChanged(account::ProfileDataTypeEnum changed);
    void SetAvatarImage();
    void ShowContentAvatar(const std::string& name);
    engine::Task<> ShowSocialPicture(std::string url);
    // Whether a picture that has arrived is still the player's: he may have chosen another one meanwhile.
    bool IsWanted(const std::string& url) const;

    social::IImageDownloader& m_imageDownloader;
    engine::Ref<account::GameAccountPlayerProfile> m_playerProfile;
};

// Shows the figure with which a player walks over the board.
class ProfileTokenViewController : public ProfileImageViewController {
public:
    using ProfileImageViewController::ProfileImageViewController;

    void ShowAccount(account::GameAccount& account) override;

private:
    void SetTokenImage();

    engine::Ref<account::GameAccountPlayerToken> m_playerToken;
};

}  // namespace presentation
