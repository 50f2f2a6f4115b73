#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace content {

enum class ContentPlatform { iOS, Android, Windows, OSX, tvOS, WebGL, InvalidPlatform, Linux };
enum class ContentQuality { High, Medium, Low };
enum class ContentLocale {
    English,
    French,
    FrenchCanadian,
    Italian,
    German,
    Spanish,
    SpanishLatinAmerican,
    PortugueseBrazilian,
    Russian,
    Korean,
    Japanese,
    ChineseSimplified,
    ChineseTraditional,
    Turkish,
    Dutch
};

// What each value is called in pack names; the empty text for a value that has no name.
struct PlatformUtils {
    static constexpr ContentPlatform NativePlatform = ContentPlatform::Android;

    static std::string GetPermutationForContentPlatform(ContentPlatform platform);
    static ContentPlatform GetContentPlatformForPermutation(std::string_view name);
};
struct QualityUtils {
    static std::string GetPermutationForContentQuality(ContentQuality quality);
    static ContentQuality Lowest(ContentQuality a, ContentQuality b) { return a > b ? a : b; }
    static ContentQuality Highest(ContentQuality a, ContentQuality b) { return a < b ? a : b; }
};
struct LocaleUtils {
    static constexpr ContentLocale k_defaultLocale = ContentLocale::English;

    static std::string GetPermutationForContentLocale(ContentLocale locale);
};
struct VersionUtils {
    static constexpr int k_currentIntegerVersion = 1;

    static std::string GetNameForIntegerVersion(int version) { return "V" + std::to_string(version); }
    static std::string CurrentVersion() { return GetNameForIntegerVersion(k_currentIntegerVersion); }
};

// One of the four ways in which packs are made for kinds of clients: version, platform, quality and locale.
class PermutationCategory {
public:
    virtual ~PermutationCategory() = default;

    virtual std::string_view CategoryName() const = 0;
    // The letter that folders named after a value begin with: "P" in P_ANDROID.
    virtual std::string_view CategorySymbol() const = 0;
    // The name that stands for every value; empty when there is none.
    virtual std::string_view UniversalPermutationName() const { return {}; }
    virtual std::string_view DefaultPermutationName() const { return {}; }
    virtual std::vector<std::string> GetValidNames(bool includeUniversal) const = 0;
    // Filter values are the wildcards "*" and "**".
    virtual bool IsNameValid(std::string_view name, bool includeFilterValues) const;
    // The form in which a name is stored.
    virtual std::string ProcessName(std::string_view name) const { return std::string(name); }

    bool HasUniversalPermutation() const { return !UniversalPermutationName().empty(); }
    bool HasDefaultPermutation() const { return !DefaultPermutationName().empty(); }
    static bool IsFilterName(std::string_view name) { return name == "*" || name == "**"; }

protected:
    bool IsNameOnListOrUniversal(std::string_view name, const std::vector<std::string>& names, bool includeFilterValues) const;
};

class VersionPermutationCategory : public PermutationCategory {
public:
    static constexpr int k_currentVersion = 1;

    std::string_view CategoryName() const override { return "Version"; }
    std::string_view CategorySymbol() const override { return "V"; }
    std::string_view DefaultPermutationName() const override { return "V1"; }
    std::vector<std::string> GetValidNames(bool includeUniversal) const override;
    bool IsNameValid(std::string_view name, bool includeFilterValues) const override;
};

class PlatformPermutationCategory : public PermutationCategory {
public:
    std::string_view CategoryName() const override { return "Platform"; }
    std::string_view CategorySymbol() const override { return "P"; }
    std::string_view UniversalPermutationName() const override { return "ALL"; }
    std::vector<std::string> GetValidNames(bool includeUniversal) const override;
    // "NATIVE" becomes the name of this client's own platform.
    std::string ProcessName(std::string_view name) const override;
};

class QualityPermutationCategory : public PermutationCategory {
public:
    std::string_view CategoryName() const override { return "Quality"; }
    std::string_view CategorySymbol() const override { return "Q"; }
    std::string_view UniversalPermutationName() const override { return "ANY"; }
    std::vector<std::string> GetValidNames(bool includeUniversal) const override;
};

class LocalePermutationCategory : public PermutationCategory {
public:
    std::string_view CategoryName() const override { return "Locale"; }
    std::string_view CategorySymbol() const override { return "L"; }
    std::string_view UniversalPermutationName() const override { return "UNI"; }
    std::vector<std::string> GetValidNames(bool includeUniversal) const override;
};

}  // namespace content
