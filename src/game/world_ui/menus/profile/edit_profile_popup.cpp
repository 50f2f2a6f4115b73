#include "game/world_ui/menus/profile/edit_profile_popup.h"

#include <stop_token>

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "engine/draw/pictures/sprite.h"
#include "engine/draw/text/label.h"
#include "engine/scene/template.h"
#include "engine/ui/layout.h"
#include "game/world_ui/menus/profile/image_button.h"
#include "kit/content/tree/cask.h"
#include "kit/framework/widgets/toggles.h"
#include "rules/account/game_account_service.h"
#include "rules/social/avatar_provider_service.h"
#include "rules/social/image_downloader_service.h"
#include "rules/social/player_name_follower.h"
#include "rules/social/player_profile_service.h"
#include "services/content/game_content_service.h"

namespace world_ui {

static const engine::Registered<FMEditProfilePopup> s_editProfilePopup;

class FVEditProfilePopup : public FVMenuPopup {
public:
    explicit FVEditProfilePopup(FMEditProfilePopup& mono)
        : FVMenuPopup(mono), m_popup(mono), m_avatarButtons(mono.AvatarButtonTemplate, *mono.GridLayout) {}

    const std::string& CurrentAvatarName() const { return m_avatarButtons.CurrentName(); }

    void SelectButton(int index, const std::string& name) {
        m_avatarButtons.SelectButton(index, name);
        ShowCurrentAvatar();
    }

protected:
    void StateEntry_Presenting() override {
        FVMenuPopup::StateEntry_Presenting();
        m_CASK.emplace(m_services->gameContentService->CAS());
        m_nameFollower.emplace(*m_services->accountService, [this] { ShowName(); });
        m_popup.FirstNamePanel->SetActive(!Profile().GetSocialFirstName().empty());
        m_avatarButtons.Reset(Profile().GetAvatarName());
        ShowCurrentAvatar();
        m_showing = {};
        BuildButtons(m_showing.get_token());
    }

    void StateExit_Dismissing() override {
        FVMenuPopup::StateExit_Dismissing();
        m_showing.request_stop();
        m_nameFollower.reset();
        m_avatarButtons.Reset({});
        m_socialPicture.reset();
        m_CASK.reset();
    }

private:
    using Avatars = social::ProfileAvatarUtils;

    account::GameAccountPlayerProfile& Profile() const { return m_services->accountService->Account().PlayerProfile(); }

    static float ScaleOf(const std::string& name) { return name == Avatars::k_socialAvatarName ? Avatars::k_socialAvatarScale : 1; }

    std::shared_ptr<engine::Sprite> PictureOf(const std::string& name) {
        if (name == Avatars::k_socialAvatarName) return m_socialPicture;
        return m_CASK->LoadAsset<engine::Sprite>(social::AvatarProviderService::PicturePath(name));
    }

    void ShowName() {
        m_popup.PlayerNameText->SetText(Profile().GetDisplayName());
        m_popup.Checkbox->SetIsTicked(Profile().ShouldUseFirstName());
    }

    void ShowCurrentAvatar() {
        const auto picture = PictureOf(CurrentAvatarName());
        if (!picture) return;
        m_popup.CurrentAvatarImage->SetSprite(picture);
        m_popup.CurrentAvatarImage->Object().SetLocalScale(glm::vec3(ScaleOf(CurrentAvatarName())));
    }

    // Fills the grid of pictures. The partner's picture comes first in it, so all others wait until that is downloaded.
    engine::Task<> BuildButtons(std::stop_token closed) {
        m_popup.Waiting->SetActive(true);
        if (const std::string url = Profile().GetSocialPictureUrl(); !url.empty()) {
            auto picture = co_await m_services->imageDownloaderService->RequestSprite(url);
            if (closed.stop_requested()) co_return;
            m_socialPicture = std::move(picture);
            ShowCurrentAvatar();
        }
        m_popup.Waiting->SetActive(false);
        const auto add = [this](const std::string& name) { m_avatarButtons.Add(name, PictureOf(name), ScaleOf(name), false); };
        if (m_socialPicture) add(Avatars::k_socialAvatarName);
        for (const std::string& name : m_services->avatarProviderService->GetAvatarNames()) add(name);
        engine::RebuildLayout(*m_popup.GridLayout);
        InitializeInputs();
    }

    FMEditProfilePopup& m_popup;
    ImageButtonGrid m_avatarButtons;
    std::optional<content::CASK> m_CASK;
    std::optional<social::PlayerNameFollower> m_nameFollower;
    std::shared_ptr<engine::Sprite> m_socialPicture;
    std::stop_source m_showing;
};

void FMEditProfilePopup::Describe(engine::Fields& f) {
    FMWorldBase::Describe(f);
    f("CurrentAvatarImage", CurrentAvatarImage)("PlayerNameText", PlayerNameText)("AvatarButtonTemplate", AvatarButtonTemplate);
    f("GridLayout", GridLayout)("Waiting", Waiting)("FirstNamePanel", FirstNamePanel)("Checkbox", Checkbox);
}

std::unique_ptr<framework::FlowView> FMEditProfilePopup::CreateFlowView() { return std::make_unique<FVEditProfilePopup>(*this); }

FSEditProfilePopup::FSEditProfilePopup(world::WorldSceneServices& services)
    : Screen(services), m_shouldUseFirstName(services.accountService->Account().PlayerProfile().ShouldUseFirstName()) {}

bool FSEditProfilePopup::Handle(const std::string& text, const IFlowMessage& message) {
    account::GameAccount& account = m_services.accountService->Account();
    if (const auto* const picture = dynamic_cast<const FIImageButtonMessage*>(&message)) {
        View()->SelectButton(picture->Index, picture->ImageName);
    } else if (text == "CloseButtonPressed") {
        if (Mono().FirstNamePanel->IsActive()) account.PlayerProfile().SetUseFirstName(m_shouldUseFirstName);
        Stack()->Pop();
    } else if (text == "SaveButtonPressed") {
        account.PlayerProfile().SetAvatarName(View()->CurrentAvatarName());
        account.SaveEverywhere();
        m_services.playerProfileService->TrySaveBrisaProfile();
        Stack()->Pop();
    } else if (text == "NameButtonPressed") {
        Stack()->Push(NewState<FSEditNamePopup>(engine::Listener<>(this, &FSEditProfilePopup::OnFirstNameReplaced)));
    } else if (text == "CheckboxPressed") {
        account.PlayerProfile().SetUseFirstName(Mono().Checkbox->IsTicked());
    } else {
        return false;
    }
    return true;
}

}  // namespace world_ui
