#include "kit/foundation/texts/localised_text_font_manager.h"

#include "engine/assets/assets.h"
#include "engine/draw/text/font.h"
#include "kit/foundation/texts/localised_text_font_group.h"

namespace foundation {

std::shared_ptr<engine::Font> ResourcesCachingFontProvider::Request(const std::string& path) { return m_assets.Load<engine::Font>(path); }

LocalisedTextFontManager::LocalisedTextFontManager(const LocalisedTextFontGroupLibrary& library,
                                                   std::unique_ptr<ResourcesCachingFontProvider> provider)
    : m_fontProvider(std::move(provider)) {
    for (const auto& group : library.fontGroups) {
        if (!group) continue;
        m_baseLocale.TryAdd(group->fontKey, {group->referenceFont.AssetPath, {}});
        for (const LanguageFontPair& font : group->fontOverrides) {
            m_overrideLocales[font.LanguageIdentifier].TryAdd(group->fontKey, {font.AssetPath, {}});
        }
    }
}

std::shared_ptr<engine::Font> LocalisedTextFontManager::TryGetFont(std::string_view locale, std::string_view fontKey) {
    LocaleInfo* own = m_overrideLocales.Find(locale);
    FontInfo* info = own ? own->Find(fontKey) : nullptr;
    if (!info) {
        const FontInfo* base = m_baseLocale.Find(fontKey);
        return base ? m_fontProvider->Request(base->path) : nullptr;
    }
    if (info->kept) return info->kept;
    const std::shared_ptr<engine::Font> font = m_fontProvider->Request(info->path);
    if (locale == m_activeLocale) info->kept = font;
    return font;
}

void LocalisedTextFontManager::SetActiveLocale(std::string_view code) {
    if (code == m_activeLocale) return;
    if (LocaleInfo* earlier = m_overrideLocales.Find(m_activeLocale)) {
        for (auto& [key, info] : *earlier) info.kept = nullptr;
    }
    m_activeLocale = code;
}

}  // namespace foundation
