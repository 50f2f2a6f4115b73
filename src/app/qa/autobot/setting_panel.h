#pragma once

#include <functional>
#include <string>

#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace engine {
class Label;
class Slider;
class TextField;
}  // namespace engine

namespace qa {

// A number on a testers' page, set by typing or by sliding. `assets/Debug/Rows/Setting` is one.
class SettingPanel : public engine::Component {
public:
    struct Number {
        std::string key;  // the setting's name, shown before its value
        bool forceAsInt = false;
        float minValue = 0;
        float maxValue = 0;
    };

    // Sets the panel up for a number, also anew. Calls `onUpdate` at once with the initial value, as far as the range allows it.
    void Init(Number number, float initialValue, std::function<void(float)> onUpdate);
    void UpdateValue(float value);

    void Describe(engine::Fields& f) override;

protected:
    void OnCreated() override;

private:
    void OnInputChanged(const std::string& text);
    std::string ToText(float value) const;

    engine::Ref<engine::Label> m_title;
    engine::Ref<engine::TextField> m_inputField;
    engine::Ref<engine::Slider> m_slider;
    Number m_number;
    std::function<void(float)> m_onUpdate;
};

}  // namespace qa
