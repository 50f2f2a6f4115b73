#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/base/list.h"
#include "game/tutorial/augmentations/ftue_augmentation.h"
#include "kit/framework/conditions/prerequisite.h"

namespace tutorial {

class FTUEAugmentationFactory;

// The lists of conditions that a course, block or step has, in the order in which they are asked when several are met at once.
enum class FTUEListKind { Activation, Expiry, Postponement, Retry, Abandonment, Completion };

// What the files of courses, blocks and steps have in common. An empty list of conditions is met at once. One that the file lacks
// is never met, except "Activation", which then is met at once.
struct FTUEInfoBase {
    std::string Name;
    std::optional<framework::PrerequisiteCollection> Activation, Expiry, Postponement, Retry, Abandonment, Completion;

    const std::optional<framework::PrerequisiteCollection>& Prerequisites(FTUEListKind kind) const;
    void Describe(engine::Fields& f);
};

struct FTUEStepAugmentationInfo {
    engine::List<std::shared_ptr<IFTUEAugmentationInfo>> Info;
    bool ClearExistingAugmentationsOnEntry = false;  // removes what earlier steps of the block have left
    bool PersistAugmentationsOnExit = false;         // keeps this step's augmentations until the block ends
    engine::List<std::shared_ptr<IFTUEAugmentation>> Augmentations;

    void Describe(engine::Fields& f);
};

struct FTUEStepInfo : FTUEInfoBase {
    std::optional<FTUEStepAugmentationInfo> AugmentationInfo;

    void Describe(engine::Fields& f);
};

struct FTUEFullBlockInfo : FTUEInfoBase {
    engine::List<FTUEStepInfo> Steps;

    void CreateAugmentations(const FTUEAugmentationFactory& factory);
    void Describe(engine::Fields& f);
};

struct FTUECourseInfo : FTUEInfoBase {
    engine::List<std::string> Blocks;

    std::optional<int> TryGetBlockIndexFromName(std::string_view name) const;
    void Describe(engine::Fields& f);
};

struct GameFTUEUtils {
    // Saved in place of a block's name when the course is complete.
    static constexpr const char* k_courseEndBlockKey = "!!!";

    static std::string GetVirtualPathForCourse(const std::string& key) { return "FTUE/COURSES/" + key + "/"; }
    static std::string GetVirtualPathForCourseInfo(const std::string& key, const std::string& suffix) {
        return GetVirtualPathForCourse(key) + "CourseInfo" + suffix + ".json";
    }
    static std::string GetVirtualPathForCourseBlockInfo(const std::string& course, const std::string& block) {
        return GetVirtualPathForCourse(course) + "BlockInfo_" + block + ".json";
    }
};

}  // namespace tutorial
