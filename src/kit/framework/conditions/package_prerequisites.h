#pragma once

#include <string>

#include "kit/content/variants/permutation_category.h"
#include "kit/framework/conditions/comparison_prerequisite.h"

namespace framework {

// Compares a number of the package with a target.
class PackageIntComparisonPrerequisite : public IntComparisonPrerequisiteBase {
public:
    static constexpr const char* k_typeName = "Quorvel.Framework.Prerequisites.PackageIntComparisonPrerequisite";
    std::optional<int> FirstValue(const PrerequisitePackage& parameters) const override { return parameters.GetInt(m_packageKey); }
    std::optional<int> SecondValue(const PrerequisitePackage&) const override { return m_target; }
    ComparisonEnum ComparisonType() const override { return m_comparison; }
    void Describe(engine::Fields& f) override;

private:
    int m_target = 0;
    std::string m_packageKey;
    ComparisonEnum m_comparison{};
};

// Compares a flag of the package with a target.
class PackageBoolComparisonPrerequisite : public IPrerequisite {
public:
    static constexpr const char* k_typeName = "Quorvel.Framework.Prerequisites.PackageBoolComparisonPrerequisite";
    enum class ComparisonEnum { Equal, NotEqual };

    bool IsMet(const PrerequisitePackage& parameters) const override;
    void Describe(engine::Fields& f) override;

private:
    bool m_target = false;
    std::string m_packageKey;
    ComparisonEnum m_comparison{};
};

// Looks for the target in a text of the package.
class PackageStringCheckPrerequisite : public IPrerequisite {
public:
    static constexpr const char* k_typeName = "Quorvel.Framework.Prerequisites.PackageStringCheckPrerequisite";
    enum class ComparisonEnum { Equal, NotEqual, Contains, DoesNotContain };

    bool IsMet(const PrerequisitePackage& parameters) const override;
    void Describe(engine::Fields& f) override;

private:
    std::string m_target;
    std::string m_packageKey;
    ComparisonEnum m_comparison{};
};

// How the two conditions below compare, by number in data. Both know Equal and NotEqual, the first one also Always; with any other they
// aren't met.
enum class DeviceComparison { Disabled, Never, Less, Equal, LessEqual, Greater, NotEqual, GreaterEqual, Always };

// Compares the platform that the game runs on, by its number in data.
class ApplicationPlatformPrerequisite : public IPrerequisite {
public:
    static constexpr const char* k_typeName = "Quorvel.Framework.Prerequisites.ApplicationPlatformPrerequisite";
    static constexpr int k_android = 11;

    bool IsMet(const PrerequisitePackage& parameters) const override;
    void Describe(engine::Fields& f) override;

private:
    int m_platform = 0;
    DeviceComparison m_comparison{};
};

// Compares the quality of pictures that suits the device. Where it is unknown, it differs from every one.
class ContentQualityPrerequisite : public IPrerequisite {
public:
    static constexpr const char* k_typeName = "Quorvel.Game.Prerequisites.ContentQualityPrerequisite";
    static constexpr const char* k_contentQuality = "ContentQuality";

    bool IsMet(const PrerequisitePackage& parameters) const override;
    void Describe(engine::Fields& f) override;

private:
    content::ContentQuality m_contentQuality{};
    DeviceComparison m_comparison{};
};

}  // namespace framework
