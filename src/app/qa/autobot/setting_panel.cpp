/*
 * Keeps a title, a text field and a slider on the same number and reports it to the owner. Typing
 * and sliding both end in UpdateValue, which limits the value, shows it in all three and then
 * calls the owner's callback.
 */
#include "app/qa/autobot/setting_panel.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <fmt/core.h>

#include "engine/base/text.h"
#include "engine/data/fields.h"
#include "engine/draw/text/label.h"
#include "engine/ui/slider.h"
#include "engine/ui/text_field.h"

namespace qa {

static const engine::Registered<SettingPanel> s_settingPanel;

void SettingPanel::Describe(engine::Fields& f) { f("Title", m_title)("InputField", m_inputField)("Slider", m_slider); }

void SettingPanel::OnCreated() {
    // Listens for the end of the edit and not for each letter, as a half-typed number is another number.
    m_inputField->EditEnded().Add(this, &SettingPanel::OnInputChanged);
    m_slider->Changed().Add(this, &SettingPanel::UpdateValue);
}

void SettingPanel::Init(Number number, float initialValue, std::function<void(float)> onUpdate) {
    m_number = std::move(number);
    m_onUpdate = nullptr;  // SetRange may change the old value, of which the owner must not hear
    m_slider->SetRange(m_number.minValue, m_number.maxValue);
    m_onUpdate = std::move(onUpdate);
    UpdateValue(initialValue);
}

void SettingPanel::UpdateValue(float value) {
    value = std::clamp(value, m_number.minValue, m_number.maxValue);
    // With a range of 0 to 10, 12.7 becomes 10 and 7.9 becomes 7.
    if (m_number.forceAsInt) value = std::trunc(value);
    m_title->SetText(fmt::format("{}: {}", m_number.key, ToText(value)));
    // Set silently, or the slider's Changed event would call this method again.
    m_slider->SetValueSilently(value);
    m_inputField->SetTextSilently(ToText(value));
    if (m_onUpdate) m_onUpdate(value);
}

void SettingPanel::OnInputChanged(const std::string& text) {
    const std::string_view number = engine::Trim(text);
    float value = 0;
    const auto [end, error] = std::from_chars(number.data(), number.data() + number.size(), value);
    // The whole text must be a number. "12abc" or an empty field counts as 0, which a range of 1
    // to 5 then raises to 1.
    const bool isNumber = error == std::errc() && end == number.data() + number.size() && std::isfinite(value);
    UpdateValue(isNumber ? value : 0);
}

// Only the display is rounded: 2.34 shows as 2.3, but the callback gets 2.34.
std::string SettingPanel::ToText(float value) const { return fmt::format("{:.{}f}", value, m_number.forceAsInt ? 0 : 1); }

}  // namespace qa
