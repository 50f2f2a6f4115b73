#include "kit/foundation/texts/localisation_manager.h"

#include "engine/data/fields.h"
#include "kit/foundation/records/data_store_manager.h"

namespace foundation {

// Keeps the language that the player chose on the device.
class LocalisationManager::LanguageDataStore : public DataStoreBase {
public:
    static constexpr const char* k_typeName = "Quorvel.Core.Localisation.LocalisationManager+LanguageDataStore";

    const std::string& Language() const { return m_language; }
    void SetLanguage(const std::string& code) { SetField(m_language, code, "Language"); }

    void Describe(engine::Fields& f) override { f("Language", m_language); }

private:
    std::string m_language;
};

LocalisationManager::LocalisationManager(std::unique_ptr<BuiltInLanguagesProvider> languagesProvider,
                                         const IDeviceLocaleProvider& deviceLocales, IFileSystem& fileSystem,
                                         IFileSystem& encryptedFileSystem, const engine::IDeviceClock& clock)
    : m_languagesProvider(std::move(languagesProvider)),
      m_fileSystem(fileSystem),
      m_encryptedFileSystem(encryptedFileSystem),
      m_clock(clock) {
    SetCurrentLanguage(LoadPersistedLanguage(m_languagesProvider->GetRecommendedLanguage(deviceLocales.GetPreferredLocales())));
}

void LocalisationManager::SetCurrentLanguage(LanguagePtr language) {
    if (language == m_currentLanguage) return;
    m_currentLanguage = std::move(language);
    RefreshLocalisationManagers();
    LocaleChanged();
}

void LocalisationManager::RefreshLocalisationManagers() {
    const auto& culture =
        m_currentLanguage && m_currentLanguage->CultureInfo() ? m_currentLanguage->CultureInfo() : CultureInfo::InvariantCulture();
    m_texts.LoadAssets(m_currentLanguage, m_languagesProvider->BaseLanguage());
    m_dates.CurrentCultureInfo = culture;
    m_times.LoadAssets(m_currentLanguage);
    m_numbers.CurrentCultureInfo = culture;
    m_numbers.FormatDoubleToString(0);  // warms up ICU, whose first formatted number takes milliseconds
}

LanguagePtr LocalisationManager::GetLanguageWithCode(std::string_view code) const { return m_languagesProvider->FindLanguage(code); }

void LocalisationManager::SavePersistedLanguage() { PersistLanguage(m_currentLanguage ? m_currentLanguage->LanguageCode() : ""); }
void LocalisationManager::DeletePersistedLanguage() { PersistLanguage(""); }

void LocalisationManager::PersistLanguage(const std::string& code) {
    DataStoreManager records(m_fileSystem, m_encryptedFileSystem);
    records.RegisterPlayerStorage<LanguageDataStore>(m_clock)->SetLanguage(code);
    records.Commit<LanguageDataStore>();
}

LanguagePtr LocalisationManager::LoadPersistedLanguage(LanguagePtr fallback) const {
    DataStoreManager records(m_fileSystem, m_encryptedFileSystem);
    const LanguagePtr saved = GetLanguageWithCode(records.RegisterPlayerStorage<LanguageDataStore>(m_clock)->Language());
    return saved ? saved : fallback;
}

}  // namespace foundation
