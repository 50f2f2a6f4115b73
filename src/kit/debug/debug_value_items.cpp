#include "kit/debug/debug_value_items.h"

#include "engine/base/text.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "engine/ui/text_field.h"
#include "kit/foundation/texts/culture_info.h"

namespace debug {

namespace {

const engine::Registered<GenericIntDebugItem> s_intItem;
const engine::Registered<GenericDateTimeDebugItem> s_dateTimeItem;

}  // namespace

void GenericIntDebugItem::Describe(engine::Fields& f) {
    f("NameLabel", m_nameLabel)("InputField", m_inputField)("UpdateQuantity", &GenericIntDebugItem::UpdateQuantity);
}

void GenericIntDebugItem::Init(const std::string& itemName, std::unique_ptr<IDebugQuantityProviderModifier<int>> value) {
    if (!m_value) m_inputField->EditEnded().Add(this, &GenericIntDebugItem::SetValueFromInputField);
    m_nameLabel->SetText(itemName);
    m_value = std::move(value);
    RefreshAmountLabel();
}

void GenericIntDebugItem::RefreshAmountLabel() {
    m_lastSeenValue = m_value->GetQuantity();
    m_inputField->SetTextSilently(std::to_string(m_lastSeenValue));
}

void GenericIntDebugItem::UpdateQuantity(int delta) {
    if (!m_value) return;
    m_value->ModifyQuantity(delta);
    OnQuantityUpdated();
    RefreshAmountLabel();
}

void GenericIntDebugItem::SetValueFromInputField(const std::string& text) {
    const auto typed = engine::ParseInt(engine::Trim(text));
    if (!typed) return;
    const std::int64_t delta = std::int64_t{*typed} - m_lastSeenValue;
    UpdateQuantity(static_cast<int>(std::clamp<std::int64_t>(delta, INT_MIN, INT_MAX)));
}

void GenericDateTimeDebugItem::Describe(engine::Fields& f) {
    f("NameLabel", m_nameLabel)("TimeLabel", m_timeLabel)("UpdateQuantity", &GenericDateTimeDebugItem::UpdateQuantity);
}

void GenericDateTimeDebugItem::Init(const std::string& itemName, std::unique_ptr<IDebugQuantityProviderModifier<engine::DateTime>> value) {
    m_nameLabel->SetText(itemName);
    m_value = std::move(value);
    RefreshAmountLabel();
}

void GenericDateTimeDebugItem::RefreshAmountLabel() {
    const engine::DateTime time = m_value->GetQuantity();
    m_timeLabel->SetText(time == engine::DateTime() ? "-" : foundation::CultureInfo::InvariantCulture()->FormatDateTime(time));
}

void GenericDateTimeDebugItem::UpdateQuantity(int delta) {
    if (!m_value) return;
    m_value->ModifyQuantity(delta);
    RefreshAmountLabel();
}

}  // namespace debug
