#pragma once

#include "rules/conditions/types/logic_prerequisites.h"

namespace conditions {

// Compares the block of a tutorial's course that the player is in with a named one.
class FTUECourseProgressPrerequisite : public GameComparisonPrerequisite<int> {
public:
    static constexpr const char* k_typeName = "Quorvel.Game.Prerequisites.FTUECourseProgressPrerequisite";
    std::string Course, Block;

    std::optional<int> FirstValue(const framework::PrerequisitePackage& parameters) const override;
    std::optional<int> SecondValue(const framework::PrerequisitePackage& parameters) const override;
    void Describe(engine::Fields& f) override;
};

}  // namespace conditions
