#include "kit/foundation/texts/localised_text_label.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/font.h"
#include "kit/foundation/debug.h"
#include "kit/foundation/texts/localisation_manager.h"
#include "kit/foundation/texts/localised_text_font_manager.h"
#include "kit/foundation/texts/rtl_utils.h"

namespace foundation {

namespace {

const engine::Registered<LocalisedTextLabel> s_component;
const auto s_labelDebug = DebugManager::GetDebug<LocalisedTextLabel>();

engine::Maybe<LocalisationManager> Texts() { return ServiceManager::Get<LocalisationManager>(); }

}  // namespace

void LocalisedTextLabel::Describe(engine::Fields& f) {
    Label::Describe(f);
    f("LocalisedKey", m_localisedKey)("Dynamic", m_dynamic)("LocaleKey", m_localeKey);
    f("RealignRTLFromLeftToRight", m_realignRTLFromLeftToRight);
}

void LocalisedTextLabel::OnStarted() {
    if (!Texts()) {
        s_labelDebug.Fatal("No localisation manager set");
        return;
    }
    if (GetFont()) m_fontKey = GetFont()->Name();
    UpdateLocale();
    Texts()->LocaleChanged.Add(this, &LocalisedTextLabel::UpdateLocale);
}

void LocalisedTextLabel::UpdateLocale() {
    UpdateRTLSettingsForEffectiveLocale();
    UpdateText();
    UpdateFont();
}

std::string LocalisedTextLabel::EffectiveLocale() const {
    if (!m_localeKey.empty()) return m_localeKey;
    const auto texts = Texts();
    return texts && texts->CurrentLanguage() ? texts->CurrentLanguage()->LanguageCode() : std::string();
}

void LocalisedTextLabel::UpdateRTLSettingsForEffectiveLocale() {
    if (!m_originalHorizontalAlignment) m_originalHorizontalAlignment = Horizontal();
    const bool isRightToLeft = RTLUtils::IsRTLLanguage(EffectiveLocale());
    SetRightToLeft(isRightToLeft);
    if (!m_realignRTLFromLeftToRight || m_originalHorizontalAlignment != engine::HorizontalAlignment::Left) return;
    SetAlignment(isRightToLeft ? engine::HorizontalAlignment::Right : engine::HorizontalAlignment::Left, Vertical());
}

void LocalisedTextLabel::UpdateText() {
    if (m_localisedKey.empty() || (m_dynamic && !m_cachedProperties)) return;
    Localise(m_cachedProperties.value_or(TextParameters()));
}

void LocalisedTextLabel::UpdateFont() {
    const auto fonts = ServiceManager::Get<LocalisedTextFontManager>();
    if (!fonts) return;
    if (auto font = fonts->TryGetFont(EffectiveLocale(), m_fontKey)) SetFont(std::move(font));
}

void LocalisedTextLabel::Localise(TextParameters properties) {
    if (m_localisedKey.empty()) {
        s_labelDebug.Error("Attempted to Localise component with no key");
        return;
    }
    m_cachedProperties = std::move(properties);
    SetText(Texts()->TextLocalisationManager().LookupString(m_localisedKey, *m_cachedProperties));
}

void LocalisedTextLabel::LocaliseWithKey(std::string key, TextParameters properties) {
    SetLocalisedKey(std::move(key));
    Localise(std::move(properties));
}

void LocalisedTextLabel::SetText(std::string text) {
    if (!m_originalHorizontalAlignment) UpdateRTLSettingsForEffectiveLocale();
    Label::SetText(std::move(text));
}

}  // namespace foundation
