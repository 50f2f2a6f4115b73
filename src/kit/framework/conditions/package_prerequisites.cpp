#include "kit/framework/conditions/package_prerequisites.h"

#include "engine/base/enum_names.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "kit/foundation/log_utils.h"

namespace framework {

using foundation::LogUtils;

namespace {

const engine::Registered<PackageIntComparisonPrerequisite> s_int;
const engine::Registered<PackageBoolComparisonPrerequisite> s_bool;
const engine::Registered<PackageStringCheckPrerequisite> s_string;
const engine::Registered<ApplicationPlatformPrerequisite> s_platform;
const engine::Registered<ContentQualityPrerequisite> s_quality;

template <class Comparison>
bool ReportUnknown(Comparison comparison) {
    LogUtils::ErrorLog("Cannot evaluate comparison " + engine::EnumName(comparison) + ", returning false", true);
    return false;
}

}  // namespace

void PackageIntComparisonPrerequisite::Describe(engine::Fields& f) {
    IntComparisonPrerequisiteBase::Describe(f);
    f("Target", m_target)("PackageKey", m_packageKey)("Comparison", m_comparison);
}

bool PackageBoolComparisonPrerequisite::IsMet(const PrerequisitePackage& parameters) const {
    const auto value = parameters.GetBool(m_packageKey);
    if (!value) {
        WarnOfMissingValue(*this, "first");
        return false;
    }
    switch (m_comparison) {
        case ComparisonEnum::Equal: return *value == m_target;
        case ComparisonEnum::NotEqual: return *value != m_target;
    }
    return ReportUnknown(m_comparison);
}

void PackageBoolComparisonPrerequisite::Describe(engine::Fields& f) {
    f("Target", m_target)("PackageKey", m_packageKey)("Comparison", m_comparison);
}

bool PackageStringCheckPrerequisite::IsMet(const PrerequisitePackage& parameters) const {
    const auto value = parameters.GetText(m_packageKey);
    if (!value) {
        WarnOfMissingValue(*this, "first");
        return false;
    }
    switch (m_comparison) {
        case ComparisonEnum::Equal: return *value == m_target;
        case ComparisonEnum::NotEqual: return *value != m_target;
        case ComparisonEnum::Contains: return value->find(m_target) != std::string::npos;
        case ComparisonEnum::DoesNotContain: return value->find(m_target) == std::string::npos;
    }
    return ReportUnknown(m_comparison);
}

void PackageStringCheckPrerequisite::Describe(engine::Fields& f) {
    f("Target", m_target)("PackageKey", m_packageKey)("Comparison", m_comparison, engine::FieldStyle::ByName);
}

bool ApplicationPlatformPrerequisite::IsMet(const PrerequisitePackage&) const {
    switch (m_comparison) {
        case DeviceComparison::Equal: return m_platform == k_android;
        case DeviceComparison::NotEqual: return m_platform != k_android;
        case DeviceComparison::Always: return true;
        default: return false;
    }
}

void ApplicationPlatformPrerequisite::Describe(engine::Fields& f) { f("Platform", m_platform)("Comparison", m_comparison); }

bool ContentQualityPrerequisite::IsMet(const PrerequisitePackage& parameters) const {
    const auto quality = parameters.GetEnum<content::ContentQuality>(k_contentQuality);
    if (m_comparison == DeviceComparison::NotEqual) return quality != m_contentQuality;
    return m_comparison == DeviceComparison::Equal && quality == m_contentQuality;
}

void ContentQualityPrerequisite::Describe(engine::Fields& f) { f("ContentQuality", m_contentQuality)("Comparison", m_comparison); }

}  // namespace framework
