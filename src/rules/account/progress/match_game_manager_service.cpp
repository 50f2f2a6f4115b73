#include "rules/account/progress/match_game_manager_service.h"

#include "kit/foundation/log_utils.h"
#include "match3/core/entities/entity_library.h"
#include "match3/core/levels/level_data.h"
#include "rules/account/progress/end_of_content_state_provider.h"
#include "rules/match_scene/levels/level_library.h"
#include "rules/match_scene/levels/level_validation.h"

namespace account {

using foundation::LogUtils;
using match_scene::MatchOutcome;

namespace {

constexpr const char* k_lastMatchOutcomeKey = "LMO";
constexpr const char* k_triedLevelKey = "Curr_NLA_Level";

// Notes when a level was won, as the difficulty of later levels depends on it. The stages of a league aren't counted.
void NoteWinDate(GameAccount& account) { account.MatchGameLog().WinDates.TryAddDate(account.TimeProvider().UtcNow()); }

// Counts the attempts at the present level. The id is compared because another level may come after a lost one: its league may have
// ended, or an update brought new levels.
void CountAttempt(GameAccount& account, const std::string& levelID) {
    CurrentMatchGameLevelStatsCounter& stats = account.CurrentMatchLevelStatsCounter();
    const std::optional<std::string> tried = account.Strings().TryGetValue(k_triedLevelKey);
    if (tried && *tried != levelID) stats.SetStat(CurrentMatchGameLevelStatsEnum::NumLevelAttempts, 0);
    account.Strings().Set(k_triedLevelKey, levelID);
    stats.IncrementStat(CurrentMatchGameLevelStatsEnum::NumLevelAttempts);
}

}  // namespace

void LevelProgressionHandler::OnMatchStart(const std::string& levelID) {
    using enum CurrentMatchGameLevelStatsEnum;
    CurrentMatchGameLevelStatsCounter& stats = m_gameAccountService.Account().CurrentMatchLevelStatsCounter();
    stats.SetStat(NumPlayOnsPurchased, 0);
    CountAttempt(m_gameAccountService.Account(), levelID);
    for (const auto stat : {BoostsUsed, PreGameBoostLineBombsUsed, PreGameBoostAreaBombUsed, PreGameBoostColourBombUsed, ShuffleBoostsUsed,
                            DamageSingleBoostsUsed, DamageRowBoostsUsed, DamageColumnBoostsUsed, CurrencyUsed}) {
        stats.SetStat(stat, 0);
    }
}

void LevelProgressionHandler::OnMatchCancelled() {
    m_gameAccountService.Account().CurrentMatchLevelStatsCounter().IncrementStat(CurrentMatchGameLevelStatsEnum::NumLevelAttempts, -1);
}

void LevelProgressionHandler::OnMatchResult(MatchOutcome outcome) {
    if (outcome != MatchOutcome::Won) return;
    GameAccount& account = m_gameAccountService.Account();
    OnWon(account);
    account.Board().Stats.IncrementStat(CurrentActiveBoardStatsEnum::LevelsWon);
    account.CurrentMatchLevelStatsCounter().SetStat(CurrentMatchGameLevelStatsEnum::NumLevelAttempts, 0);
}

bool LevelProgressionHandler::IsPlayerParticipatingInEndOfContent() const {
    return m_endOfContentService && m_endOfContentService->IsPlayerParticipatingInEndOfContent();
}

void MainLevelProgressionHandler::OnWon(GameAccount& account) {
    if (IsPlayerParticipatingInEndOfContent()) {
        LogUtils::WarningLog("MainLevelProgressionHandler.OnMatchResult() called when in EndOfContent");
    } else {
        account.MatchGameProgress().IncreaseLevelIndex();
    }
    NoteWinDate(account);
}

void ForsakenLevelProgressionHandler::OnWon(GameAccount& account) { NoteWinDate(account); }

void EndOfContentLevelProgressionHandler::OnWon(GameAccount&) {
    if (IsPlayerParticipatingInEndOfContent()) {
        m_endOfContentStageProvider.IncrementStageIndex();
    } else {
        LogUtils::WarningLog("EndOfContentLevelProgressionHandler.OnMatchResult() called when NOT in EndOfContent");
    }
}

MatchGameManagerService::MatchGameManagerService(GameAccountProvider& gameAccountService,
                                                 const match_scene::LevelDataProvider& levelDataProvider,
                                                 const match3::EntitySpecificationProvider& entitySpecifications)
    : m_levelDataProvider(levelDataProvider),
      m_entitySpecifications(entitySpecifications),
      m_mainLevelProgressionHandler(gameAccountService),
      m_forsakenLevelProgressionHandler(gameAccountService),
      m_main{{}, m_mainLevelProgressionHandler},
      m_current(m_main) {
    gameAccountService.ActiveGameAccountChanged.Add(this, &MatchGameManagerService::OnActiveAccountChanged);
}

MatchGameManagerService::~MatchGameManagerService() = default;

void MatchGameManagerService::SetMainLevels(match_scene::ILevelParameterProvider& levels) {
    m_main.levels = levels;
    PlayFromMainLevels();
}

void MatchGameManagerService::GiveBack(const LevelSequence& sequence) {
    if (m_current.levels == sequence.levels) m_current.levels = m_main.levels;
    if (m_current.progression != sequence.progression) return;
    m_current.progression = m_isInLevel ? engine::Ref<ILevelProgressionHandler>(m_forsakenLevelProgressionHandler) : m_main.progression;
}

void MatchGameManagerService::LeaveLevel() {
    EndTrial();
    if (IsLevelForsaken()) UseMainLevelProgressionHandler();
    m_isInLevel = false;
}

void MatchGameManagerService::OnMatchStart(match_scene::MatchStartReason reason) {
    if (IsLevelForsaken()) UseMainLevelProgressionHandler();
    m_isInLevel = true;
    OnMatchStartEvent.RaiseEach("OnMatchStart");
    const auto& levels = CurrentLevelParameterProvider();
    if (!levels) return;
    levels->SetMatchStartReason(reason);
    if (CurrentLevelProgressionHandler()) CurrentLevelProgressionHandler()->OnMatchStart(levels->GetLevelParameters().levelID);
}

void MatchGameManagerService::OnMatchCancelled() {
    OnMatchCancelledEvent.RaiseEach("OnMatchCancelled");
    if (CurrentLevelProgressionHandler()) CurrentLevelProgressionHandler()->OnMatchCancelled();
}

void MatchGameManagerService::OnMatchResult(const match_scene::MatchResultData& data) {
    OnMatchResultEvent.RaiseEach("OnMatchResult", data);
    if (CurrentLevelProgressionHandler()) CurrentLevelProgressionHandler()->OnMatchResult(data.outcome);
    if (data.outcome == MatchOutcome::Won) EndTrial();
}

std::shared_ptr<const match3::LevelData> MatchGameManagerService::GetCurrentLevelData() {
    const std::string id = CurrentLevelParameterProvider()->GetLevelParameters().levelID;
    if (m_loadedLevelData && id == m_loadedLevelID) return m_loadedLevelData;
    m_loadedLevelData = m_levelDataProvider.Provide(id);
    m_loadedLevelID = id;
    if (!m_loadedLevelData) LogUtils::WarningLog("Failed to load level with ID " + id);
    return m_loadedLevelData;
}

engine::Maybe<const match3::EntityLibrary> MatchGameManagerService::EntityLibrary() {
    if (!m_entityLibrary) m_entityLibrary = m_entitySpecifications.TryLoadEntityLibrary();
    return m_entityLibrary.get();
}

void MatchGameManagerService::ReleaseEntityLibrary() { m_entityLibrary = nullptr; }

match_scene::LevelLibraryValidationResult MatchGameManagerService::ValidateMainLevels(
    engine::Maybe<const match3::IEntityLibrary> entities,
    engine::Maybe<const match3::IMatchGameEntityIntroductionLevelInfo> introductions) const {
    return ValidateLevelLibrary(*MainLevels, entities, introductions);
}

match_scene::LevelLibraryValidationResult MatchGameManagerService::ValidateLevelLibrary(
    const match_scene::LevelLibrary& levels, engine::Maybe<const match3::IEntityLibrary> entities,
    engine::Maybe<const match3::IMatchGameEntityIntroductionLevelInfo> introductions) const {
    using enum match_scene::LevelValidationMessageTypeEnum;
    match_scene::LevelLibraryValidator validator(m_levelDataProvider);
    std::optional<match_scene::EntitySpecificationValidator> existence;
    std::optional<match_scene::EntityIntroductionLevelValidator> introduction;
    if (entities) validator.AddLevelValidator(existence.emplace(*entities, Error));
    if (introductions) validator.AddLevelValidator(introduction.emplace(*introductions, Error, Warning));
    return validator.ValidateLibrary(levels);
}

MatchOutcomeTrackingService::MatchOutcomeTrackingService(MatchGameManagerService& matchGameManagerService,
                                                         GameAccountProvider& gameAccountService)
    : m_gameAccountService(gameAccountService) {
    matchGameManagerService.OnMatchResultEvent.Add(this, &MatchOutcomeTrackingService::OnMatchResult);
}

MatchOutcome MatchOutcomeTrackingService::GetLastMatchOutcomeOrDefault() const {
    const auto outcome = m_gameAccountService.Account().Ints().TryGetValue(k_lastMatchOutcomeKey);
    return outcome ? static_cast<MatchOutcome>(*outcome) : MatchOutcome::Unknown;
}

int MatchOutcomeTrackingService::GetNumConsecutiveWinsOrDefault() const {
    return m_gameAccountService.Account().StatsCounter().GetStat(GameStatsEnum::NumConsecutiveMatchesWon);
}

int MatchOutcomeTrackingService::GetNumConsecutiveLossesOrDefault() const {
    return m_gameAccountService.Account().StatsCounter().GetStat(GameStatsEnum::NumConsecutiveMatchesLost);
}

void MatchOutcomeTrackingService::OnMatchResult(const match_scene::MatchResultData& data) {
    const MatchOutcome last = GetLastMatchOutcomeOrDefault();
    GameAccount& account = m_gameAccountService.Account();
    account.Ints().Set(k_lastMatchOutcomeKey, static_cast<int>(data.outcome));
    GameAccountStatsCounter& stats = account.StatsCounter();
    if (last != data.outcome) {
        stats.SetStat(GameStatsEnum::NumConsecutiveMatchesLost, 0);
        stats.SetStat(GameStatsEnum::NumConsecutiveMatchesWon, 0);
    }
    if (data.outcome == MatchOutcome::Lost) stats.IncrementStat(GameStatsEnum::NumConsecutiveMatchesLost);
    if (data.outcome == MatchOutcome::Won) stats.IncrementStat(GameStatsEnum::NumConsecutiveMatchesWon);
}

}  // namespace account
