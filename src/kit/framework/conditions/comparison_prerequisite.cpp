#include "kit/framework/conditions/comparison_prerequisite.h"

#include "engine/base/enum_names.h"
#include "engine/base/type_name.h"
#include "engine/data/fields.h"
#include "kit/foundation/log_utils.h"

namespace framework {

namespace {

// Data leaves a weight out when it is 1.
class WeightForm {
public:
    static void Read(float& target, const engine::Value& from, engine::DataReader& reader) {
        engine::DataForm<float>::Read(target, from, reader);
    }
    static engine::Value Write(const float& source, engine::FieldStyle style) {
        return source == 1 ? engine::Value() : engine::DataForm<float>::Write(source, style);
    }
};
const engine::detail::TypedData<float, WeightForm> s_weightForm;

float Share(double way, double length) { return length == 0 ? 1 : std::clamp(static_cast<float>(way / length), 0.f, 1.f); }

float Progress(int base, int target, int current, bool addEpsilonToTarget) {
    const double end = static_cast<double>(target) + (addEpsilonToTarget ? 1 : 0);
    return Share(static_cast<double>(current) - base, end - base);
}

float Progress(double base, double target, double current, bool) { return Share(current - base, target - base); }

float Progress(engine::DateTime base, engine::DateTime target, engine::DateTime current, bool addEpsilonToTarget) {
    const engine::TimeSpan step = engine::TimeSpan::Seconds(addEpsilonToTarget ? 1 : 0);
    return Share(static_cast<double>((current - base).ticks), static_cast<double>((target - base + step).ticks));
}

}  // namespace

void WarnOfMissingValue(const IPrerequisite& condition, std::string_view value) {
    foundation::LogUtils::WarningLog(
        fmt::format("{}: Failed to determine {} value, returning false", engine::SimpleTypeName(typeid(condition)), value));
}

template <class T>
void ComparisonPrerequisiteBase<T>::Describe(engine::Fields& f) {
    f("ComparisonBaseValue", m_comparisonBaseValue, engine::FieldStyle::OmitDefault);
    f("ProgressWeight", m_progressWeight, s_weightForm, engine::FieldStyle::OmitNull);
}

template <class T>
auto ComparisonPrerequisiteBase<T>::FindValues(const PrerequisitePackage& parameters) const -> std::optional<Values> {
    const std::optional<T> first = FirstValue(parameters);
    if (!first) {
        WarnOfMissingValue(*this, "first");
        return std::nullopt;
    }
    const std::optional<T> second = SecondValue(parameters);
    if (!second) {
        WarnOfMissingValue(*this, "second");
        return std::nullopt;
    }
    return Values{*first, *second};
}

template <class T>
std::optional<bool> ComparisonPrerequisiteBase<T>::Compare(const Values& values) const {
    const auto& [first, second] = values;
    switch (ComparisonType()) {
        case ComparisonEnum::Never: return false;
        case ComparisonEnum::Less: return first < second;
        case ComparisonEnum::Equal: return first == second;
        case ComparisonEnum::LessEqual: return first <= second;
        case ComparisonEnum::Greater: return first > second;
        case ComparisonEnum::GreaterEqual: return first >= second;
        case ComparisonEnum::Always: return true;
        default:
            foundation::LogUtils::ErrorLog("Cannot evaluate comparison " + engine::EnumName(ComparisonType()) + ", returning false", true);
            return std::nullopt;
    }
}

template <class T>
bool ComparisonPrerequisiteBase<T>::IsMet(const PrerequisitePackage& parameters) const {
    const auto values = FindValues(parameters);
    return values && Compare(*values).value_or(false);
}

template <class T>
auto ComparisonPrerequisiteBase<T>::TryGetProgress(const PrerequisitePackage& parameters) const -> std::optional<Progress> {
    const auto values = FindValues(parameters);
    if (!values) return std::nullopt;
    const std::optional<bool> met = Compare(*values);
    if (!met) return std::nullopt;

    const ComparisonEnum type = ComparisonType();
    if (type == ComparisonEnum::Never || type == ComparisonEnum::Always) return Progress{*met, *met ? 1.f : 0.f};
    const bool isStrict = type == ComparisonEnum::Less || type == ComparisonEnum::Greater;
    return Progress{*met, NormalizedProgressFromBaseToTarget(m_comparisonBaseValue, values->second, values->first, isStrict)};
}

template <class T>
float ComparisonPrerequisiteBase<T>::NormalizedProgressFromBaseToTarget(T base, T target, T current, bool addEpsilonToTarget) {
    return framework::Progress(base, target, current, addEpsilonToTarget);
}

template class ComparisonPrerequisiteBase<int>;
template class ComparisonPrerequisiteBase<double>;
template class ComparisonPrerequisiteBase<engine::DateTime>;

}  // namespace framework
