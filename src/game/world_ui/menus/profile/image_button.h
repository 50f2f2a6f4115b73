#pragma once

#include <memory>
#include <string>

#include "engine/base/ref.h"
#include "kit/framework/flow/flow_input.h"

namespace engine {
class Image;
class Sprite;
class Template;
}  // namespace engine

namespace world_ui {

// Tells which picture of a grid was tapped.
class FIImageButton : public framework::FIButton {
public:
    std::string ImageName;
    int Index = 0;

    void OnPressed() override;
};

class FIImageButtonMessage : public framework::InputFlowMessage {
public:
    explicit FIImageButtonMessage(FIImageButton& button) : InputFlowMessage(button), ImageName(button.ImageName), Index(button.Index) {}

    const std::string ImageName;
    const int Index;
};

// A picture that the player can choose.
class ImageButtonMono : public engine::Component {
public:
    void Init(std::string imageName, int index, std::shared_ptr<engine::Sprite> sprite, float scale, bool isLocked);
    void SetIsSelected(bool isSelected);
    bool IsLocked() const;

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Image> m_image;
    engine::Ref<engine::SceneObject> m_selectedFrame, m_tick;
    engine::Ref<engine::SceneObject> m_lock, m_lockedFrame;  // may be none
    engine::Ref<FIImageButton> m_FIImageButton;
};

// Pictures in a grid, of which one is chosen.
class ImageButtonGrid {
public:
    ImageButtonGrid(std::shared_ptr<engine::Template> buttonTemplate, engine::SceneObject& grid)
        : m_buttonTemplate(std::move(buttonTemplate)), m_grid(grid) {}

    // Takes all buttons away, and names the picture that is chosen when it comes.
    void Reset(std::string currentName);
    ImageButtonMono& Add(const std::string& name, std::shared_ptr<engine::Sprite> sprite, float scale, bool isLocked);
    // Chooses a picture; false for one that is locked.
    bool SelectButton(int index, std::string name);
    const std::string& CurrentName() const { return m_currentName; }

private:
    const engine::Shared<engine::Template> m_buttonTemplate;
    engine::SceneObject& m_grid;
    engine::List<engine::Ref<ImageButtonMono>> m_buttons;
    std::string m_currentName;
};

}  // namespace world_ui
