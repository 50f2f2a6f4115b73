#pragma once

#include <compare>
#include <optional>
#include <string_view>

#include "engine/base/date_time.h"
#include "kit/framework/conditions/prerequisite.h"

namespace framework {

enum class ComparisonEnum { Never, Less, Equal, LessEqual, Greater, NotEqual, GreaterEqual, Always };

// Logs that a condition isn't met for want of its "first" or "second" value.
void WarnOfMissingValue(const IPrerequisite& condition, std::string_view value);

// How far a condition has come, for progress bars. The weight is its share among several.
class IPrerequisiteProgress {
public:
    struct Progress {
        bool met;
        float share;  // 0 to 1
    };

    virtual ~IPrerequisiteProgress() = default;
    // How far the condition has come; none when it cannot be told.
    virtual std::optional<Progress> TryGetProgress(const PrerequisitePackage& parameters) const = 0;
    virtual float ProgressWeight() const = 0;
};

// Compares a present value of the game with a target. Progress is measured from a base value to the target. A value that is
// missing, and NotEqual, leave it unmet and are logged.
template <class T>
class ComparisonPrerequisiteBase : public IPrerequisite, public IPrerequisiteProgress {
public:
    virtual std::optional<T> FirstValue(const PrerequisitePackage& parameters) const = 0;
    virtual std::optional<T> SecondValue(const PrerequisitePackage& parameters) const = 0;
    virtual ComparisonEnum ComparisonType() const = 0;

    bool IsMet(const PrerequisitePackage& parameters) const override;
    std::optional<Progress> TryGetProgress(const PrerequisitePackage& parameters) const override;
    float ProgressWeight() const override { return m_progressWeight; }
    const T& ComparisonBaseValue() const { return m_comparisonBaseValue; }

    void Describe(engine::Fields& f) override;

    // The share of the way from base to target. Where the comparison is strict, the target lies one step further.
    static float NormalizedProgressFromBaseToTarget(T base, T target, T current, bool addEpsilonToTarget);

private:
    struct Values {
        T first, second;
    };
    std::optional<Values> FindValues(const PrerequisitePackage& parameters) const;
    // Whether the comparison holds; none when it cannot be evaluated.
    std::optional<bool> Compare(const Values& values) const;

    T m_comparisonBaseValue{};
    float m_progressWeight = 1;
};

extern template class ComparisonPrerequisiteBase<int>;
extern template class ComparisonPrerequisiteBase<double>;
extern template class ComparisonPrerequisiteBase<engine::DateTime>;

using IntComparisonPrerequisiteBase = ComparisonPrerequisiteBase<int>;
using TimeComparisonPrerequisiteBase = ComparisonPrerequisiteBase<engine::DateTime>;

}  // namespace framework
