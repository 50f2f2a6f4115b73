#pragma once

#include <optional>
#include <string>

#include "kit/content/variants/permutation_set.h"

namespace engine {
class Folders;
class Preferences;
}  // namespace engine

namespace content {

// A content quality that somebody has chosen for this device by hand, kept between runs; and where the file lies by
// which the game finds the quality of other devices.
struct GameClientQualityUtils {
    static constexpr std::string_view k_contentQualityOverrideKey = "ContentQualityOverride";
    static constexpr ContentQuality k_defaultQuality = ContentQuality::Medium;
    static constexpr ContentQuality k_highestQuality = ContentQuality::High;
    static constexpr ContentQuality k_defaultEditorQuality = ContentQuality::High;
    static constexpr ContentLocale k_defaultEditorLocale = ContentLocale::English;

    static std::optional<ContentQuality> TryGetQualityOverride(const engine::Preferences& preferences);
    static void SetQualityOverride(engine::Preferences& preferences, ContentQuality quality);
    static void ClearQualityOverride(engine::Preferences& preferences);

    static std::string GetClientQualityInfoFileName(ContentPlatform platform);
    static std::string GetClientQualityInfoResourcesPath(ContentPlatform platform);
    static std::string GetClientQualityInfoPersistentDataPath(const engine::Folders& folders, ContentPlatform platform);

    static PermutationSet CreateDefaultEditorPermutationSet();
};

}  // namespace content
