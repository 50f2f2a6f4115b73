#pragma once

#include "kit/framework/conditions/comparison_prerequisite.h"

namespace conditions {

class AlwaysFalsePrerequisite : public framework::IPrerequisite {
public:
    static constexpr const char* k_typeName = "Quorvel.Game.Services.Prerequisites.AlwaysFalsePrerequisite";
    bool IsMet(const framework::PrerequisitePackage&) const override { return false; }
};

// Met when all of its conditions are, or when it has none.
class ANDPrerequisite : public framework::IPrerequisite {
public:
    static constexpr const char* k_typeName = "Quorvel.Game.Services.Prerequisites.ANDPrerequisite";
    framework::PrerequisiteCollection Prerequisites;

    bool IsMet(const framework::PrerequisitePackage& parameters) const override { return Prerequisites.CheckPrerequisites(parameters); }
    void Describe(engine::Fields& f) override;
};

// Base of the conditions that compare by the operator in their data.
template <class T>
class GameComparisonPrerequisite : public framework::ComparisonPrerequisiteBase<T> {
public:
    framework::ComparisonEnum ComparisonType() const override { return m_comparison; }
    void Describe(engine::Fields& f) override;

private:
    framework::ComparisonEnum m_comparison{};
};

extern template class GameComparisonPrerequisite<int>;
extern template class GameComparisonPrerequisite<double>;
extern template class GameComparisonPrerequisite<engine::DateTime>;

}  // namespace conditions
