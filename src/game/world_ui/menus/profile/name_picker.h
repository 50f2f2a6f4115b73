#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/draw/text/label.h"
#include "engine/ui/pointer_handlers.h"
#include "kit/framework/flow/flow_input.h"

namespace engine {
class ScrollView;
class Template;
class VerticalLayout;
}  // namespace engine

namespace world_ui {

enum class NamePickerEnum { Left, Right };

// Tells which word of which wheel was tapped.
class FINamePickerCell : public framework::FIButton {
public:
    int Index = 0;
    NamePickerEnum NamePicker{};

    void OnPressed() override;
};

class FINamePickerCellMessage : public framework::InputFlowMessage {
public:
    explicit FINamePickerCellMessage(FINamePickerCell& cell) : InputFlowMessage(cell), Index(cell.Index), NamePicker(cell.NamePicker) {}

    const int Index;
    const NamePickerEnum NamePicker;
};

// A word on a wheel.
class NamePickerCellMono : public engine::Component {
public:
    void Init(const std::string& name, int index, NamePickerEnum namePicker);
    void SetIsSelected(bool isSelected) { m_nameText->SetColour(isSelected ? m_selectedColor : m_normalColor); }

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Label> m_nameText;
    engine::Colour m_normalColor, m_selectedColor;
    engine::Ref<FINamePickerCell> m_FINamePickerCell;
};

// A wheel of words that comes to rest on one. It stands beside its scroll view, whose drags it hears.
class NamePickerMono : public engine::Component, public engine::IUpdated, public engine::IDragHandler, public engine::IWheelHandler {
public:
    void Init(const std::vector<std::string>& names, int selectedCellIndex, NamePickerEnum namePicker);
    void Release();

    // The chosen word; while the wheel turns after a drag, the one that it shows.
    int SelectedCellIndex() const;
    // Chooses a word; nothing happens beyond the ends. The word is marked when the wheel has come to it.
    void SelectCell(int cellIndex);
    // Moves the wheel one step towards the chosen word; each step is longer than the last. Nothing happens while the wheel is held
    // or still runs fast.
    void Snap();

    void OnDragBegin(const engine::PointerEvent&) override;
    void OnDragEnd(const engine::PointerEvent&) override;
    void OnWheel(const engine::PointerEvent& event, glm::vec2) override;

    void Describe(engine::Fields& f) override;

protected:
    void OnUpdate() override { Snap(); }

private:
    float Pitch() const;
    int NearestCellIndex() const;
    void StartSnapping();
    void ScrollToSelectedCell(float snapSpeed);

    engine::Ref<engine::ScrollView> m_scrollRect;
    engine::Ref<engine::VerticalLayout> m_verticalLayout;  // arranges the words within the scroll view
    engine::Shared<engine::Template> m_cellTemplate;
    float m_scrollVelocitySnapThreshold = 50;
    float m_snapForce = 30;

    engine::List<engine::Ref<NamePickerCellMono>> m_cells;
    int m_selectedCellIndex = 0;
    bool m_shouldUpdateSelected = false;
    bool m_shouldSnap = false;
    float m_snapSpeed = 0;  // units a step
};

}  // namespace world_ui
