#include "rules/account/lives/player_lives_service.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "kit/presentation/texts/game_localisation_service.h"
#include "rules/account/progress/levels_before_board.h"
#include "rules/account/progress/match_game_manager_service.h"

namespace account {

namespace {

const engine::Registered<LivesSettingsSO> s_settings;

// The account's dates for lives: since when the next one is coming back, and when a level was begun whose life is still to be
// deducted. Empty when there is no such life.
constexpr const char* k_lastTimeLivesRegenerationStartedKey = "LastTimeLivesRegenStarted";
constexpr const char* k_lifeDeductionPromiseKey = "LifeDeductedPromise";

}  // namespace

void LivesSettings::DescribeSettings(engine::Fields& f) {
    f("RefillCost", RefillCost)("RefillTimeInSeconds", RefillTimeInSeconds)("MaxLives", MaxLives);
}

void LivesSettingsModel::Describe(engine::Fields& f) {
    GameSettingsDataModel::Describe(f);
    DescribeSettings(f);
}

PlayerLivesService::PlayerLivesService(GameAccountProvider& gameAccountService, MatchGameManagerService& matchGameManagerService,
                                       const presentation::GameLocalisationService& localisationService,
                                       const framework::ITimeProvider& timeProvider, const LivesSettingsProviderService& settingsProvider)
    : m_gameAccountService(gameAccountService),
      m_localisationService(localisationService),
      m_timeProvider(timeProvider),
      m_settingsProvider(settingsProvider) {
    m_gameAccountService.ActiveGameAccountChanged.Add(this, &PlayerLivesService::OnActiveGameAccountChanged);
    matchGameManagerService.OnMatchResultEvent.Add(this, &PlayerLivesService::OnMatchResult);
}

// Drops the promise to deduct a life as soon as the level is won: before the popup for that opens, there is time enough to end the
// app.
void PlayerLivesService::OnMatchResult(const match_scene::MatchResultData& data) {
    if (data.outcome == match_scene::MatchOutcome::Won) ResetLifeDeductionPromise(false);
}

GameAccount& PlayerLivesService::Account() const { return m_gameAccountService.Account(); }

int PlayerLivesService::GetNumLives() const {
    return m_gameAccountService.ActiveAccount() ? Account().Inventory().GetQuantity(InventoryTypeEnum::Lives) : 0;
}

bool PlayerLivesService::IsInfiniteLivesActive() const {
    return m_gameAccountService.ActiveAccount() && Account().Inventory().IsWithoutEnd(InventoryTypeEnum::Lives);
}

void PlayerLivesService::RefillLives() {
    Account().Inventory().ModifyQuantity(InventoryTypeEnum::Lives, GetNumberOfLivesToRefill(),
                                         {CurrencyChangeReason::Purchase, "refill_lives", 1});
    LogLastTimeLivesChanged(m_timeProvider.UtcNow());
}

void PlayerLivesService::AddLives(int amount) {
    Account().Inventory().ModifyQuantity(InventoryTypeEnum::Lives, amount, {CurrencyChangeReason::Award, "award", 1});
    MarkLivesChanged(m_timeProvider.UtcNow());
}

bool PlayerLivesService::TryDeductLife(bool markLivesChanged) {
    if (IsInfiniteLivesActive()) return true;
    if (!Account().Inventory().TrySpendQuantity(InventoryTypeEnum::Lives, 1, {CurrencyChangeReason::Purchase, "play", 1})) return false;
    if (markLivesChanged) MarkLivesChanged(m_timeProvider.UtcNow());
    return true;
}

engine::DateTime PlayerLivesService::RegenerationStart() const {
    return Account().Dates().GetValueOrDefault(k_lastTimeLivesRegenerationStartedKey);
}

void PlayerLivesService::LogLastTimeLivesChanged(engine::DateTime time) {
    Account().Dates().Set(k_lastTimeLivesRegenerationStartedKey, time);
}

void PlayerLivesService::MarkLivesChanged(engine::DateTime timeOfChange) {
    if (LivesFull()) {
        LogLastTimeLivesChanged({});
        return;
    }
    const engine::DateTime start = RegenerationStart();
    const bool isLifeOnItsWay = start.ticks != 0 && timeOfChange < start + RefillTime();
    if (!isLifeOnItsWay) LogLastTimeLivesChanged(timeOfChange);
}

bool PlayerLivesService::IsLifeDeductionPromised() const {
    return Account().Dates().GetValueOrDefault(k_lifeDeductionPromiseKey).ticks != 0;
}

void PlayerLivesService::SetLifeDeductionPromise(bool performSave) {
    if (IsLifeDeductionPromised()) return;
    Account().Dates().Set(k_lifeDeductionPromiseKey, m_timeProvider.UtcNow());
    if (performSave) Account().SaveOnDevice();
}

void PlayerLivesService::ResetLifeDeductionPromise(bool performSave) {
    if (!IsLifeDeductionPromised()) return;
    Account().Dates().Set(k_lifeDeductionPromiseKey, {});
    if (performSave) Account().SaveOnDevice();
}

void PlayerLivesService::ApplyLifeDeductionPromise(bool useTimeStamp) {
    const engine::DateTime promise = Account().Dates().GetValueOrDefault(k_lifeDeductionPromiseKey);
    if (promise.ticks == 0) return;
    // A player who was called away from a level that began by itself, and had no other way out, keeps his life.
    if (useTimeStamp && Account().Ints().GetValueOrDefault(k_levelsBeforeBoardKey) > 0) return ResetLifeDeductionPromise(true);
    // First credits the lives that came back until the level began. While lives were endless none was credited, but that time
    // counts, too.
    if (useTimeStamp && !LivesFull() && RegenerationStart() < promise) ClaimRegeneratedLives(promise);
    // A level that was begun under endless lives costs none, even if they have run out since.
    const auto endless = Account().Inventory().TryGetTimer(InventoryTypeEnum::Lives);
    if (!useTimeStamp || !endless || promise >= endless->ExpiryTime()) TryDeductLife(!useTimeStamp);
    if (useTimeStamp) MarkLivesChanged(promise);
    ResetLifeDeductionPromise(true);
}

std::string PlayerLivesService::GetTimeString(bool isInfiniteLives) const {
    if (isInfiniteLives) return GetInfiniteLivesTimeString();
    if (LivesFull()) return m_localisationService.GetLocalisedTextFromKey("Info[Lives_Full]");
    return m_localisationService.LocaliseTimeSpan(GetTimeUntilNextLifeRegeneration(),
                                                  presentation::GameLocalisationService::GameTimeFormatType::CompactMinuteSecond);
}

std::string PlayerLivesService::GetInfiniteLivesTimeString() const {
    if (!IsInfiniteLivesActive()) return "INF";
    return m_localisationService.LocaliseTimeSpan(Account().Inventory().TryGetTimer(InventoryTypeEnum::Lives)->TimeRemaining(),
                                                  presentation::GameLocalisationService::GameTimeFormatType::ShortVariable);
}

engine::TimeSpan PlayerLivesService::GetTimeUntilNextLifeRegeneration() const {
    return RefillTime() - (m_timeProvider.UtcNow() - RegenerationStart());
}

engine::TimeSpan PlayerLivesService::GetTimeUntilLivesFull() const {
    if (!m_gameAccountService.ActiveAccount() || LivesFull() || IsInfiniteLivesActive()) return {};
    const int furtherLives = Settings().MaxLives - GetNumLives() - 1;
    return engine::TimeSpan::Seconds(RefillTime().TotalSeconds() * furtherLives) + GetTimeUntilNextLifeRegeneration();
}

void PlayerLivesService::Update() {
    if (!m_gameAccountService.ActiveAccount()) return;
    OnUpdatedEvent();
    if (!IsInfiniteLivesActive() && !LivesFull()) ClaimRegeneratedLives(m_timeProvider.UtcNow());
}

void PlayerLivesService::ClaimRegeneratedLives(engine::DateTime now) {
    const engine::DateTime start = RegenerationStart();
    if (start > now) {
        // The wait for the next life began while the clock was ahead. It begins anew, or the player would have to wait until that
        // time has come again.
        if (m_timeProvider.IsCertain()) LogLastTimeLivesChanged(now);
        return;
    }
    const engine::TimeSpan refill = RefillTime();
    if (refill.ticks <= 0 || now - start < refill) return;
    const std::int64_t periods = (now - start).ticks / refill.ticks;
    const std::int64_t missing = GetNumberOfLivesToRefill();
    Account().Inventory().ModifyQuantity(InventoryTypeEnum::Lives, static_cast<int>(std::min(periods, missing)),
                                         {CurrencyChangeReason::Award, "award", 1});
    // Counts whole periods only, so that the time waited since the last one isn't lost.
    MarkLivesChanged(start + engine::TimeSpan{periods * refill.ticks});
}

}  // namespace account
