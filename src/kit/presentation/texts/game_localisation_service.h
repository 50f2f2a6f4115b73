#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "kit/foundation/files/resource_loader.h"
#include "kit/foundation/texts/localisation_manager.h"
#include "kit/framework/services/service.h"

namespace engine {
class Engine;
}

namespace foundation {
class IBrisaFileSystems;
class LocalisedTextFontGroupLibrary;
class LocalisedTextFontManager;
}  // namespace foundation

namespace presentation {

// The game's texts, ready to be shown: "Header[LevelNum]" with its level, "x12", "2h 3m". Owns the managers of languages and
// fonts, and offers them to all localised labels.
class GameLocalisationService : public framework::IService, public engine::Living {
public:
    using GameTimeFormatType = foundation::TimeLocalisationManager::TimeFormatType;

    GameLocalisationService(engine::Engine& engine, foundation::IBrisaFileSystems& fileSystems,
                            const foundation::IDeviceLocaleProvider& deviceLocales);
    ~GameLocalisationService() override;

    foundation::LocalisationManager& LocalisationManager() { return *m_localisationManager; }
    foundation::LocalisedTextFontManager& FontManager() { return *m_fontManager; }

    std::string GetLocalisedTextFromKey(std::string_view key) const;
    // The key's text, or the other key's where this one has none.
    std::string GetLocalisedTextFromKey(std::string_view key, std::string_view fallbackKey) const;

    // The text with the parameter in place of everything in braces.
    std::string GetLocalisedTextWithSingleParamFromKey(std::string_view key, std::string_view param) const;
    static std::string GetLocalisedTextWithSingleParamFromText(std::string text, std::string_view param);
    // The text with several parameters, one after another: each takes the first place in braces that is left then.
    std::string GetLocalisedTextWithParamsFromKey(std::string_view key, const std::vector<std::string>& params) const;

    // An amount of things: "x12".
    static std::string LocaliseWithAmountPrefix(int amount) { return "x" + std::to_string(amount); }
    // Writes a time span; one below the minimum is shown as that.
    std::string LocaliseTimeSpan(engine::TimeSpan span, GameTimeFormatType format, engine::TimeSpan minimum = {}) const;

private:
    void OnLocaleChanged();

    engine::Engine& m_engine;
    const foundation::EngineResourceLoader m_resources;
    std::unique_ptr<foundation::LocalisationManager> m_localisationManager;
    std::shared_ptr<foundation::LocalisedTextFontGroupLibrary> m_fontGroupLibrary;
    std::unique_ptr<foundation::LocalisedTextFontManager> m_fontManager;
};

}  // namespace presentation
