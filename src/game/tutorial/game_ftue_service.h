#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/listeners.h"
#include "game/tutorial/courses/game_ftue_services.h"
#include "game/tutorial/courses/game_ftue_step_instance.h"
#include "kit/framework/services/service.h"

namespace account {
class GameAccount;
}

namespace tutorial {

struct FTUECourseDefinitions {
    static constexpr const char* k_mainTutorial = "Main";
    static constexpr const char* k_matchGameTutorial = "MatchGame";
    static constexpr const char* k_minigameDigEventTutorial = "MinigameDigEvent";
    // The picker of the social feature's cards asks whether this tutorial course is active, but the game never loads it.
    static constexpr const char* k_cardFeatureTutorial = "CardFeature";

    static std::vector<std::string> FTUECourses() { return {k_mainTutorial, k_matchGameTutorial, k_minigameDigEventTutorial}; }
};

// Leads new players through the game: loads the courses of the active account, and tells of the steps that are done.
class GameFTUEService : public engine::Living, public framework::IService {
public:
    // The keys name the courses that every account gets.
    GameFTUEService(const GameFTUEServices& services, std::vector<std::string> courseKeys)
        : m_services(services), m_courseKeys(std::move(courseKeys)) {}

    // Unloads the present courses, and loads those for the active account. The account's experiments are to be in force by then,
    // for they choose the courses.
    void Init();
    void OnGameAccountChanged(account::GameAccount&) { Reset(); }
    void Reset() { UnloadAllFTUECourses(); }
    bool Ready() const { return m_account != nullptr; }

    // Loads a course: the configuration's variant of it, or else the plain one. What is wrong with a file gives a warning.
    bool LoadFTUECourse(const std::string& key);
    bool UnloadFTUECourse(const std::string& key);
    bool UnloadAllFTUECourses();
    // Completes the loaded courses for this run only. A course that has not begun is an error.
    void TryCompleteLoadedCourses();

    engine::Listeners<const GameFTUEStepInstance&, int> OnStepCompletedEvent;  // the step and the level in which it was completed

private:
    bool TryLoadCourse(const std::string& key, const std::string& suffix);
    void OnCourseStepCompleted(const GameFTUEStepInstance& step);

    const GameFTUEServices m_services;
    const std::vector<std::string> m_courseKeys;
    std::shared_ptr<account::GameAccount> m_account;  // the account whose courses are loaded; kept until they have been unloaded
};

}  // namespace tutorial
