/*
 * Plays the store's games service from memory: a map of achievement records, a settable player
 * state and one file of unlocked ids. Initialize has to run before the first unlock, because
 * Unlock rewrites the whole file from the map and would drop ids that had not been read yet.
 * Questions about the player and the loading of achievements pass through Reach, which waits a
 * frame and may throw, while changes to achievements act on the map at once, whatever the player's
 * state.
 */
#include "stand_ins/device/analytics/games_service.h"

#include "engine/base/text.h"
#include "engine/platform/files.h"
#include "stand_ins/device/test_sheets.h"

namespace stand_ins {

using AchievementState = GamesService::AchievementRecord::State;

GamesService::GamesService(std::filesystem::path file, TestSheets& sheets) : m_file(std::move(file)), m_sheets(sheets) {}

void GamesService::Initialize() {
    // The file holds ids alone, one to a line, so steps and revealed states don't outlast a run. A
    // file that can't be read counts as empty.
    for (const std::string& id : engine::Split(engine::ReadFile(m_file).value_or(""), '\n')) {
        if (!id.empty()) Find(id).state = AchievementState::Unlocked;
    }
}

engine::Task<> GamesService::Reach() {
    co_await engine::NextFrame();
    // The state is looked at after the wait, so a change made during that frame already counts.
    if (player == Player::Unreachable) throw engine::Error("The games service can't be reached");
}

engine::Task<bool> GamesService::IsAuthenticated() {
    co_await Reach();
    co_return player == Player::SignedIn;
}

engine::Task<bool> GamesService::SignIn() {
    co_await Reach();
    const TestSheets::Sheet question{"Games", "Sign in to keep your achievements?", "Nothing leaves this machine", {"Sign in", "Decline"}};
    // Any other answer leaves the state as it was.
    if (co_await m_sheets.Show(question) == "Sign in") player = Player::SignedIn;
    co_return player == Player::SignedIn;
}

engine::Task<std::string> GamesService::RequestServerSideAccess(std::string clientId, bool) {
    co_await Reach();
    if (!givesAuthCodes || clientId.empty()) throw engine::Error("The games service gives no code");
    // The counter moves only when a code is given: the first is "code-1", and a refusal uses up no
    // number.
    co_return "code-" + std::to_string(++m_codesGiven);
}

GamesService::AchievementRecord& GamesService::Find(const std::string& id) {
    achievements.TryAdd(id, {.id = id, .name = id});
    return achievements.At(id);
}

std::vector<std::string> GamesService::UnlockedIds() const {
    std::vector<std::string> ids;
    for (const auto& [id, achievement] : achievements) {
        if (achievement.state == AchievementState::Unlocked) ids.push_back(id);
    }
    return ids;
}

void GamesService::Unlock(const std::string& id) {
    // Setting the state and testing the old one in one step means that a repeated unlock neither
    // logs nor writes the file again.
    if (std::exchange(Find(id).state, AchievementState::Unlocked) == AchievementState::Unlocked) return;
    engine::WriteLog(engine::LogLevel::Info, "Achievement unlocked: " + id);
    engine::Guarded("Keeping achievements", [this] { engine::WriteFile(m_file, engine::Join(UnlockedIds(), "\n")); });
}

void GamesService::SetSteps(const std::string& id, int steps) {
    AchievementRecord& achievement = Find(id);
    if (achievement.type != AchievementRecord::Type::Incremental) return;
    // Progress never goes back and stops at the total. With 4 of 10 steps done, 2 leaves 4, while
    // 12 gives 10 and unlocks. The clamp needs a record whose current steps don't exceed its
    // total.
    achievement.currentSteps = std::clamp(steps, achievement.currentSteps, achievement.totalSteps);
    if (achievement.currentSteps == achievement.totalSteps) Unlock(id);
}

void GamesService::Reveal(const std::string& id) {
    if (Find(id).state == AchievementState::Hidden) Find(id).state = AchievementState::Revealed;
}

void GamesService::ShowAchievements() {
    m_sheets.Show({"Achievements", "Unlocked: " + engine::Join(UnlockedIds(), ", "), "Nothing leaves this machine", {"Close"}});
}

engine::Task<std::vector<GamesService::AchievementRecord>> GamesService::LoadAchievements(bool) {
    co_await Reach();
    std::vector<AchievementRecord> records;
    for (const auto& [id, achievement] : achievements) records.push_back(achievement);
    co_return records;
}

}  // namespace stand_ins
