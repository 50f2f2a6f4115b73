/*
 * Supplies the two sides of a comparison of tutorial blocks: the index of the block that the
 * player is in, and the index of the block named in the data. Both are read from the player's
 * progress in the same course, so they count in the same order.
 */
#include "rules/conditions/types/ftue_course_progress_prerequisite.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "rules/account/game_account.h"
#include "rules/conditions/game_prerequisite_package.h"
#include "rules/tutorial/game_account_ftue_progress.h"

namespace conditions {

static const engine::Registered<FTUECourseProgressPrerequisite> s_ftueCourseProgress;

std::optional<int> FTUECourseProgressPrerequisite::FirstValue(const framework::PrerequisitePackage& parameters) const {
    const auto account = AccountIn(parameters);
    if (!account) return std::nullopt;
    const auto progress = account->Facet<tutorial::GameAccountFTUEProgress>().TryGetCourseProgress(Course);
    // A course without progress counts as -1, which lies before a first block at index 0.
    return progress ? progress->CurrentBlockIndex() : -1;
}

std::optional<int> FTUECourseProgressPrerequisite::SecondValue(const framework::PrerequisitePackage& parameters) const {
    const auto account = AccountIn(parameters);
    const auto progress = account ? account->Facet<tutorial::GameAccountFTUEProgress>().TryGetCourseProgress(Course) : nullptr;
    // The name is resolved through the player's progress, so without an account or progress there
    // is no second value.
    return progress ? progress->TryGetBlockIndexFromName(Block) : std::nullopt;
}

void FTUECourseProgressPrerequisite::Describe(engine::Fields& f) {
    GameComparisonPrerequisite::Describe(f);
    f("Course", Course)("Block", Block);
}

}  // namespace conditions
