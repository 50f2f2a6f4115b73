/*
 * Loads tutorial courses from content files into the active account's progress, and passes their
 * completed steps on to this service's listeners together with the level index. Init empties the
 * old account before it takes the new one, then loads the configured keys one by one. A course
 * lives in the account's progress, not here, so loading, unloading and completing all go through
 * m_account, and do nothing without one.
 */
#include "game/tutorial/game_ftue_service.h"

#include "engine/data/fields.h"
#include "game/tutorial/courses/game_ftue_course_progress.h"
#include "kit/content/tree/content_abstraction_system.h"
#include "kit/foundation/json.h"
#include "kit/foundation/log_utils.h"
#include "rules/account/game_account_service.h"
#include "rules/config/game_configuration_service.h"
#include "rules/tutorial/game_account_ftue_progress.h"

namespace tutorial {

void GameFTUEService::Init() {
    // Must come before m_account changes, since unloading works on the account that is still held
    // here.
    Reset();
    m_account = m_services.GameAccountService.ActiveAccount();
    for (const std::string& key : m_courseKeys) LoadFTUECourse(key);
}

bool GameFTUEService::LoadFTUECourse(const std::string& key) {
    if (!m_account) return false;
    const auto suffix = m_services.GameConfigurationService.TryGetValue(config::GameConfigurationStringEnum::FTUECourseSuffix);
    // The plain course is tried after a variant that fails for whatever reason, be it absent or
    // malformed.
    return (suffix && TryLoadCourse(key, *suffix)) || TryLoadCourse(key, "");
}

bool GameFTUEService::TryLoadCourse(const std::string& key, const std::string& suffix) {
    const auto fail = [](const std::string& warning) {
        foundation::LogUtils::WarningLog(warning);
        return false;
    };
    if (m_account->Facet<tutorial::GameAccountFTUEProgress>().TryGetCourseProgress(key)) return fail("course " + key + " already loaded");
    const std::string path = GameFTUEUtils::GetVirtualPathForCourseInfo(key, suffix);
    std::optional<FTUECourseInfo> info;
    bool isThere = false;
    const auto read = [&](const std::string& text) {
        // Keeps an absent or empty file apart from one with text that can't be parsed, so that the
        // two get different warnings.
        isThere = !text.empty();
        if (isThere) info = foundation::Json::DeserializeOrNone<FTUECourseInfo>(text);
    };
    try {
        m_services.CAS.ReadText(path, read);
    } catch (const std::exception&) {
        // A file that can't be read counts as empty.
    }
    if (!isThere) return fail("failed to load course " + key);
    if (!info) return fail("failed to deserialize course " + key);

    const auto course = std::make_shared<GameFTUECourseProgress>(key, std::move(*info), m_services);
    // Listens before the account gets the course, so that no step completed from then on is
    // missed.
    course->OnStepCompletedEvent.Add(this, &GameFTUEService::OnCourseStepCompleted);
    return m_account->Facet<tutorial::GameAccountFTUEProgress>().AddCourseProgress(key, course);
}

bool GameFTUEService::UnloadFTUECourse(const std::string& key) {
    const auto course = m_account ? m_account->Facet<tutorial::GameAccountFTUEProgress>().TryGetCourseProgress(key) : nullptr;
    if (!course) return false;
    course->Destroy();
    return m_account->Facet<tutorial::GameAccountFTUEProgress>().RemoveCourseProgress(key);
}

bool GameFTUEService::UnloadAllFTUECourses() {
    if (!m_account) return true;
    bool areAllUnloaded = true;
    for (const std::string& key : m_account->Facet<tutorial::GameAccountFTUEProgress>().GetAllCourseProgressKeys())
        areAllUnloaded &= UnloadFTUECourse(key);
    return areAllUnloaded;
}

void GameFTUEService::TryCompleteLoadedCourses() {
    if (m_account) m_account->Facet<tutorial::GameAccountFTUEProgress>().TryCompleteAll();
}

void GameFTUEService::OnCourseStepCompleted(const GameFTUEStepInstance& step) {
    // m_account is set here, because a course is loaded only with an account, and Init unloads
    // before it takes another.
    OnStepCompletedEvent(step, m_account->MatchGameProgress().GetLevelIndex());
}

}  // namespace tutorial
