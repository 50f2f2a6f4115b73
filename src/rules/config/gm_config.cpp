#include "rules/config/gm_config.h"

#include "kit/foundation/texts/localisation_manager.h"

namespace config {

std::string GMConfig::DefaultLanguage() const {
    const auto texts = foundation::ServiceManager::Get<foundation::LocalisationManager>();
    std::string language = texts && texts->CurrentLanguage() ? texts->CurrentLanguage()->LanguageCode() : "en";
    std::ranges::replace(language, '_', '-');
    return language;
}

}  // namespace config
