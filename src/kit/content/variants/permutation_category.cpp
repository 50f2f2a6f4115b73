#include "kit/content/variants/permutation_category.h"

#include "engine/base/text.h"

namespace content {

namespace {

constexpr std::string_view k_platformNames[] = {"IOS", "ANDROID", "WINDOWS", "OSX", "TVOS", "WEBGL", "", "LINUX"};
constexpr std::string_view k_qualityNames[] = {"HI", "ME", "LO"};
constexpr std::string_view k_localeNames[] = {"EN", "FR", "FR-CA", "IT",     "DE",     "ES", "ES419", "PTBR",
                                              "RU", "KO", "JA",    "ZHHANS", "ZHHANT", "TR", "NL"};
constexpr std::string_view k_nativeName = "NATIVE";

template <class E, std::size_t Count>
std::string NameOf(E value, const std::string_view (&names)[Count]) {
    const auto place = static_cast<std::size_t>(value);
    return place < Count ? std::string(names[place]) : std::string();
}

template <std::size_t Count>
std::vector<std::string> ValidNames(const std::string_view (&names)[Count], std::string_view universalName) {
    std::vector<std::string> valid;
    for (const std::string_view name : names) {
        if (!name.empty()) valid.emplace_back(name);
    }
    if (!universalName.empty()) valid.emplace_back(universalName);
    return valid;
}

}  // namespace

std::string PlatformUtils::GetPermutationForContentPlatform(ContentPlatform platform) { return NameOf(platform, k_platformNames); }

ContentPlatform PlatformUtils::GetContentPlatformForPermutation(std::string_view name) {
    if (name == k_nativeName) return NativePlatform;
    const auto found = std::find(std::begin(k_platformNames), std::end(k_platformNames), name);
    if (name.empty() || found == std::end(k_platformNames)) return ContentPlatform::InvalidPlatform;
    return static_cast<ContentPlatform>(found - std::begin(k_platformNames));
}

std::string QualityUtils::GetPermutationForContentQuality(ContentQuality quality) { return NameOf(quality, k_qualityNames); }

std::string LocaleUtils::GetPermutationForContentLocale(ContentLocale locale) { return NameOf(locale, k_localeNames); }

bool PermutationCategory::IsNameValid(std::string_view name, bool includeFilterValues) const {
    return IsNameOnListOrUniversal(name, GetValidNames(false), includeFilterValues);
}

bool PermutationCategory::IsNameOnListOrUniversal(std::string_view name, const std::vector<std::string>& names,
                                                  bool includeFilterValues) const {
    if (name.empty()) return false;
    if (name == UniversalPermutationName() || std::find(names.begin(), names.end(), name) != names.end()) return true;
    return includeFilterValues && IsFilterName(name);
}

std::vector<std::string> VersionPermutationCategory::GetValidNames(bool) const { return {VersionUtils::CurrentVersion()}; }

bool VersionPermutationCategory::IsNameValid(std::string_view name, bool includeFilterValues) const {
    if (name.starts_with('V')) {
        const auto version = engine::ParseInt(name.substr(1));
        if (version && *version > 0 && *version <= k_currentVersion) return true;
    }
    return includeFilterValues && IsFilterName(name);
}

std::vector<std::string> PlatformPermutationCategory::GetValidNames(bool includeUniversal) const {
    return ValidNames(k_platformNames, includeUniversal ? UniversalPermutationName() : std::string_view());
}

std::string PlatformPermutationCategory::ProcessName(std::string_view name) const {
    return name == k_nativeName ? PlatformUtils::GetPermutationForContentPlatform(PlatformUtils::NativePlatform) : std::string(name);
}

std::vector<std::string> QualityPermutationCategory::GetValidNames(bool includeUniversal) const {
    return ValidNames(k_qualityNames, includeUniversal ? UniversalPermutationName() : std::string_view());
}

std::vector<std::string> LocalePermutationCategory::GetValidNames(bool includeUniversal) const {
    return ValidNames(k_localeNames, includeUniversal ? UniversalPermutationName() : std::string_view());
}

}  // namespace content
