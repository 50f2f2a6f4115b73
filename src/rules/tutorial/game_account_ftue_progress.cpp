/*
 * Lists the keys of the loaded courses in the map's own order, and passes one request to complete
 * on to each.
 */
#include "rules/tutorial/game_account_ftue_progress.h"

namespace tutorial {

std::vector<std::string> GameAccountFTUEProgress::GetAllCourseProgressKeys() const {
    std::vector<std::string> keys;
    for (const auto& [key, course] : m_courses) keys.push_back(key);
    return keys;
}

void GameAccountFTUEProgress::TryCompleteAll() {
    for (const auto& [key, course] : m_courses) course->TryComplete();
}

}  // namespace tutorial
