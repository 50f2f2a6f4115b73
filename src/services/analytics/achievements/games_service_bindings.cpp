#include "services/analytics/achievements/games_service_bindings.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "services/analytics/achievements/games_service_sdk.h"

namespace analytics {

static const engine::Registered<GamesServiceSettings> s_gamesServiceSettings;

void GamesServiceSettings::Describe(engine::Fields& f) { f("projectId", projectId)("clientId", clientId); }

GamesServiceBindings::GamesServiceBindings(IGamesServiceSdk& sdk, std::shared_ptr<const GamesServiceSettings> settings)
    : m_sdk(sdk), m_settings(std::move(settings)) {
    engine::Guarded("The games service", [&] { sdk.Initialize(); });
}

engine::Task<SignInState> GamesServiceBindings::Authenticate() {
    return m_isAuthenticated ? engine::CompletedTask(SignInState::Success) : SignInOnResult(m_sdk.IsAuthenticated());
}

engine::Task<SignInState> GamesServiceBindings::ManuallyAuthenticate() {
    return m_isAuthenticated ? engine::CompletedTask(SignInState::Success) : SignInOnResult(m_sdk.SignIn());
}

engine::Task<SignInState> GamesServiceBindings::SignInOnResult(engine::Task<bool> isAuthenticated) {
    try {
        if (!co_await isAuthenticated) co_return SignInState::Canceled;
        co_await m_sdk.LoadCurrentPlayer();
    } catch (const engine::Cancelled&) {
        co_return SignInState::Canceled;
    } catch (const engine::Error&) {
        co_return SignInState::Error;
    }
    m_isAuthenticated = true;
    co_return SignInState::Success;
}

engine::Task<std::optional<std::string>> GamesServiceBindings::RequestServerSideAccess(bool forceRefreshToken) {
    try {
        co_return co_await m_sdk.RequestServerSideAccess(m_settings->clientId, forceRefreshToken);
    } catch (const engine::Error&) {
        co_return std::nullopt;
    }
}

engine::Task<bool> GamesServiceBindings::Initialise() { co_return co_await Authenticate() == SignInState::Success; }

bool GamesServiceBindings::UnlockAchievement(const std::string& achievementId) {
    if (m_isAuthenticated) m_sdk.Unlock(achievementId);
    return m_isAuthenticated;
}

bool GamesServiceBindings::IncrementAchievement(const std::string& achievementId, int steps) {
    if (m_isAuthenticated) m_sdk.Increment(achievementId, steps);
    return m_isAuthenticated;
}

bool GamesServiceBindings::SetStepTotalForAchievement(const std::string& achievementId, int stepTotal) {
    if (m_isAuthenticated) m_sdk.SetSteps(achievementId, stepTotal);
    return m_isAuthenticated;
}

bool GamesServiceBindings::RevealAchievement(const std::string& achievementId) {
    if (m_isAuthenticated) m_sdk.Reveal(achievementId);
    return m_isAuthenticated;
}

void GamesServiceBindings::DisplayAchievements() {
    if (m_isAuthenticated) m_sdk.ShowAchievements();
}

static Achievement AchievementOf(const IGamesServiceSdk::AchievementRecord& record) {
    using Record = IGamesServiceSdk::AchievementRecord;
    const bool isIncremental = record.type == Record::Type::Incremental;
    return {.id = record.id,
            .name = record.name,
            .description = record.description,
            .points = record.xpValue,
            .lastUpdatedTimestamp = record.lastUpdatedTimestamp,
            .revealedImageUrl = record.revealedImageUrl,
            .unlockedImageUrl = record.unlockedImageUrl,
            .incremental = isIncremental,
            .unlocked = record.state == Record::State::Unlocked,
            .revealed = record.state == Record::State::Revealed,
            .currentSteps = isIncremental ? record.currentSteps : 0,
            .totalSteps = isIncremental ? record.totalSteps : 0};
}

engine::Task<std::vector<Achievement>> GamesServiceBindings::GetAchievementData() {
    std::vector<Achievement> achievements;
    try {
        const auto records = co_await m_sdk.LoadAchievements(/*forceReload*/ false);
        std::ranges::transform(records, std::back_inserter(achievements), AchievementOf);
    } catch (const engine::Error&) {
        achievements.clear();
    }
    co_return achievements;
}

}  // namespace analytics
