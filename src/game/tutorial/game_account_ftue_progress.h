#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/base/listeners.h"
#include "engine/base/ordered.h"
#include "engine/base/ref.h"

namespace tutorial {

struct GameFTUEStepInstance;

enum class FTUECourseStateEnum { Dormant, AwaitingActivation, Active, Complete, Postponed, Expired, Abandoned };

// How far the player has come in one course of the tutorial.
class IFTUECourseProgress {
public:
    virtual ~IFTUECourseProgress() = default;

    FTUECourseStateEnum State = FTUECourseStateEnum::Dormant;

    // -1 before the first.
    virtual int CurrentBlockIndex() const = 0;
    virtual std::optional<int> TryGetBlockIndexFromName(std::string_view name) const = 0;
    engine::Listeners<const GameFTUEStepInstance&> OnStepCompletedEvent;
};

// The courses that have been loaded for an account, by their keys. They save what they need themselves.
class GameAccountFTUEProgress {
public:
    engine::OrderedMap<std::string, std::shared_ptr<IFTUECourseProgress>> Courses;

    engine::Maybe<IFTUECourseProgress> TryGetCourseProgress(std::string_view key) const {
        const auto* const found = Courses.Find(key);
        return found ? found->get() : nullptr;
    }
};

}  // namespace tutorial
