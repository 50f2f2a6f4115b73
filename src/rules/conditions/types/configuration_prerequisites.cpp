// Conditions on one key of the configuration, which need not have a value.
#include <fmt/format.h>

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "kit/foundation/log_utils.h"
#include "kit/framework/conditions/comparison_prerequisite.h"
#include "rules/conditions/game_prerequisite_package.h"
#include "rules/config/game_configuration_service.h"

namespace conditions {

using framework::PrerequisitePackage;

namespace {

// Looks up one key and hands the result to Holds, so a subclass supplies just the test. Key is the
// enum that the key comes from, Value the type of what is configured.
template <class Key, class Value, class Comparison>
struct ConfigurationPrerequisiteBase : framework::IPrerequisite {
    Key m_key{};
    Value m_value{};
    Comparison m_comparison{};

    // Receives an empty optional when the key has no value; each subclass decides what that means.
    virtual bool Holds(const std::optional<Value>& configured) const = 0;
    bool IsMet(const PrerequisitePackage& parameters) const override {
        const auto service = parameters.Get<config::GameConfigurationService*>(GamePrerequisiteParamTypes::k_configurationService);
        // Without a service in the package the answer is false before Holds is asked, so even
        // Always is not met then.
        return service && Holds((*service)->TryGetValue(m_key));
    }
    [[noreturn]] void ReportUnknownComparison() const {
        foundation::LogUtils::ErrorLog(fmt::format("Cannot evaluate comparison {}, returning false", engine::EnumName(m_comparison)));
    }
    void Describe(engine::Fields& f) override { f("m_key", m_key)("m_value", m_value)("m_comparison", m_comparison); }
};

// Never is 0, which m_comparison starts with, so a condition whose comparison was not set is never
// met. No name stands for 4.
enum class FlagComparison { Never, Always, Equal, NotDefined, NotEqual = 5 };

struct BoolConfigurationPrerequisite : ConfigurationPrerequisiteBase<config::GameConfigurationBoolEnum, bool, FlagComparison> {
    static constexpr const char* k_typeName = "Game.Scripts.Services.Prerequisites.BoolConfigurationPrerequisite";

    // The order matters: Always and NotDefined have an answer for a key without a value too, so
    // they come before the check that rejects it. The lines after that check may dereference
    // configured.
    bool Holds(const std::optional<bool>& configured) const override {
        if (m_comparison == FlagComparison::Always) return true;
        // m_value turns the question round: true asks for a key without a value, false for a key
        // that has one, even if that one is false.
        if (m_comparison == FlagComparison::NotDefined) return m_value != configured.has_value();
        if (!configured || m_comparison == FlagComparison::Never) return false;
        if (m_comparison == FlagComparison::Equal) return *configured == m_value;
        if (m_comparison == FlagComparison::NotEqual) return *configured != m_value;
        ReportUnknownComparison();
    }
};

struct IntConfigurationPrerequisite : ConfigurationPrerequisiteBase<config::GameConfigurationIntEnum, int, framework::ComparisonEnum> {
    static constexpr const char* k_typeName = "Game.Scripts.Services.Prerequisites.IntConfigurationPrerequisite";

    bool Holds(const std::optional<int>& configured) const override {
        using enum framework::ComparisonEnum;
        // A missing value does not count as 0: both NotEqual 5 and Less 5 fail for it.
        if (!configured) return m_comparison == Always;
        switch (m_comparison) {
            case Never: return false;
            case Less: return *configured < m_value;
            case Equal: return *configured == m_value;
            case LessEqual: return *configured <= m_value;
            case Greater: return *configured > m_value;
            case NotEqual: return *configured != m_value;
            case GreaterEqual: return *configured >= m_value;
            case Always: return true;
        }
        ReportUnknownComparison();
    }
};

// How a text of the configuration is tested. "Exists" means that the key has exactly the stated value.
enum class TextComparison { Exists, DoesNotExist };

struct StringConfigurationPrerequisite : ConfigurationPrerequisiteBase<config::GameConfigurationStringEnum, std::string, TextComparison> {
    static constexpr const char* k_typeName = "Game.Scripts.Services.Prerequisites.StringConfigurationPrerequisite";

    bool Holds(const std::optional<std::string>& configured) const override {
        // An empty optional equals no string, so DoesNotExist is met by a missing key and also by
        // a different text: with m_value "a", a configured "b" meets it.
        return m_comparison == (configured == m_value ? TextComparison::Exists : TextComparison::DoesNotExist);
    }
};

// The structs above are in an unnamed namespace, so other files cannot name them; a new kind needs
// its own line here.
const engine::Registered<BoolConfigurationPrerequisite> s_boolConfiguration;
const engine::Registered<IntConfigurationPrerequisite> s_intConfiguration;
const engine::Registered<StringConfigurationPrerequisite> s_stringConfiguration;

}  // namespace

}  // namespace conditions
