#include "kit/content/variants/game_client_quality_utils.h"

#include "engine/app/folders.h"
#include "engine/app/preferences.h"
#include "engine/base/enum_names.h"

namespace content {

std::optional<ContentQuality> GameClientQualityUtils::TryGetQualityOverride(const engine::Preferences& preferences) {
    const std::string stored = preferences.GetText(k_contentQualityOverrideKey);
    for (const ContentQuality quality : engine::EnumValues<ContentQuality>()) {
        if (engine::EnumName(quality) == stored) return quality;
    }
    return std::nullopt;
}

void GameClientQualityUtils::SetQualityOverride(engine::Preferences& preferences, ContentQuality quality) {
    preferences.Set(k_contentQualityOverrideKey, engine::EnumName(quality));
    preferences.Save();
}

void GameClientQualityUtils::ClearQualityOverride(engine::Preferences& preferences) {
    preferences.Delete(k_contentQualityOverrideKey);
    preferences.Save();
}

std::string GameClientQualityUtils::GetClientQualityInfoFileName(ContentPlatform platform) {
    return "ClientQuality" + engine::EnumName(platform) + ".json";
}

std::string GameClientQualityUtils::GetClientQualityInfoResourcesPath(ContentPlatform platform) {
    return "ClientQuality/ClientQuality" + engine::EnumName(platform);
}

std::string GameClientQualityUtils::GetClientQualityInfoPersistentDataPath(const engine::Folders& folders, ContentPlatform platform) {
    return folders.PersistentData() + "/ClientQuality/" + GetClientQualityInfoFileName(platform);
}

PermutationSet GameClientQualityUtils::CreateDefaultEditorPermutationSet() {
    PermutationSet set;
    set.Version().SetName(VersionUtils::CurrentVersion());
    set.Platform().SetName(PlatformUtils::GetPermutationForContentPlatform(PlatformUtils::NativePlatform));
    set.Quality().SetName(QualityUtils::GetPermutationForContentQuality(k_defaultEditorQuality));
    set.Locale().SetName(LocaleUtils::GetPermutationForContentLocale(k_defaultEditorLocale));
    return set;
}

}  // namespace content
