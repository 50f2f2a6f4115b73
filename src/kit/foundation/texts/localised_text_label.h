#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/draw/text/label.h"
#include "kit/foundation/texts/text_template.h"

namespace foundation {

// A label that shows the text of a key in the current language, in that language's font and direction, and follows every
// change of language. A text that is set directly stays as it is, but for its direction.
class LocalisedTextLabel : public engine::Label {
public:
    const std::string& LocalisedKey() const { return m_localisedKey; }
    void SetLocalisedKey(std::string key) { m_localisedKey = std::move(key); }
    // Whether the text has placeholders: nothing is shown until Localise fills them.
    bool Dynamic() const { return m_dynamic; }
    void SetDynamic(bool dynamic) { m_dynamic = dynamic; }

    // Shows the text with these parameters, which are used again when the language changes.
    void Localise(TextParameters properties = {});
    void LocaliseWithKey(std::string key, TextParameters properties = {});

    void SetText(std::string text) override;

    // The code of a language whose font and direction the label keeps, whatever the current one is; empty for none.
    const std::string& LocaleKey() const { return m_localeKey; }
    void SetLocaleKey(std::string code) { m_localeKey = std::move(code); }
    std::string EffectiveLocale() const;

    // Sets text, font and direction as they are in the current language.
    void UpdateLocale();

    void Describe(engine::Fields& f) override;

protected:
    void OnStarted() override;

private:
    void UpdateText();
    void UpdateFont();
    void UpdateRTLSettingsForEffectiveLocale();

    std::string m_localisedKey;
    std::string m_localeKey;
    bool m_dynamic = false;
    bool m_realignRTLFromLeftToRight = false;  // left-aligned text becomes right-aligned where one reads from the right

    std::string m_fontKey;  // the name of the font that the label was made with
    std::optional<TextParameters> m_cachedProperties;
    std::optional<engine::HorizontalAlignment> m_originalHorizontalAlignment;
};

}  // namespace foundation
