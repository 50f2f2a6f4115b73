/*
 * Writes a key's text into the label, and again whenever the locale changes. OnCreated, SetLocaKey
 * and the LocaleChanged event all lead to UpdateLocale, which gets the service from
 * LocalisationService.
 */
#include "kit/presentation/texts/localised_rich_text.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "kit/framework/roots/app_mono.h"
#include "kit/presentation/texts/game_localisation_service.h"

namespace presentation {

namespace {

const engine::Registered<LocalisedRichText> s_localisedRichText;

}  // namespace

void LocalisedRichText::Describe(engine::Fields& f) { f("Text", m_text)("LocaKey", m_locaKey)("DefaultLocaKey", m_defaultLocaKey); }

GameLocalisationService* LocalisedRichText::LocalisationService() {
    const auto app = framework::AppMono::Instance();
    // The service is kept once it is found, so later calls don't subscribe a second time. While
    // the app or the service is absent, the next call tries again.
    if (!m_localisationService && app) {
        m_localisationService = app->GetServiceManager().GetService<GameLocalisationService>().Get();
        if (m_localisationService) m_localisationService->LocalisationManager().LocaleChanged.Add(this, &LocalisedRichText::UpdateLocale);
    }
    return m_localisationService.Get();
}

void LocalisedRichText::SetLocaKey(std::string locaKey, std::string defaultLocaKey) {
    m_locaKey = std::move(locaKey);
    m_defaultLocaKey = std::move(defaultLocaKey);
    UpdateLocale();
}

void LocalisedRichText::UpdateLocale() {
    const auto* texts = LocalisationService();
    // Without a service or a key the label keeps the text that it has.
    if (!texts || m_locaKey.empty()) return;
    m_text->SetText(m_defaultLocaKey.empty() ? texts->GetLocalisedTextFromKey(m_locaKey)
                                             : texts->GetLocalisedTextFromKey(m_locaKey, m_defaultLocaKey));
}

}  // namespace presentation
