#include "game/events/end_of_content/end_of_content_league.h"

#include "engine/data/fields.h"
#include "rules/account/progress/end_of_content_service.h"

namespace events {

using match_scene::LevelDifficultyEnum;

void EndOfContentEventPayload::Describe(engine::Fields& f) {
    f("BlacklistLevelIds", Levels.BlacklistLevelIds)("MinLevel", Levels.MinLevel)("MaxLevel", Levels.MaxLevel);
    f("DifficultySequence", Levels.DifficultySequence)("LevelCurrencyOnWinNormal", LevelCurrencyOnWinNormal);
    f("LevelCurrencyOnWinHard", LevelCurrencyOnWinHard)("LevelCurrencyOnWinSuperHard", LevelCurrencyOnWinSuperHard);
}

LevelDifficultyEnum EndOfContentEventPayload::GetLevelDifficulty(int levelIndex) const {
    const auto& sequence = Levels.DifficultySequence;
    return sequence.empty() ? LevelDifficultyEnum::Regular : sequence[(std::max(levelIndex, 1) - 1) % sequence.Count()];
}

int EndOfContentEventPayload::TrophiesFor(LevelDifficultyEnum difficulty) const {
    switch (difficulty) {
        case LevelDifficultyEnum::Relief:
        case LevelDifficultyEnum::Regular: return std::max(LevelCurrencyOnWinNormal, 1);
        case LevelDifficultyEnum::Hard: return std::max(LevelCurrencyOnWinHard, 1);
        case LevelDifficultyEnum::SuperHard: return std::max(LevelCurrencyOnWinSuperHard, 1);
    }
    return 0;
}

void EndOfContentEventSaveData::Describe(engine::Fields& f) {
    f("GmIdFirstRegisteredWith", GmIdFirstRegisteredWith)("StageIndex", StageIndex)("PlayerParticipating", PlayerParticipating);
}

int EndOfContentEvent::SeedOf(engine::DateTime startTime) {
    const auto ticks = static_cast<std::uint64_t>(startTime.ticks);
    return static_cast<int>(static_cast<std::uint32_t>(ticks ^ (ticks >> 32)));
}

void EndOfContentEvent::OnDataUpdated() {
    RequireContent<EndOfContentEventComponentProxy>();
    LeagueEvent::OnDataUpdated();
}

void EndOfContentEvent::RegisterModules() {
    m_payload = CustomPayloadTo<EndOfContentEventPayload>();
    AddLeagueModules();
}

void EndOfContentEvent::RegisterStates() {
    using enum EventStateCategory;
    using Ids = DefaultEventStates;
    AddInitialState(Ids::LoadingStateId, Loading,
                    {{Ids::TerminatedStateId, [this] { return IsOverForPlayer(); }},
                     {Ids::ActiveStateId, [this] { return CanTransitionFromLoadingStateToActive(); }}});
    AddState(Ids::ActiveStateId, Active,
             {{Ids::TerminatedStateId, [this] { return !IsInLevel() && IsOverForPlayer(); }},
              {Ids::EndingStateId, [this] { return !IsInLevel() && CanEnterEndedState(); }}},
             {.onEnter = [this] { OnActiveStateEnter(); }, .onUpdate = [this] { UpdateLeaderboard(); }});
    AddState(Ids::EndingStateId, Ending, {{Ids::TerminatedStateId, [this] { return IsEventTerminated(); }}},
             {.onEnter = [this] { OnEndingStateEnter(); }});
    AddState(Ids::TerminatedStateId, Terminated, {}, {.onEnter = [this] { OnTerminated(); }});
}

bool EndOfContentEvent::IsWaitingForLevel() const {
    return StateCategory() == EventStateCategory::Loading && IsInLevel() && !m_game.matchGameManager.IsLevelForsaken();
}

bool EndOfContentEvent::CanTransitionFromLoadingStateToActive() const {
    return IsDefaultEventStarted() && !IsWaitingForLevel() &&
           (m_services.endOfContentService.IsInEndOfContent() || PlayerParticipating()) &&
           !UniqueEventChecker::IsAnotherEventOfThisTypePresent(*this);
}

void EndOfContentEvent::OnActiveStateEnter() {
    AttemptLeaderboardRegistration();
    m_levelLibrary = std::make_unique<match_scene::EndOfContentLevelLibrary>(m_services.resources, m_payload.Levels, SeedOf(StartTime()));
    m_levelLibrary->Initialise();
    m_levelParameterProvider = std::make_unique<match_scene::EndOfContentLevelParameterProvider>(
        *this, m_payload, *m_levelLibrary, m_services.endOfContentService.MatchGameRewards());
    m_levelProgressionHandler = std::make_unique<account::EndOfContentLevelProgressionHandler>(*this, m_services.gameAccountService);
    m_levelProgressionHandler->SetEndOfContentService(m_services.endOfContentService);
    if (PlayerParticipating()) TakeOverLevels();
    AnnounceAvailability();
}

void EndOfContentEvent::SetPlayerAsParticipating() {
    SaveData().PlayerParticipating = true;
    if (StateCategory() == EventStateCategory::Active) TakeOverLevels();
}

void EndOfContentEvent::TakeOverLevels() { m_game.matchGameManager.PlayFrom({*m_levelParameterProvider, *m_levelProgressionHandler}); }

void EndOfContentEvent::OnEndingStateEnter() {
    GiveBackLevels();
    AddEndingNotification();
}

void EndOfContentEvent::GiveBackLevels() {
    if (m_levelProgressionHandler) m_game.matchGameManager.GiveBack({*m_levelParameterProvider, *m_levelProgressionHandler});
}

bool EndOfContentEvent::CanConcludeEvent() const {
    const auto& inventory = m_services.gameAccountService.Account().Inventory();
    return CanShowEndPopup() && HasTakenPart() && HasPendingEndNotification() && IsRegisteredToLeaderboardAndHasScores() &&
           (inventory.GetQuantity(account::InventoryTypeEnum::EndOfContentDice) == 0 || IsTimeForNext());
}

void EndOfContentEvent::OnTerminated() {
    GiveBackLevels();
    LeagueEvent::OnTerminated();
    AnnounceAvailability();
}

void EndOfContentEvent::Release() {
    GiveBackLevels();
    LeagueEvent::Release();
}

void EndOfContentEvent::AnnounceAvailability() const { m_services.endOfContentService.OnEndOfContentEventAvailabilityChanged(); }

int EndOfContentEvent::GetCurrentLevelProgress(const ItemAmounts&) const {
    const int trophies = m_payload.TrophiesFor(m_game.matchGameManager.CurrentLevelParameterProvider()->GetLevelParameters().difficulty);
    return engine::SaturatedSum(std::int64_t{trophies} * RewardFactor(), 0);
}

void EndOfContentEvent::OnMatchResult(const match_scene::MatchResultData& result) {
    m_trophiesOfLastLevel = 0;
    if (StateCategory() != EventStateCategory::Active || !PlayerParticipating() || IsDefaultEventEnded()) return;
    if (result.outcome != match_scene::MatchOutcome::Won) return;
    m_trophiesOfLastLevel = GetCurrentLevelProgress({});
    CollectItemById(k_progressCollectibleId, m_trophiesOfLastLevel);
    RefreshLeaderboard();
}

void EndOfContentEvent::RefreshLeaderboard() {
    AttemptLeaderboardRegistration();
    SyncLocalScore();
}

void EndOfContentEvent::ResetExtraSaveData() {
    SaveData().GmIdFirstRegisteredWith.clear();
    SaveData().StageIndex = 1;
}

}  // namespace events
