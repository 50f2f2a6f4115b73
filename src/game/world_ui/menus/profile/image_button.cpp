#include "game/world_ui/menus/profile/image_button.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"

namespace world_ui {

static const engine::Registered<FIImageButton> s_imageButtonInput;
static const engine::Registered<ImageButtonMono> s_imageButton;

void FIImageButton::OnPressed() { SendMessage(std::make_shared<FIImageButtonMessage>(*this)); }

void ImageButtonMono::Describe(engine::Fields& f) {
    f("Image", m_image)("SelectedFrame", m_selectedFrame)("Tick", m_tick)("Lock", m_lock)("LockedFrame", m_lockedFrame);
    f("FIImageButton", m_FIImageButton);
}

void ImageButtonMono::Init(std::string imageName, int index, std::shared_ptr<engine::Sprite> sprite, float scale, bool isLocked) {
    Object().SetName(imageName);
    m_FIImageButton->ImageName = std::move(imageName);
    m_FIImageButton->Index = index;
    m_image->SetSprite(std::move(sprite));
    m_image->Object().SetLocalScale(glm::vec3(scale));
    if (m_lock) m_lock->SetActive(isLocked);
    if (m_lockedFrame) m_lockedFrame->SetActive(isLocked);
}

void ImageButtonMono::SetIsSelected(bool isSelected) {
    m_selectedFrame->SetActive(isSelected);
    m_tick->SetActive(isSelected);
}

bool ImageButtonMono::IsLocked() const { return m_lock && m_lock->IsActive(); }

void ImageButtonGrid::Reset(std::string currentName) {
    for (const auto& button : m_buttons) button->Object().DestroyNow();
    m_buttons.clear();
    m_currentName = std::move(currentName);
}

ImageButtonMono& ImageButtonGrid::Add(const std::string& name, std::shared_ptr<engine::Sprite> sprite, float scale, bool isLocked) {
    ImageButtonMono& button = *m_grid.GetStage().Create(*m_buttonTemplate, &m_grid).Find<ImageButtonMono>();
    button.Init(name, m_buttons.Count(), std::move(sprite), scale, isLocked);
    button.SetIsSelected(name == m_currentName);
    m_buttons.Add(button);
    return button;
}

bool ImageButtonGrid::SelectButton(int index, std::string name) {
    if (m_buttons[index]->IsLocked()) return false;
    for (int i = 0; i < m_buttons.Count(); ++i) m_buttons[i]->SetIsSelected(i == index);
    m_currentName = std::move(name);
    return true;
}

}  // namespace world_ui
