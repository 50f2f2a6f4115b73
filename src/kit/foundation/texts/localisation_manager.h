#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/base/listeners.h"
#include "kit/foundation/service_manager.h"
#include "kit/foundation/texts/languages.h"
#include "kit/foundation/texts/numbers_localisation_manager.h"
#include "kit/foundation/texts/text_localisation_manager.h"
#include "kit/foundation/texts/time_localisation_manager.h"

namespace engine {
class IDeviceClock;
}

namespace foundation {

class IFileSystem;

// The language that the game speaks: the player's choice, or else the one that suits the device best. Texts, times,
// numbers and dates come from its four managers.
class LocalisationManager : public IService, public engine::Living {
public:
    class LanguageDataStore;

    // Raised when another language has become current and everything is loaded.
    engine::Listeners<> LocaleChanged;

    LocalisationManager(std::unique_ptr<BuiltInLanguagesProvider> languagesProvider, const IDeviceLocaleProvider& deviceLocales,
                        IFileSystem& fileSystem, IFileSystem& encryptedFileSystem, const engine::IDeviceClock& clock);

    // The language that the game speaks; none only when the game has no complete language.
    const LanguagePtr& CurrentLanguage() const { return m_currentLanguage; }
    void SetCurrentLanguage(LanguagePtr language);

    const BuiltInLanguagesProvider& LanguagesProvider() const { return *m_languagesProvider; }
    LanguagePtr GetLanguageWithCode(std::string_view code) const;

    // Keeps the player's choice for later runs.
    void SavePersistedLanguage();
    void DeletePersistedLanguage();
    LanguagePtr LoadPersistedLanguage(LanguagePtr fallback) const;

    foundation::TextLocalisationManager& TextLocalisationManager() { return m_texts; }
    foundation::DateLocalisationManager& DateLocalisationManager() { return m_dates; }
    foundation::TimeLocalisationManager& TimeLocalisationManager() { return m_times; }
    foundation::NumbersLocalisationManager& NumbersLocalisationManager() { return m_numbers; }

private:
    void PersistLanguage(const std::string& code);
    void RefreshLocalisationManagers();

    const std::unique_ptr<BuiltInLanguagesProvider> m_languagesProvider;
    IFileSystem& m_fileSystem;
    IFileSystem& m_encryptedFileSystem;
    const engine::IDeviceClock& m_clock;

    LanguagePtr m_currentLanguage;
    foundation::TextLocalisationManager m_texts;
    foundation::DateLocalisationManager m_dates;
    foundation::TimeLocalisationManager m_times;
    foundation::NumbersLocalisationManager m_numbers{m_texts};
};

}  // namespace foundation
