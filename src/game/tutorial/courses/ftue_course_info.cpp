/*
 * Names the data fields of courses, blocks and steps, and builds a block's augmentations from the
 * infos that were read. The machines reach the conditions by kind through Prerequisites.
 * CreateAugmentations has to run once after a block is read and before its steps start, for it
 * fills the lists from which the steps apply their augmentations.
 */
#include "game/tutorial/courses/ftue_course_info.h"

#include <array>

#include "engine/data/fields.h"
#include "game/tutorial/augmentations/ftue_augmentation_factory.h"

namespace tutorial {

const std::optional<framework::PrerequisiteCollection>& FTUEInfoBase::Prerequisites(FTUEListKind kind) const {
    // The array has to keep the order of FTUEListKind, since the kind is the index: Retry is 3 and
    // gets the fourth entry.
    return *std::array{&Activation, &Expiry, &Postponement, &Retry, &Abandonment, &Completion}.at(static_cast<std::size_t>(kind));
}

void FTUEInfoBase::Describe(engine::Fields& f) {
    f("Name", Name)("Activation", Activation)("Expiry", Expiry)("Postponement", Postponement);
    f("Abandonment", Abandonment)("Retry", Retry)("Completion", Completion);
}

void FTUEStepAugmentationInfo::Describe(engine::Fields& f) {
    f("Info", Info)("ClearOnEntry", ClearExistingAugmentationsOnEntry)("PersistOnExit", PersistAugmentationsOnExit);
}

void FTUEStepInfo::Describe(engine::Fields& f) {
    FTUEInfoBase::Describe(f);
    f("Augmentations", AugmentationInfo);
}

void FTUEFullBlockInfo::CreateAugmentations(const FTUEAugmentationFactory& factory) {
    for (FTUEStepInfo& step : Steps) {
        if (!step.AugmentationInfo) continue;
        for (const auto& info : step.AugmentationInfo->Info) {
            // One entry without a type fails the whole block: the error ends both loops, and
            // TryLoadBlock then returns nothing.
            if (!info) throw engine::Error("The step " + step.Name + " has an augmentation without a type");
            step.AugmentationInfo->Augmentations.Add(factory.CreateAugmentationForInfo(*info));
        }
    }
}

void FTUEFullBlockInfo::Describe(engine::Fields& f) {
    FTUEInfoBase::Describe(f);
    f("Steps", Steps);
}

std::optional<int> FTUECourseInfo::TryGetBlockIndexFromName(std::string_view name) const {
    const int index = Blocks.IndexOf(std::string(name));
    return index < 0 ? std::nullopt : std::optional(index);
}

void FTUECourseInfo::Describe(engine::Fields& f) {
    FTUEInfoBase::Describe(f);
    f("Blocks", Blocks);
}

}  // namespace tutorial
