#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/listeners.h"
#include "engine/base/ordered.h"
#include "engine/base/ref.h"

namespace tutorial {

class GameFTUEStepInstance;

enum class FTUECourseStateEnum { Dormant, AwaitingActivation, Active, Complete, Postponed, Expired, Abandoned };

// How far the player has come in one course of the tutorial.
class IFTUECourseProgress {
public:
    virtual ~IFTUECourseProgress() = default;

    FTUECourseStateEnum State = FTUECourseStateEnum::Dormant;

    // The index of the block, a group of steps, that the player is in; -1 before the first.
    virtual int CurrentBlockIndex() const = 0;
    virtual std::optional<int> TryGetBlockIndexFromName(std::string_view name) const = 0;
    engine::Listeners<const GameFTUEStepInstance&> OnStepCompletedEvent;

    // Counts the course as complete for this run only: nothing is saved, and its block runs on. An error for a course that is neither
    // active nor complete.
    virtual void TryComplete() = 0;
    // Takes off the screen what the course shows, and stops listening.
    virtual void Destroy() = 0;
};

// The courses that have been loaded for an account, by their keys. They save what they need themselves.
class GameAccountFTUEProgress {
public:
    // Adds a course; false when its key is taken.
    bool AddCourseProgress(std::string_view key, std::shared_ptr<IFTUECourseProgress> progress) {
        return m_courses.TryAdd(key, std::move(progress));
    }
    engine::Maybe<IFTUECourseProgress> TryGetCourseProgress(std::string_view key) const {
        const auto* const found = m_courses.Find(key);
        return found ? found->get() : nullptr;
    }
    bool RemoveCourseProgress(std::string_view key) { return m_courses.Remove(key); }
    std::vector<std::string> GetAllCourseProgressKeys() const;

    void TryCompleteAll();

private:
    engine::OrderedMap<std::string, std::shared_ptr<IFTUECourseProgress>> m_courses;
};

}  // namespace tutorial
