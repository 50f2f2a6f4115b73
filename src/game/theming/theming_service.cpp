#include "game/theming/theming_service.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/pictures/sprite.h"
#include "kit/content/tree/content_abstraction_system.h"
#include "rules/events/end_of_content_event.h"

namespace theming {

static const engine::Registered<EmbeddedThemesSettingsSO> s_embeddedThemesSettings;

ThemingService::ThemingService(engine::List<const IThemingProvider*> providers) : m_providers(std::move(providers)) {
    std::ranges::stable_sort(m_providers, std::greater(), &IThemingProvider::Priority);
}

SpritePtr ThemingService::TryGetImage(const std::string& datasetKey, const std::string& fieldKey) const {
    for (const IThemingProvider* provider : m_providers) {
        if (SpritePtr image = provider->TryGetImage(datasetKey, fieldKey)) return image;
    }
    return nullptr;
}

SpritePtr ThemingService::TryGetImageWithBorder(const std::string& datasetKey, const std::string& fieldKey, glm::vec4 border) const {
    const SpritePtr image = TryGetImage(datasetKey, fieldKey);
    return image ? engine::Sprite::WithBorder(image, border) : nullptr;
}

std::optional<std::string> ThemingService::TryGetText(const std::string& datasetKey, const std::string& fieldKey) const {
    for (const IThemingProvider* provider : m_providers) {
        if (auto text = provider->TryGetText(datasetKey, fieldKey)) return text;
    }
    return std::nullopt;
}

void EmbeddedThemeSettings::Describe(engine::Fields& f) { f("Graphics", Graphics)("Localisations", Localisations); }

void EmbeddedThemesSettingsSO::Describe(engine::Fields& f) { f("ThemesSettings", ThemesSettings); }

SpritePtr EmbeddedThemingProvider::TryGetImage(const std::string& datasetKey, const std::string& fieldKey) const {
    const EmbeddedThemeSettings* const theme = m_embeddedThemesSettings->ThemesSettings.Find(datasetKey);
    const std::string* const path = theme ? theme->Graphics.Find(fieldKey) : nullptr;
    return path && !path->empty() ? m_cas.LoadAsset<engine::Sprite>(*path) : nullptr;
}

std::optional<std::string> EmbeddedThemingProvider::TryGetText(const std::string& datasetKey, const std::string& fieldKey) const {
    const EmbeddedThemeSettings* const theme = m_embeddedThemesSettings->ThemesSettings.Find(datasetKey);
    const std::string* const text = theme ? theme->Localisations.Find(fieldKey) : nullptr;
    return text ? std::optional(*text) : std::nullopt;
}

engine::Maybe<const IThemingEvent> EventBasedThemingProvider::FindEvent(const std::string& datasetKey) const {
    for (const events::IEvent* event : m_gameBrisaEventService.GetAllEvents()) {
        const auto* const theme = dynamic_cast<const IThemingEvent*>(event);
        if (theme && event->StateCategory() == events::EventStateCategory::Active && theme->GetDatasetKey() == datasetKey) return theme;
    }
    return {};
}

SpritePtr EventBasedThemingProvider::TryGetImage(const std::string& datasetKey, const std::string& fieldKey) const {
    const auto event = FindEvent(datasetKey);
    return event ? event->TryGetImage(fieldKey) : nullptr;
}

std::optional<std::string> EventBasedThemingProvider::TryGetText(const std::string& datasetKey, const std::string& fieldKey) const {
    const auto event = FindEvent(datasetKey);
    return event ? event->TryGetText(fieldKey) : std::nullopt;
}

}  // namespace theming
