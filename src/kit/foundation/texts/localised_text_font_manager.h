#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/base/ordered.h"
#include "kit/foundation/service_manager.h"

namespace engine {
class Assets;
class Font;
}  // namespace engine

namespace foundation {

class LocalisedTextFontGroupLibrary;

class ResourcesCachingFontProvider {
public:
    explicit ResourcesCachingFontProvider(engine::Assets& assets) : m_assets(assets) {}

    // The font at that path, which stays loaded as long as somebody holds it; none when there is none.
    std::shared_ptr<engine::Font> Request(const std::string& path);

private:
    engine::Assets& m_assets;
};

// Decides which font a label uses in which language. Fonts are loaded when a label first asks for them; those made for
// the current language stay until another one becomes current.
class LocalisedTextFontManager : public IService {
public:
    LocalisedTextFontManager(const LocalisedTextFontGroupLibrary& library, std::unique_ptr<ResourcesCachingFontProvider> provider);

    // The language's own font of that key, or else the one for all languages; none when nothing has the key.
    std::shared_ptr<engine::Font> TryGetFont(std::string_view locale, std::string_view fontKey);
    std::shared_ptr<engine::Font> TryGetFontForActiveLocale(std::string_view fontKey) { return TryGetFont(m_activeLocale, fontKey); }

    void OnLocaleChanged(std::string_view code) { SetActiveLocale(code); }
    void SetActiveLocale(std::string_view code);

private:
    struct FontInfo {
        std::string path;
        std::shared_ptr<engine::Font> kept;  // keeps the font loaded while its language is the current one
    };
    using LocaleInfo = engine::OrderedMap<std::string, FontInfo>;  // by font key

    const std::unique_ptr<ResourcesCachingFontProvider> m_fontProvider;
    LocaleInfo m_baseLocale;
    engine::OrderedMap<std::string, LocaleInfo> m_overrideLocales;  // by language code
    std::string m_activeLocale;
};

}  // namespace foundation
