#pragma once

#include "game/world_ui/menus/profile/edit_name_popup.h"

namespace engine {
class Image;
class Label;
class Template;
}  // namespace engine

namespace framework {
class CheckboxMono;
}

namespace world_ui {

class FMEditProfilePopup : public world::FMWorldBase {
public:
    engine::Ref<engine::Image> CurrentAvatarImage;
    engine::Ref<engine::Label> PlayerNameText;
    engine::Shared<engine::Template> AvatarButtonTemplate;
    engine::Ref<engine::SceneObject> GridLayout, Waiting, FirstNamePanel;
    engine::Ref<framework::CheckboxMono> Checkbox;

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

// Lets the player choose a picture, which counts when it is saved, and whether the partner account's first name is shown. The name changes
// at once, and is taken back when the popup is closed without saving.
class FSEditProfilePopup : public framework::Screen<FSChosenMenu, FMEditProfilePopup, class FVEditProfilePopup> {
public:
    explicit FSEditProfilePopup(world::WorldSceneServices& services);

protected:
    bool Handle(const std::string& text, const IFlowMessage& message) override;

private:
    void OnFirstNameReplaced() { m_shouldUseFirstName = false; }

    bool m_shouldUseFirstName;
};

}  // namespace world_ui
